#pragma once

#include "story/functions/ISceneFunctionsService.h"

namespace game {

/**
 * Covers the stage while the story sets it up. The bar shows how many of the functions have run that wait before the
 * one that takes the cover away.
 */
class SceneLoadingScreenService : public std::enable_shared_from_this<SceneLoadingScreenService> {
  public:
    explicit SceneLoadingScreenService(std::shared_ptr<ISceneFunctionsService> sceneFunctionsService)
        : sceneFunctionsService_(std::move(sceneFunctionsService)) {}

    Task<> OpenLoadingScreen(CancellationToken cancellationToken);
    /** Does nothing when the loading screen is not open. */
    Task<> CloseLoadingScreen(CancellationToken cancellationToken);
    /** The story has opened it and not closed it since. */
    bool IsOpenedByStory() const { return static_cast<bool>(counting_); }
    void Shutdown() { counting_.Disconnect(); }

  private:
    const std::shared_ptr<ISceneFunctionsService> sceneFunctionsService_;
    Connection counting_;
    int currentQueueIndex_ = 0;
};

}  // namespace game
