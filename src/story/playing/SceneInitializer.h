#pragma once

#include "framework/services/Modules.h"
#include "stage/characters/CharacterPresentationService.h"
#include "stage/characters/SceneCharactersManager.h"
#include "story/playing/InkListenerService.h"
#include "story/playing/RuntimeSceneService.h"
#include "story/playing/SceneLoadingScreenService.h"

namespace game {

/** The story's side of the game's scene: its people, its functions, and what plays it. */
class SceneInitializer : public Component, public IInitializableAsync, public IShutdowneable {
  public:
    /** The parent of all people on stage. */
    Ref<SceneObject> charactersContainer;
    /** For places that have none of their own. */
    std::vector<PositionConfig> defaultPositions;
    /** How people are presented on an upright screen, and on a lying one. */
    CharacterPresentationDatabase characterPresentation, characterPresentationSideways;

    Task<> Init(CancellationToken token) override;
    /** Also after a start that did not get to its end. */
    void Shutdown() override;

  private:
    std::shared_ptr<SceneCharactersManager> sceneCharactersManager_;
    std::shared_ptr<CharacterPresentationService> characterPresentationService_;
    std::shared_ptr<ISceneFunctionsService> sceneFunctionsService_;
    std::shared_ptr<RuntimeSceneService> runtimeSceneService_;
    std::shared_ptr<InkListenerService> inkListenerService_;
    std::shared_ptr<SceneLoadingScreenService> sceneLoadingScreenService_;
    Connection speaker_;
};
BOOST_DESCRIBE_STRUCT(SceneInitializer, (Component),
                      (charactersContainer, defaultPositions, characterPresentation, characterPresentationSideways))

}  // namespace game
