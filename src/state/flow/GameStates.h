#pragma once
#include "content/ApplicationSettings.h"
#include "framework/Fsm.h"

namespace game {

enum class GameTriggers {
    Play = 0,
    GoToMenu = 1,
    GoToAvatarCreator = 2,
    GoToFatalError = 4,
    GoToEnd = 5,
    Restart = 6,
    Reload = 7
};
BOOST_DESCRIBE_ENUM(GameTriggers, Play, GoToMenu, GoToAvatarCreator, GoToFatalError, GoToEnd, Restart, Reload)

/**
 * The game is always in one of GameStates, each with a scene of its own, and moves between them by triggers alone:
 *
 *     Locator::Get<IGameFSM>()->SetTrigger(GameTriggers::Play);
 *
 * A trigger that the current state does not know changes nothing. Who leaves the running story asks IGameSceneService.
 */
using IGameFSM = IFSM<GameStates, GameTriggers>;

}  // namespace game
