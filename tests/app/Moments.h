#pragma once

#include "Clock.h"
#include "Player.h"

namespace game {

inline bool IsMenuThere() {
    return Scenes::Active() == "MainMenu" && Locator::Get<IScreenManager>()->IsScreenOpened(ScreenId::MAIN_MENU);
}

/** Whether a line is there, or somebody is presented. */
inline bool IsLineThere() {
    if (Scenes::Active() != "Game") return false;
    if (Model<CharacterPresentationModel>().CurrentDisplayedCharacter.Value()) return true;
    const auto& conversations = Model<DialogueConversationsModel>().Conversations;
    return std::any_of(conversations.begin(), conversations.end(),
                       [](const auto& conversation) { return conversation.second->PendingDialogue; });
}

}  // namespace game
