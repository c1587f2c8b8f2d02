#pragma once
#include "engine/core/Loop.h"
#include "framework/Game.h"

namespace game {

/** The loading screen, which covers the game while something takes long. */
struct LoadingScreen {
    static bool IsOpen();
    /**
     * Covers the game. A loading screen that is about to close is awaited and shown anew, so that there is one when
     * this ends.
     */
    static Task<> Show(CancellationToken token);
    /** Does nothing when there is no loading screen. */
    static Task<> Close(CancellationToken token);
};

}  // namespace game
