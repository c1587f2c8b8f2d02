#pragma once
#include "flow/chapter/GameSceneService.h"

namespace game {

/**
 * Makes a chapter of the loaded game scene: brings the sounds that it may need at any time, opens its screens, and
 * starts the story. Ends when the story has started.
 */
class GameInitializer : public Component, public IInitializableAsync, public IShutdowneable {
  public:
    /** The context of the game's scene. */
    Ref<Context> context;

    Task<> Init(CancellationToken token) override;
    void Shutdown() override;
    /** The key 1 reads a story that came from outside again. */
    void OnUpdate() override;

  private:
    Task<> Start(CancellationToken token);
    Task<> LoadSounds(CancellationToken token);
    void Release();

    std::shared_ptr<GameSceneService> gameSceneService_;
    std::vector<std::string> pinnedClips_;
    Connection waiting_;
    CancellationSource refreshing_;
};
BOOST_DESCRIBE_STRUCT(GameInitializer, (Component), (context))

}  // namespace game
