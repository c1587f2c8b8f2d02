#include "avatar/AvatarElementStateService.h"

#include "avatar/model/Tags.h"
#include "state/database/IDbService.h"

namespace game {

AvatarElementState AvatarElementStateService::StateOf(const std::string& trn, const Texts& tags) const {
    if (!Contains(tags, "purchasable")) return AvatarElementState::Normal;
    const auto database = Locator::Get<IDbService>();
    const std::string key = "equipment." + trn;
    const bool isOwned = database->Exists(key) && database->Load<bool>(key);
    return isOwned ? AvatarElementState::Purchased : AvatarElementState::Purchasable;
}

}  // namespace game
