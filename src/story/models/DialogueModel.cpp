#include "story/models/DialogueModel.h"

namespace game {

void DialogueModel::Reset() {
    Text = "";
    Tags.Clear();
    Choices.Clear();
    Type = DialogueType::None;
    PendingDialogue = false;
    PositionData = nullptr;
    ForceHideUIElements = false;
    CharacterTRN = "";
    HasToPlaySfx = false;
}

}  // namespace game
