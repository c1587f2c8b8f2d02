#include "avatar/AvatarElementStateService.h"

#include <algorithm>

#include "avatar/model/FindRecord.h"
#include "avatar/model/Tags.h"
#include "state/database/IDbService.h"

namespace game {

AvatarElementState IAvatarElementStateService::GetStateOfAvatarElement(const EquipmentSet& set) const {
    const AvatarElementState own = StateOf(set.TRN, set.Tags);
    const bool isForSale = std::ranges::any_of(set.EquipmentTRNs, [this](const auto& trn) {
        const auto piece = FindRecord<Equipment>(trn);
        return piece && GetStateOfAvatarElement(*piece) == AvatarElementState::Purchasable;
    });
    return own == AvatarElementState::Normal && isForSale ? AvatarElementState::Purchasable : own;
}

AvatarElementState AvatarElementStateService::StateOf(const std::string& trn, const Texts& tags) const {
    if (!Contains(tags, "purchasable")) return AvatarElementState::Normal;
    const auto database = Locator::Get<IDbService>();
    const std::string key = "equipment." + trn;
    const bool isOwned = database->Exists(key) && database->Load<bool>(key);
    return isOwned ? AvatarElementState::Purchased : AvatarElementState::Purchasable;
}

}  // namespace game
