#pragma once
#include "engine/core/Task.h"
#include "framework/Game.h"

namespace game {

/** Puts another player's game in the place of this one, while the game runs. */
class IReloadService {
  public:
    virtual ~IReloadService() = default;
    /**
     * Closes all that is open, reads the game behind the loading screen, and opens the menu. A failure is told to the
     * player and to the log, not to the caller. The latest call wins.
     */
    virtual Task<> Reload(CancellationToken token) = 0;
    /** Ends when no reload is going on. Until then, nothing of a game can be shown. */
    virtual Task<> Finish(CancellationToken token) = 0;
};

}  // namespace game
