#pragma once
#include "engine/core/Event.h"
#include "framework/services/Modules.h"

namespace game {

/** Puts another player's game in the place of this one, while the game runs. */
class IReloadService {
  public:
    virtual ~IReloadService() = default;
    /** The other game is in place, and saved. */
    Event<> OnReload;
    /** Behind the loading screen. A failure is told to the player and to the log, not to the caller. */
    virtual Task<> Reload(CancellationToken token) = 0;
};

}  // namespace game
