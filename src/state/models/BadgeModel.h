#pragma once

#include "framework/models/BaseModel.h"

namespace game {

/** Which tabs have something new to show. */
struct BadgeModel : BaseModel<BadgeModel> {
    static constexpr int MODEL_VERSION = 1;

    OrderedMap<std::string, bool> Badges;

    void SetBadge(const std::string& badgeType, bool active) { Badges.Set(badgeType, active); }
    bool IsBadgeReady(const std::string& badgeType) const {
        const bool* const badge = Badges.Find(badgeType);
        return badge && *badge;
    }
    bool ContainsBadge(const std::string& badgeType) const { return Badges.Contains(badgeType); }
};
BOOST_DESCRIBE_STRUCT(BadgeModel, (BaseModel<BadgeModel>), (Badges))

}  // namespace game
