#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Selectable.h"
#include "framework/ui/ScreenIds.h"
#include "state/Character.h"
#include "ui/game/common/PlainScreen.h"

namespace game {

/**
 * Introduces people: first their name, then what is known of them. All tasks end when the player has seen it.
 * Some views show a picture, others the person.
 */
class ICharacterPresentationView : public PlainScreen {
  public:
    virtual void ShowCharacterPresentation() = 0;
    virtual void HideCharacterPresentation() = 0;
    virtual Task<> TriggerCharacterPresentation(std::shared_ptr<Character> character, CancellationToken token,
                                                Ref<Sprite> picture) = 0;
    virtual Task<> TriggerCharacterData(std::shared_ptr<Character> character, bool isAutoTapEnabled,
                                        CancellationToken token) = 0;
    virtual Task<> TriggerCouplePresentation(std::shared_ptr<Character> character, std::shared_ptr<Character> couple,
                                             CancellationToken token) = 0;
    virtual Task<> TriggerCoupleData(std::shared_ptr<Character> character, std::shared_ptr<Character> couple,
                                     bool isAutoTapEnabled, CancellationToken token) = 0;
    virtual Task<> FinishCharacterDataPresentation(CancellationToken token) = 0;
};
BOOST_DESCRIBE_STRUCT(ICharacterPresentationView, (PlainScreen), ())

/** What a card says of somebody. What is not known is not there. */
class CharacterDataCard : public Component {
  public:
    Ref<Label> nameText, partnerText, ageText, occupationText;
    /** Only seen with an age on it. */
    Ref<SceneObject> agePanel;
    /** How far to the side it waits before it slides in. */
    float outside = -720;

    void Show(const Character& character);
};
BOOST_DESCRIBE_STRUCT(CharacterDataCard, (Component),
                      (nameText, partnerText, ageText, occupationText, agePanel, outside))

class CharacterPresentationPresenter;

/** A band with the name across the screen, then cards that stay until they are tapped. */
class CharacterPresentationView : public ICharacterPresentationView {
  public:
    Ref<SceneObject> characterPresentationContainer;
    /** The lower band repeats the name; there need not be one. */
    Ref<Label> characterPresentationCenterName, characterPresentationLowerName;
    Ref<CanvasGroup> characterPresentationCenterGroup, characterPresentationLowerGroup;
    float characterMiddleNameFadeDuration = 1, characterLowerNameSpeed = 0.5f, characterLowerNameDuration = 2;
    float characterDataSpeed = 0.5f;
    /** Seconds without a tap until the hint shows. */
    float characterDataDuration = 2;
    Ref<CharacterDataCard> characterData;
    /** The cards of two people who are introduced together. */
    Ref<CharacterDataCard> firstData, coupleData;
    EaseCurve StatusAnimationCurveIn, StatusAnimationCurveOut;
    Ref<Button> continueButton;
    Ref<SceneObject> continueText;
    /** Seen while two are introduced. */
    Ref<SceneObject> coupleMark;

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
    void OnDestroy() override;

  private:
    Task<> PlayName(std::string name, CancellationToken token);
    Task<> PlayData(std::vector<Ref<CharacterDataCard>> shown, bool isAutoTapEnabled, CancellationToken token);

    std::shared_ptr<CharacterPresentationPresenter> presenter_;
    float continueClickBlockDuration_ = 0.2f;
    bool continuePresentation_ = false;
    Connection continuing_;
};
BOOST_DESCRIBE_STRUCT(CharacterPresentationView, (ICharacterPresentationView),
                      (characterPresentationContainer, characterPresentationCenterName, characterPresentationLowerName,
                       characterPresentationCenterGroup, characterPresentationLowerGroup,
                       characterMiddleNameFadeDuration, characterLowerNameSpeed, characterLowerNameDuration,
                       characterDataSpeed, characterDataDuration, characterData, firstData, coupleData,
                       StatusAnimationCurveIn, StatusAnimationCurveOut, continueButton, continueText, coupleMark))

}  // namespace game
