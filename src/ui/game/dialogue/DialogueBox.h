#pragma once

#include "engine/motion/TweenPlayer.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "framework/Game.h"

namespace game {

/** A panel that a line is written on. */
class DialogueBox : public Component {
  public:
    Ref<Label> dialogueText;
    /** Holds the text, and grows with it. */
    Ref<LayoutGroup> dialogueContainer;
    Ref<CanvasGroup> canvasGroup;

    virtual Task<> ToggleDialoguePanel(bool state, CancellationToken cancellationToken);
    virtual void SetDialogue(const std::string& text) { dialogueText->Text = text; }

    SceneObject& DialogueContainer() const { return dialogueContainer->Object(); }
    Label& GetDialogue() const { return *dialogueText; }
    /** 1, or -1 to mirror everything but the text. */
    void SetDialogueOrientation(float scale);
    void HideCanvas() { SetAlpha(0); }
    void ShowCanvas() { SetAlpha(1); }

  private:
    void SetAlpha(float alpha) {
        if (canvasGroup) canvasGroup->Alpha = alpha;
    }
};
BOOST_DESCRIBE_STRUCT(DialogueBox, (Component), (dialogueText, dialogueContainer, canvasGroup))

/** A panel with an animation for its end, which starts anew with each line. */
class DialogueAnimatorBox : public DialogueBox {
  public:
    Ref<Animator> dialogueAnimator;
    std::string dialogueTriggerReset, dialogueTriggerEnd;
    float dialogueTriggerTime = 0;

    Task<> ToggleDialoguePanel(bool state, CancellationToken cancellationToken) override;
    void SetDialogue(const std::string& text) override;

  private:
    bool firstDialogue_ = false;
    /** Counts the changes, so that a farewell does not hide what was called back meanwhile. */
    int changes_ = 0;
};
BOOST_DESCRIBE_STRUCT(DialogueAnimatorBox, (DialogueBox),
                      (dialogueAnimator, dialogueTriggerReset, dialogueTriggerEnd, dialogueTriggerTime))

/** The plate with the speaker's name. */
class DialogueNameBox : public Component {
  public:
    Ref<Label> characterNameText;
    Ref<SceneObject> characterNamePanel;
    /** The plate's picture, for who is known and who is not. */
    Ref<Image> plate;
    Ref<Sprite> knownSprite, incognitoSprite;

    void ToggleCharacterName(bool state) { characterNamePanel->SetActive(state); }
    void SetCharacterNameText(const std::string& name) {
        if (characterNameText) characterNameText->Text = name;
    }
    void SetDialogueOrientation(float scale) { characterNameText->Object().SetLocalScale({scale, 1}); }
    void SetIncognito(bool isIncognito) {
        if (plate) plate->Sprite = isIncognito ? incognitoSprite : knownSprite;
    }
};
BOOST_DESCRIBE_STRUCT(DialogueNameBox, (Component),
                      (characterNameText, characterNamePanel, plate, knownSprite, incognitoSprite))

}  // namespace game
