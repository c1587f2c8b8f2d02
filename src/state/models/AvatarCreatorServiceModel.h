#pragma once

#include "framework/models/BaseModel.h"

namespace game {

enum class AvatarCreatorServiceType { FirstAvatarCreation = 0, MenuAvatarEdition = 1, GameAvatarEdition = 2 };
BOOST_DESCRIBE_ENUM(AvatarCreatorServiceType, FirstAvatarCreation, MenuAvatarEdition, GameAvatarEdition)

/** How the avatar creator is to be opened next. Filled in by whoever sends the player there. */
struct AvatarCreatorServiceModel : BaseModel<AvatarCreatorServiceModel> {
    static constexpr int MODEL_VERSION = 1;

    AvatarCreatorServiceType CreatorType = AvatarCreatorServiceType::FirstAvatarCreation;
    bool IsInAvatarEditorMode = false;
    std::string CharacterTrn, OutfitName;
    /** Empty for the usual one. */
    std::string MusicTRN;
    std::vector<std::string> IncludeEquipmentTags, ExcludeEquipmentTags, IncludeSeeds;

    void Loaded();
};
BOOST_DESCRIBE_STRUCT(AvatarCreatorServiceModel, (BaseModel<AvatarCreatorServiceModel>),
                      (CreatorType, IsInAvatarEditorMode, CharacterTrn, OutfitName, MusicTRN, IncludeEquipmentTags,
                       ExcludeEquipmentTags, IncludeSeeds))

/** How a story has opened it, for a player who left the game there and comes back. */
struct AvatarCreatorServiceModelGameCache {
    AvatarCreatorServiceModel Model;
};

}  // namespace game
