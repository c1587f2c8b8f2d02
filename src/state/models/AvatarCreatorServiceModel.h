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
    /** The player left the creator for the menu, and comes back to what they had put on. */
    bool IsInterrupted = false;
};
BOOST_DESCRIBE_STRUCT(AvatarCreatorServiceModel, (BaseModel<AvatarCreatorServiceModel>),
                      (CreatorType, IsInAvatarEditorMode, CharacterTrn, OutfitName, MusicTRN, IncludeEquipmentTags,
                       ExcludeEquipmentTags, IncludeSeeds, IsInterrupted))

/**
 * How the story has opened the creator; the story waits until the player is done there. This is what is saved: an
 * opening from the menu is forgotten with the game.
 */
struct AvatarCreatorServiceModelGameCache : AvatarCreatorServiceModel {
    void Loaded();
};
BOOST_DESCRIBE_STRUCT(AvatarCreatorServiceModelGameCache, (AvatarCreatorServiceModel), ())

}  // namespace game
