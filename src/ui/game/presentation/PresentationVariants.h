#pragma once

#include "engine/motion/TweenPlayer.h"
#include "stage/actors/ActorsManager.h"
#include "ui/game/presentation/CharacterPresentationPresenter.h"

namespace game {

/** A card that comes and goes by the clips of an animator. Introduces one person; their partner is not on it. */
class CardPresentationView : public ICharacterPresentationView {
  public:
    Ref<SceneObject> characterPresentationContainer;
    Ref<Animator> characterPresentationAnimator;
    std::string characterPresentationStartKey, characterPresentationEndKey, characterPresentationResetKey;
    /** How long coming and going take. */
    float characterPresentationStartTime = 0, characterPresentationEndTime = 0;
    Ref<Label> characterDataName, characterDataAge, characterDataOccupation;
    /** Only seen with an age or an occupation. */
    Ref<SceneObject> characterHiddenData;
    Ref<Button> continueButton;

    std::string Name() const override { return ScreenId::CHARACTER_PRESENTATION; }
    void ShowCharacterPresentation() override { characterPresentationContainer->SetActive(true); }
    void HideCharacterPresentation() override { characterPresentationContainer->SetActive(false); }
    Task<> TriggerCharacterPresentation(std::shared_ptr<Character> character, CancellationToken token,
                                        Ref<Sprite> picture) override;
    Task<> TriggerCharacterData(std::shared_ptr<Character> character, bool isAutoTapEnabled,
                                CancellationToken token) override;
    Task<> TriggerCouplePresentation(std::shared_ptr<Character> character, std::shared_ptr<Character> couple,
                                     CancellationToken token) override;
    Task<> TriggerCoupleData(std::shared_ptr<Character> character, std::shared_ptr<Character> couple,
                             bool isAutoTapEnabled, CancellationToken token) override;
    Task<> FinishCharacterDataPresentation(CancellationToken token) override;

    void OnCreate() override;
    void OnDestroy() override { presenter_->Shutdown(); }

  protected:
    virtual std::shared_ptr<PresentationPresenter> MakePresenter() const = 0;

  private:
    std::shared_ptr<PresentationPresenter> presenter_;
    bool continuePresentation_ = false;
    Connection continuing_;
};
BOOST_DESCRIBE_STRUCT(CardPresentationView, (ICharacterPresentationView),
                      (characterPresentationContainer, characterPresentationAnimator, characterPresentationStartKey,
                       characterPresentationEndKey, characterPresentationResetKey, characterPresentationStartTime,
                       characterPresentationEndTime, characterDataName, characterDataAge, characterDataOccupation,
                       characterHiddenData, continueButton))

/** A card with a photograph of the person, in the place that the story names. */
class ScreenshotCharacterPresentationView : public CardPresentationView {
  public:
    Ref<Image> characterScreenshot;

    Task<> TriggerCharacterPresentation(std::shared_ptr<Character> character, CancellationToken token,
                                        Ref<Sprite> picture) override;

  protected:
    std::shared_ptr<PresentationPresenter> MakePresenter() const override;
};
BOOST_DESCRIBE_STRUCT(ScreenshotCharacterPresentationView, (CardPresentationView), (characterScreenshot))

/** A card that the person steps beside, on the stage as it is. */
class SpineAnimatorCharacterPresentationnView : public CardPresentationView {
  protected:
    std::shared_ptr<PresentationPresenter> MakePresenter() const override;
};
BOOST_DESCRIBE_STRUCT(SpineAnimatorCharacterPresentationnView, (CardPresentationView), ())

class ScreenshotCharacterPresentationPresenter : public StagePresentationPresenter {
  protected:
    Task<> PresentationStart(CancellationToken token) override;
    Task<> PresentationName(CancellationToken token) override;
    Task<> PresentationData(CancellationToken token) override;
    Task<> PresentationEnd(CancellationToken token) override;
};

class SpineAnimatorCharacterPresentationPresenter : public PresentationPresenter {
  public:
    void Init(ICharacterPresentationView& view) override;

  protected:
    Task<> PresentationStart(CancellationToken token) override;
    Task<> PresentationName(CancellationToken token) override;
    Task<> PresentationData(CancellationToken token) override;
    Task<> PresentationEnd(CancellationToken token) override;

  private:
    /** Lets the avatar glide to this place from wherever it is. */
    void Move(const IRuntimeAvatar& avatar, SceneObject* parent, Vec3 position, Vec2 scale);

    std::shared_ptr<ActorsManager> actorsManager_;
    /** Where the avatar stood before, if it was there already. */
    bool isAvatarDisplayed_ = false;
    Ref<SceneObject> avatarParent_;
    Vec3 avatarPosition_;
    Vec2 avatarScale_;
};

}  // namespace game
