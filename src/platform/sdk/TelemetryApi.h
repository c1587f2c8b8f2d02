#pragma once

#include <string>

#include "framework/Game.h"

namespace game::varnet {

/** Something that the publisher wants to hear of: "game.inGame.NewGameStart". */
struct InGameEvent {
    std::string Name;
    /** JSON text. */
    std::string Body = "{}";
};

/** Tells the publisher about events. Without the platform, nobody listens. */
class TelemetryApi {
  public:
    virtual ~TelemetryApi() = default;
    virtual void LogEvent(const InGameEvent&) {}
    /** Whether the player may be told apart from others in what is sent elsewhere. */
    virtual bool ShouldEnablePlayerAttribution() { return false; }
};

}  // namespace game::varnet
