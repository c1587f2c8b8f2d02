/*
 * Decides whether an avatar element is ordinary, still to be bought or already bought. Being for
 * sale is settled first, and the saved flag is read only for what is.
 */
#include "avatar/AvatarElementStateService.h"

#include <algorithm>

#include "avatar/model/FindRecord.h"
#include "state/database/IDbService.h"

namespace game {

AvatarElementState IAvatarElementStateService::GetStateOfAvatarElement(const EquipmentSet& set) const {
    // A single purchasable piece puts the set up for sale, whatever the set's own tags say.
    const bool hasPieceForSale = std::ranges::any_of(set.EquipmentTRNs, [this](const auto& trn) {
        const auto piece = FindRecord<Equipment>(trn);
        return piece && GetStateOfAvatarElement(*piece) == AvatarElementState::Purchasable;
    });
    return StateOf(set.TRN, hasPieceForSale || IsForSale(set.Tags));
}

AvatarElementState AvatarElementStateService::StateOf(const std::string& trn, bool isForSale) const {
    if (!isForSale) return AvatarElementState::Normal;
    const auto database = Locator::Get<IDbService>();
    const std::string key = "equipment." + trn;
    // Exists comes first: what was never saved counts as not owned.
    const bool isOwned = database->Exists(key) && database->Load<bool>(key);
    return isOwned ? AvatarElementState::Purchased : AvatarElementState::Purchasable;
}

}  // namespace game
