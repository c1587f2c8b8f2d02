#pragma once

#include "stage/characters/LoveLeaderboard.h"

namespace game {

/** What the screen "LoveLeaderboard" shows. Not saved: the ranking that the player saw last is in the game state. */
struct LoveLeaderboardModel {
    /** Whom the next display ranks, in any order. */
    SubscribableValue<std::vector<std::string>> LoveLeaderboardCharacterTRNs;
    /** Everybody's points as the player saw them last. */
    OrderedMap<std::string, float> LovePointsPerCharacter;
    std::vector<RelationshipAvatarItemValues> OrderedCharacterLovePoints;
    std::string BackgroundTRN;
};

}  // namespace game
