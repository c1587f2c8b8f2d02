#pragma once

#include "framework/Game.h"

/** What named events of the action router carry for analytics. */
namespace game {

/** Data of the event "UpdateEntity". */
struct UpdateEntityAnalyticsListenerData {
    std::string EntityId;
    /** What changed, and of what: "AddModifier:trn:...". */
    std::string UpdateType;
};

}  // namespace game
