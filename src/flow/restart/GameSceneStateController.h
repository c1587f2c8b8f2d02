#pragma once
#include "engine/core/Task.h"
#include "framework/Game.h"

namespace game {

/**
 * Prepares the story before the game's scene is loaded. For a scene that is played once and forgotten, it puts the
 * player's game aside and brings it back when the scene is left.
 */
struct GameSceneStateController {
    /**
     * Whether the player's journey was saved with a newer content, and is where this one does not lead. Then it is to
     * be left alone.
     */
    static bool NeedsUpdate();
    /**
     * Ends when GameSceneConfig holds the compiled story. `globalSceneParam` is a story from outside, blank for none.
     */
    static Task<> EnterGameState(std::string globalSceneParam, CancellationToken token);
    static void ExitGameState();
    /** Drops a game that was put aside, because another player has signed in. */
    static void Forget();
};

}  // namespace game
