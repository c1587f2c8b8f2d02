#include "ui/game/dialogue/DialogueBox.h"

namespace game {

REGISTER_COMPONENT(DialogueBox)
REGISTER_COMPONENT(DialogueAnimatorBox)
REGISTER_COMPONENT(DialogueNameBox)

Task<> DialogueBox::ToggleDialoguePanel(bool state, CancellationToken) {
    Object().SetActive(state);
    co_return;
}

void DialogueBox::SetDialogueOrientation(float scale) {
    Object().SetLocalScale({scale, 1});
    dialogueText->Object().SetLocalScale({scale, 1});
    dialogueContainer->Align = scale <= 0 ? Alignment::TopRight : Alignment::TopLeft;
}

Task<> DialogueAnimatorBox::ToggleDialoguePanel(bool state, CancellationToken cancellationToken) {
    const int change = ++changes_;
    if (!state && Object().IsActiveSelf()) {
        dialogueAnimator->SetTrigger(dialogueTriggerEnd);
        co_await WaitDelay(dialogueTriggerTime, cancellationToken);
        if (change != changes_) co_return;
        firstDialogue_ = true;
    }
    Object().SetActive(state);
}

void DialogueAnimatorBox::SetDialogue(const std::string& text) {
    if (!firstDialogue_) dialogueAnimator->SetTrigger(dialogueTriggerReset);
    DialogueBox::SetDialogue(text);
    firstDialogue_ = false;
}

}  // namespace game
