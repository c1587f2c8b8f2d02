#pragma once
#include "flow/chapter/StoryStateObservers.h"
#include "framework/services/Context.h"
#include "state/flow/IGameSceneService.h"
#include "story/playing/RuntimeSceneService.h"

namespace game {

/** Plays GameSceneConfig's story in the game's scene: from where the saved game left it, to its end or until it is
 * left. */
class GameSceneService : public IGameSceneService, public std::enable_shared_from_this<GameSceneService> {
  public:
    /** The story can only leave the scene when its context has started. */
    explicit GameSceneService(Ref<Context> context);

    Task<> Init(CancellationToken token) override;
    void Exit(GameTriggers gameTrigger) override;
    void Abandon() override;
    /** For a story that came from outside: reads its files again and begins anew. */
    Task<> RefreshAndRestartScene(CancellationToken token);
    void Shutdown();

  private:
    Task<> Restore(CancellationToken token);
    void StartGame();
    void OnCurrentStitchChanged(const std::string& stitch);
    void GameOver();
    /** Offers to begin a chapter again when the saved line fails at every start. */
    void OfferToBeginAgain();
    Task<> Leave(GameTriggers gameTrigger, CancellationToken token);

    const Ref<Context> context_;
    const std::shared_ptr<RuntimeSceneService> runtime_;
    Connections connections_;
    std::shared_ptr<GameStateObserver> gameStateObserver_;
    std::unique_ptr<UserVariablesObserver> userVariablesObserver_;
    /** Each replaced by the next of its kind. */
    CancellationSource loadingAhead_, leaving_;
    bool isRefreshing_ = false;
    /** Whether the player's own story could not go on, and a fallback story tells so. */
    bool hasFailed_ = false;
};

}  // namespace game
