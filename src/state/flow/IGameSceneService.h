#pragma once
#include "engine/core/Event.h"
#include "state/flow/GameStates.h"

namespace game {

/** The story that is being played. In the locator as long as there is one: use Running(). */
class IGameSceneService {
  public:
    virtual ~IGameSceneService() = default;

    Event<> OnGameStarted;
    /** The scene is being left: right before the trigger. */
    Event<> OnGameFinished;

    /** Ends when the story has started. */
    virtual Task<> Init(CancellationToken token) = 0;
    /**
     * Stops the story, makes sure that all of it is saved, and sets the trigger. Returns at once. The latest call wins.
     */
    virtual void Exit(GameTriggers gameTrigger) = 0;
    /** The saved game is about to be replaced: the story stops at once, and nothing of it is saved any more. */
    virtual void Abandon() = 0;

    /** None when no story is being played. */
    static std::shared_ptr<IGameSceneService> Running() { return Locator::Find<IGameSceneService>(); }
};

}  // namespace game
