#pragma once

#include "engine/ui/Selectable.h"
#include "framework/ui/ScreenIds.h"
#include "framework/ui/navigation/NavigationService.h"
#include "ui/game/choices/ChoiceButton.h"
#include "ui/game/common/FootOfPlace.h"
#include "ui/game/common/PlainScreen.h"
#include "ui/game/dialogue/DialogueBox.h"
#include "ui/game/dialogue/StageRoom.h"

namespace game {

namespace SelectableIds {
inline constexpr auto NextDialogueButton = "NextDialogueButton", ChoicesGroup = "ChoicesGroup";
}

class DialoguePresenter;

/** Links the choices to the controls around them, for keys and controllers. */
class IDialogueViewNavigationHandler {
  public:
    virtual ~IDialogueViewNavigationHandler() = default;
    virtual void OnChoicesInstantiated(const std::vector<Ref<ChoiceButton>>& choiceButtons) = 0;
};

class LandscapeDialogueViewNavigationHandler : public Component, public IDialogueViewNavigationHandler {
  public:
    void OnChoicesInstantiated(const std::vector<Ref<ChoiceButton>>& choiceButtons) override;
};

/** Shows a line of the people on stage: who speaks, the text letter by letter, and what one can answer. */
class DialogueView : public PlainScreen {
  public:
    /** By the names that lines give them with "dialogue-ui". */
    OrderedMap<std::string, Ref<DialogueBox>> dialogueBoxes;
    OrderedMap<std::string, Ref<DialogueNameBox>> nameBoxes;
    Ref<DialogueBox> defaultDialogueBox;
    Ref<DialogueNameBox> defaultDialogueNameBox;
    Ref<LayoutGroup> verticalLayoutGroup;
    Ref<SceneObject> hotTipActor;
    Ref<Button> nextButton, skipButton;
    Ref<SceneObject> debugContainer;
    Ref<Label> debugCurrentKnotText, debugCurrentLineText, debugCurrentLineLocUid;
    Ref<CanvasGroup> mainCanvasGroup;
    float charactersPerSecond = 45;
    float dialogueContainerAnimDuration = 0.1f;
    float dialogueFadeDuration = 0.2f;
    Ease dialogueFadeEase = Ease::OutQuad;
    /** Says that one can go on, to who has not tapped for a while. */
    Ref<CanvasGroup> tapToContinueCanvasGroup;
    float delayToShowTapToContinue = 5;

    Ref<SceneObject> choicesPanel;
    Ref<Template> choiceButtonTemplate, choiceButtonLockedTemplate, choiceButtonUnlockedTemplate;

    /** How long the answer that was taken stays. */
    float takenDuration = 0.25f;

    /** Makes room on the stage for choices. */
    Ref<StageRoom> stageRoom;
    /** Darkens the place behind the texts. */
    Ref<FootOfPlace> foot;
    /**
     * The visible part of the next button. Hidden in pauses without a panel, which go on by themselves or by a tap
     * anywhere.
     */
    Ref<SceneObject> nextFace;

    Event<> OnNextButtonClick, OnSkipButtonClick;
    Event<ChoiceButton&> OnChoiceSelected;
    /** The text was typed to its end. Not raised when a tap showed the rest. */
    Event<> OnTextAnimationEnded;

    // What the presenter sets for each line.
    float TimeBetweenChoicesMilliseconds = 0, DelayAfterChoicesAreDisplayedMilliseconds = 0;
    bool EnableDialogContainerAnimation = false, AnimationsEnabled = false;

    std::string Name() const override { return ScreenId::DIALOGUE; }

    void ToggleNextButton(bool active);
    void ToggleSkipButton(bool active) { skipButton->Object().SetActive(active); }
    void ToggleDialoguePanel(bool state, CancellationToken token) {
        selectedDialogue_->ToggleDialoguePanel(state, std::move(token)).Forget();
    }
    void ToggleCharacterNamePanel(bool state) {
        if (selectedDialogueName_) selectedDialogueName_->ToggleCharacterName(state);
    }
    void ToggleHotTipActor(bool state) {
        if (hotTipActor) hotTipActor->SetActive(state);
    }
    /** "Hidden" hides all panels; an unknown name stands for the default one. */
    void SetSelectedPanel(const std::string& panel, CancellationToken token);
    void SetDialogueOrientation(bool isFacingRight);
    void SetCharacterNameText(const std::string& name) {
        if (selectedDialogueName_) selectedDialogueName_->SetCharacterNameText(name);
    }
    void SetMaxVisibleCharacters(int count) { selectedDialogue_->GetDialogue().VisibleCharacters = count; }
    void SetDialogue(const std::string& text, const OrderedMap<std::string, std::string>& tags);
    void SetCurrentLineInformation(const std::string& knot, const std::string& line, const std::string& uuid);
    void SetForceContinueTimer(float seconds) { forceContinueTimer_ = seconds; }
    void SetDelayTimer(float seconds) { delayContinueTimer_ = seconds; }

    Task<> FadeIn(CancellationToken token) { return Fade(1, std::move(token)); }
    Task<> FadeOut(CancellationToken token);
    Task<> PlayTextAnimation(CancellationToken token);

    /** Begins to show the choices, one after the other. They can be pressed when all are there. */
    void DisplayChoices(std::vector<SceneChoice> choices, CancellationToken token) {
        ShowChoices(std::move(choices), std::move(token)).Forget();
    }
    void ClearChoices();
    void DisableChoices();
    void ShowTaken(ChoiceButton& taken);

    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override;

  private:
    void HidePanelsBut(const Ref<DialogueBox>& box, const Ref<DialogueNameBox>& nameBox, CancellationToken token);
    Task<> Fade(float to, CancellationToken token);
    Task<> GrowContainer(CancellationToken token);
    Task<> ShowChoices(std::vector<SceneChoice> choices, CancellationToken token);
    Task<> OnNextButtonTap();
    Task<> ForceContinue(CancellationToken token);
    Task<> ShowTapToContinue(CancellationToken token);
    void ShowAllCharacters() { SetMaxVisibleCharacters(std::numeric_limits<int>::max()); }

    std::shared_ptr<NavigationService<>> navService_;
    std::shared_ptr<INavItem> nextButtonNavItem_;
    std::shared_ptr<DialoguePresenter> presenter_;
    Ref<DialogueBox> selectedDialogue_;
    Ref<DialogueNameBox> selectedDialogueName_;
    std::vector<Ref<ChoiceButton>> currentButtonChoices_;
    CancellationSource cancellationTokenSource_, hinting_;
    Connections connections_, choosing_;

    Tween currentTween_;
    double takenUntil_ = 0;
    /** How high the text's panel was, when the next line is written on the same one. */
    float heightBefore_ = 0;

    float forceContinueTimer_ = 0, delayContinueTimer_ = 0;
    bool delayContinue_ = false, forceContinue_ = false, isTextAnimating_ = false;
    /** The line has no panel. */
    bool isHidden_ = false;
    int typingRun_ = 0;
};
BOOST_DESCRIBE_STRUCT(DialogueView, (PlainScreen),
                      (dialogueBoxes, nameBoxes, defaultDialogueBox, defaultDialogueNameBox, verticalLayoutGroup,
                       hotTipActor, nextButton, skipButton, debugContainer, debugCurrentKnotText, debugCurrentLineText,
                       debugCurrentLineLocUid, mainCanvasGroup, charactersPerSecond, dialogueContainerAnimDuration,
                       dialogueFadeDuration, dialogueFadeEase, tapToContinueCanvasGroup, delayToShowTapToContinue,
                       choicesPanel, choiceButtonTemplate, choiceButtonLockedTemplate, choiceButtonUnlockedTemplate,
                       takenDuration, stageRoom, foot, nextFace))

}  // namespace game
