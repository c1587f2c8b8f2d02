#pragma once
#include "engine/core/Task.h"
#include "framework/Game.h"

namespace game {

/** All that the story has on its stage and its screens, as GameStateModel keeps it. */
struct StageState {
    static void Store();
    /** Brings stage and screens back at once, as if nothing had happened. */
    static Task<> Restore(CancellationToken token);
};

}  // namespace game
