#pragma once

#include "engine/core/Task.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Particles.h"
#include "engine/ui/Selectable.h"
#include "framework/ui/kit/PressButtons.h"
#include "story/models/DialogueModel.h"

namespace game {

/**
 * One thing that the player can say or do. It shows the choice and reports presses; whether the choice may be taken is
 * for its screen to know.
 */
class ChoiceButton : public Component {
  public:
    Ref<Button> button;
    Ref<Image> buttonImage;
    /** In the picture's place until it is there. */
    Ref<SceneObject> waiting;
    /** For the item that the choice asks for. */
    Ref<Image> itemImage;
    Ref<Label> choiceText;
    /** Names the item that the player does not have. */
    Ref<Label> lockedText;
    /** Neighbours get different ones, so that they are told apart at a glance. */
    std::vector<Ref<Sprite>> choiceButtonSprites;
    Ref<CanvasGroup> canvasGroup;
    Ref<PressButtonToggle> pressButtonToggle;
    float pulseScale = 1.05f, pulseDurationSeconds = 0.5f;
    /** A press only starts the button's animation, which then calls InvokeOnClickEvent. */
    bool clickWithAnimation = false;
    /** Shown by triggers: "Taken" when this one was chosen, "Left" when another one was, "Refused" when it cannot be.
     */
    Ref<Animator> animator;
    /** Fly when the choice is taken. With `sparklesWhenThere` they also fly when the button has appeared. */
    Ref<Particles> sparks;
    bool sparklesWhenThere = false;

    Event<ChoiceButton&> OnSelectChoice;

    const SceneChoice& CurrentChoice() const { return currentChoice_; }
    float Alpha() const { return canvasGroup->Alpha; }
    void SetAlpha(float alpha) { canvasGroup->Alpha = alpha; }
    bool Enabled() const { return button->Interactable; }
    void SetEnabled(bool enabled) { button->Interactable = enabled; }

    /** Without a sprite the picture is empty. The item's icon follows as soon as it is there. */
    void Setup(SceneChoice choice, const Ref<Sprite>& sprite, CancellationToken cancellationToken);
    /** With the sprite for this place in the list. */
    void Setup(SceneChoice choice, int choiceIndex, CancellationToken cancellationToken);

    Task<> AnimateIn(CancellationToken cancellationToken);
    void Select() { button->Select(); }
    void SetPressedStateOff() {
        if (pressButtonToggle) pressButtonToggle->SetPressedState(false);
    }
    void Show(const std::string& trigger) {
        if (animator) animator->SetTrigger(trigger);
        if (sparks && trigger == "Taken") sparks->Play();
    }
    void InvokeOnClickEvent() { OnSelectChoice.Notify(*this); }

    void OnCreate() override;

  private:
    Task<> ShowItem(std::string itemTRN, CancellationToken cancellationToken);
    Task<> LoadIconImage(std::string trn, CancellationToken cancellationToken);

    SceneChoice currentChoice_;
    Connection pressing_;
};
BOOST_DESCRIBE_STRUCT(ChoiceButton, (Component),
                      (button, buttonImage, waiting, itemImage, choiceText, lockedText, choiceButtonSprites,
                       canvasGroup, pressButtonToggle, pulseScale, pulseDurationSeconds, clickWithAnimation, animator,
                       sparks, sparklesWhenThere, InvokeOnClickEvent))

}  // namespace game
