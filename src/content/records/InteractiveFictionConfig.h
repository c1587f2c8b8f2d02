#pragma once

#include "engine/core/Json.h"
#include "framework/Game.h"

namespace game {

/** Who and what the story begins with. Registered in the locator. */
struct InteractiveFictionConfig {
    std::string InitialStitch, DefaultCharacterTRN, DefaultAvatarTRN, DefaultLocationTRN, NarratorTRN, PlayerTRN,
        PlayerPartnerTRN, CharacterInBioFlagTRN, KnownByPlayerFlagTRN, ItemTutorialImageTRN,
        AchievementTutorialImageTRN;
    /** Ink variables that hold a character, and those that get the character's localized name. */
    OrderedMap<std::string, std::string> InkCharacterLocVariables;
    std::string EndInterstitialImageTRN;
};
BOOST_DESCRIBE_STRUCT(InteractiveFictionConfig, (),
                      (InitialStitch, DefaultCharacterTRN, DefaultAvatarTRN, DefaultLocationTRN, NarratorTRN, PlayerTRN,
                       PlayerPartnerTRN, CharacterInBioFlagTRN, KnownByPlayerFlagTRN, ItemTutorialImageTRN,
                       AchievementTutorialImageTRN, InkCharacterLocVariables, EndInterstitialImageTRN))

}  // namespace game
