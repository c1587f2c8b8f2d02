#pragma once

#include "stage/entities/Relationships.h"

namespace game {

/** How much one character likes the player, and liked before the last change. */
struct RelationshipAvatarItemValues {
    std::string CharacterTRN;
    /** None when the character's type is unknown. */
    std::shared_ptr<RelationshipType> LoveType;
    float OldLovePoints = 0, NewLovePoints = 0;
};

struct LoveLeaderboardUtils {
    /** Points of the character's own entity, else of the default one; 0 when it has none. */
    static RelationshipAvatarItemValues GetCharacterLovePoints(const std::string& characterTRN);
    /** By type, and within a type by the points before the last change, highest first. */
    static std::vector<RelationshipAvatarItemValues> GetOrderedCharacterLovePoints(
        const std::vector<std::string>& characterTRNs);
};

}  // namespace game
