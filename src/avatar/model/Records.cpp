#include "avatar/model/Avatar.h"
#include "avatar/model/AvatarZoomLevel.h"
#include "content/data/RecordType.h"

namespace game {

REGISTER_RECORDS(SpineAsset, "SpineAssetFilePath")
REGISTER_RECORDS(AvatarZoomLevel, "AvatarZoomLevelFilePath")
REGISTER_RECORDS(BodyType, "BodyTypeFilePath", {.Need = RecordNeed::File})
REGISTER_RECORDS(EquipmentSlot, "EquipmentSlotFilePath")
REGISTER_RECORDS(EquipmentType, "EquipmentTypeFilePath")
REGISTER_RECORDS(Equipment, "EquipmentFilePath")
REGISTER_RECORDS(EquipmentSet, "EquipmentSetFilePath")
REGISTER_RECORDS(TexturePaint, "TexturePaintFilePath")
REGISTER_RECORDS(FloatParametersPaint, "FloatParametersPaintFilePath")
REGISTER_RECORDS(TexturesFloatParametersPaint, "TextureFloatParametersPaintFilePath")
REGISTER_RECORDS(Category, "CategoryFilePath")
REGISTER_RECORDS(SubCategory, "SubcategoryFilePath")
REGISTER_RECORDS(MorphTargetDefinition, "MorphDefinitionsFilePath")
REGISTER_RECORDS(MorphTargetGroup, "MorphGroupFilePath")

/** A missing avatar is a copy of the default one, under the name that was asked for. */
static std::shared_ptr<void> CopyDefaultAvatar(IDataManager& store, const InteractiveFictionConfig& story,
                                               const std::string& identifier) {
    const auto original = store.GetByTRN<Avatar>(story.DefaultAvatarTRN);
    if (identifier.empty()) return original;
    const auto copy = std::make_shared<Avatar>(*original);
    copy->TRN = identifier;
    store.AddOrUpdateData(copy);
    return copy;
}

static std::shared_ptr<void> MakeAvatar(IDataManager& store, const InteractiveFictionConfig&,
                                        const std::string& identifier) {
    const auto avatar = std::make_shared<Avatar>();
    avatar->TRN = identifier.empty() ? "avatar:fallback" : identifier;
    store.AddOrUpdateData(avatar);
    return avatar;
}

REGISTER_RECORDS(Avatar, "AvatarDataFilePath",
                 {.DefaultTRN = &InteractiveFictionConfig::DefaultAvatarTRN,
                  .FromDefault = &CopyDefaultAvatar,
                  .Fallback = &MakeAvatar,
                  .Need = RecordNeed::File})

}  // namespace game
