#pragma once
#include "engine/core/Task.h"
#include "framework/Game.h"

namespace game {

/**
 * Prepares the story before the game's scene is loaded. A scene that is played once and forgotten happens between two
 * looks at the player's game: as it was then, it is when the scene is left.
 */
struct GameSceneStateController {
    /** Ends when GameSceneConfig holds the compiled story. `globalSceneParam` is one from outside, blank for none. */
    static Task<> EnterGameState(std::string globalSceneParam, CancellationToken token);
    static void ExitGameState();
    /** The player whose game was put aside is not here any more. */
    static void Forget();
};

}  // namespace game
