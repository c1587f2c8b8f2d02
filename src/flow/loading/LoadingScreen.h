#pragma once
#include "engine/core/Loop.h"
#include "framework/Game.h"

namespace game {

/** The cover over everything that takes long. */
struct LoadingScreen {
    static bool IsOpen();
    /** Covers the game. One that is about to leave is awaited and shown anew, so that it is there when this ends. */
    static Task<> Show(CancellationToken token);
    /** Nothing when it is not there. */
    static Task<> Close(CancellationToken token);
};

}  // namespace game
