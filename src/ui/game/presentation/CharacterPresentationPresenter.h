#pragma once

#include "avatar/IAvatarManager.h"
#include "stage/camera/ICameraService.h"
#include "stage/characters/CharacterPresentation.h"
#include "stage/characters/ISceneCharactersManager.h"
#include "stage/effects/IEffectsService.h"
#include "stage/places/ILocationControllersManager.h"
#include "state/models/GameStateModel.h"
#include "ui/game/presentation/CharacterPresentationView.h"

namespace game {

/**
 * Plays the steps of a presentation when CharacterPresentationModel asks for them: clears the stage for who is
 * introduced, shows name and card, and brings everybody back. However a step ends, its flag falls, and the story goes
 * on.
 */
class CharacterPresentationPresenter : public IPresenter<ICharacterPresentationView>,
                                       public std::enable_shared_from_this<CharacterPresentationPresenter> {
  public:
    void Init(ICharacterPresentationView& view) override;
    void Shutdown() override;

  private:
    using Step = Task<> (CharacterPresentationPresenter::*)(CancellationToken token);
    using Flag = SubscribableValue<bool> CharacterPresentationModel::*;
    void Listen(Flag flag, Step step);
    Task<> Run(Flag flag, Step step);

    Task<> PresentationStart(CancellationToken token);
    Task<> PresentationName(CancellationToken token);
    Task<> PresentationData(CancellationToken token);
    Task<> PresentationEnd(CancellationToken token);

    Task<> DisplayAvatars(CancellationToken token);
    Task<> Place(std::shared_ptr<IRuntimeAvatar> avatar, Vec2 position, bool isMirrored, CancellationToken token);

    Ref<ICharacterPresentationView> view_;
    /** None after Shutdown. */
    CharacterPresentationModel* model_ = nullptr;
    std::shared_ptr<ILocationControllersManager> locationControllersManager_;
    std::shared_ptr<ISceneCharactersManager> sceneCharactersManager_;
    std::shared_ptr<IAvatarManager> avatarManager_;
    std::shared_ptr<ICameraService> cameraService_;
    std::shared_ptr<IEffectsService> effectsService_;

    /** How the stage was. */
    std::string locationBefore_;
    OrderedMap<std::string, std::string> positionsBefore_;
    OrderedMap<std::string, bool> directionsBefore_;
    std::vector<DisplayedCharacterData> charactersBefore_;

    std::shared_ptr<IRuntimeAvatar> characterAvatar_, coupleAvatar_;
    CancellationSource cancellationTokenSource_;
    Connections connections_;
};

}  // namespace game
