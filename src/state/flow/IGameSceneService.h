#pragma once
#include "engine/core/Event.h"
#include "state/flow/GameStates.h"

namespace game {

/** The story that is being played. In the locator as long as there is one: use Running(). */
class IGameSceneService {
  public:
    virtual ~IGameSceneService() = default;

    Event<> OnGameStarted;
    /** Raised right before the trigger that leaves the scene. */
    Event<> OnGameFinished;

    /** Ends when the story has started. */
    virtual Task<> Init(CancellationToken token) = 0;
    /**
     * Stops the story, makes sure that all of it is saved, and sets the trigger. Returns at once. The latest call wins.
     */
    virtual void Exit(GameTriggers gameTrigger) = 0;
    /** Stops the story at once, and saves nothing more of it, because the saved game is about to be replaced. */
    virtual void Abandon() = 0;

    /** None when no story is being played. */
    static std::shared_ptr<IGameSceneService> Running() { return Locator::Find<IGameSceneService>(); }
};

}  // namespace game
