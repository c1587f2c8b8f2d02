#pragma once

#include "avatar/IAvatarManager.h"
#include "stage/actors/ActorsManager.h"
#include "stage/camera/ICameraService.h"
#include "stage/characters/CharacterPresentation.h"
#include "stage/characters/ISceneCharactersManager.h"
#include "stage/effects/IEffectsService.h"
#include "stage/places/ILocationControllersManager.h"
#include "state/models/GameStateModel.h"
#include "ui/game/presentation/CharacterPresentationView.h"

namespace game {

/**
 * Plays the steps of a presentation when CharacterPresentationModel asks for them. However a step ends, its flag falls,
 * and the story goes on.
 */
class PresentationPresenter : public IPresenter<ICharacterPresentationView>,
                              public std::enable_shared_from_this<PresentationPresenter> {
  public:
    void Init(ICharacterPresentationView& view) override;
    void Shutdown() override;

  protected:
    virtual Task<> PresentationStart(CancellationToken token) = 0;
    virtual Task<> PresentationName(CancellationToken token) = 0;
    virtual Task<> PresentationData(CancellationToken token) = 0;
    virtual Task<> PresentationEnd(CancellationToken token) = 0;

    /** Logs an error when there is none. */
    std::shared_ptr<Character> CurrentCharacter() const;
    static bool TapsByItself();
    void RememberPositions();
    void RestorePositions();

    Ref<ICharacterPresentationView> view_;
    /** None after Shutdown. */
    CharacterPresentationModel* model_ = nullptr;
    std::shared_ptr<ISceneCharactersManager> sceneCharactersManager_;
    std::shared_ptr<IAvatarManager> avatarManager_;

  private:
    using Step = Task<> (PresentationPresenter::*)(CancellationToken token);
    using Flag = SubscribableValue<bool> CharacterPresentationModel::*;
    void Listen(Flag flag, Step step);
    Task<> Run(Flag flag, Step step);

    Flag running_ = nullptr;
    OrderedMap<std::string, std::string> positionsBefore_;
    OrderedMap<std::string, bool> directionsBefore_;
    CancellationSource cancellationTokenSource_;
    Connections connections_;
};

/** Presents people on an empty stage, in the place that the story names. */
class StagePresentationPresenter : public PresentationPresenter {
  public:
    void Init(ICharacterPresentationView& view) override;

  protected:
    /** Empties the stage, also of props, and changes the place, behind the first half of a swipe. */
    Task<> ClearStage(CancellationToken token);
    Task<> BringBackStage(CancellationToken token);

    std::shared_ptr<ICameraService> cameraService_;
    std::shared_ptr<IEffectsService> effectsService_;

  private:
    std::shared_ptr<ILocationControllersManager> locationControllersManager_;
    std::shared_ptr<ActorsManager> actors_;
    std::string locationBefore_;
    std::vector<DisplayedCharacterData> charactersBefore_;
    Vec2 lookedAt_;
};

/** Shows the people themselves, then their names and cards. */
class CharacterPresentationPresenter : public StagePresentationPresenter {
  public:
    void Init(ICharacterPresentationView& view) override;

  protected:
    Task<> PresentationStart(CancellationToken token) override;
    Task<> PresentationName(CancellationToken token) override;
    Task<> PresentationData(CancellationToken token) override;
    Task<> PresentationEnd(CancellationToken token) override;

  private:
    Task<> DisplayAvatars(CancellationToken token);
    Task<std::shared_ptr<IRuntimeAvatar>> Display(std::shared_ptr<Character> character, CancellationToken token);
    void PlaceAvatars();

    std::shared_ptr<IRuntimeAvatar> characterAvatar_, coupleAvatar_;
    /** Behind them. */
    Ref<IEffect> light_;
    Connection placing_;
};

}  // namespace game
