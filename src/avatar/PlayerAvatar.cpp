#include "avatar/PlayerAvatar.h"

#include "avatar/model/Avatar.h"
#include "avatar/model/Tags.h"
#include "framework/models/Store.h"
#include "state/models/UserModel.h"

namespace game {

std::shared_ptr<const BodyType> BodyTypeUtils::GetPlayerBodyType() {
    const auto catalogue = Locator::Get<IDataManager>();
    const auto avatar = catalogue->GetByTRN<Avatar>(Model<UserModel>().PlayerCharacter->AvatarTRN);
    return catalogue->GetByTRN<BodyType>(avatar->BodyTypeTRN);
}

std::shared_ptr<const EquipmentSet> EquipmentSetUtils::GetEquipmentRewardForCurrentGender(
    const Texts& equipmentTrns, const std::string& runtimeItemTrn) {
    const auto body = BodyTypeUtils::GetPlayerBodyType();
    const TagFilter filter({body->BodyTypeTag}, body->ExcludeBodyTypeTags);
    std::vector<std::shared_ptr<const EquipmentSet>> fitting;
    for (const auto& trn : equipmentTrns) {
        const auto set = FindRecord<EquipmentSet>(trn);
        if (set && filter.Passes(*set)) fitting.push_back(set);
    }
    const std::string where = " found for body type " + body->BodyTypeTag + " in item " + runtimeItemTrn;
    if (fitting.empty()) {
        Debug::LogError("No equipment reward" + where, "Menu");
        return nullptr;
    }
    if (fitting.size() > 1) Debug::LogWarning("More than one equipment reward" + where, "Menu");
    return fitting.front();
}

}  // namespace game
