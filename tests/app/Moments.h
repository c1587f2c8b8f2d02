#pragma once

#include <ctime>

#include "Player.h"

namespace game {

inline double Clock(clockid_t id) {
    timespec time{};
    clock_gettime(id, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

struct Moment {
    double Passed = Clock(CLOCK_MONOTONIC), Main = Clock(CLOCK_THREAD_CPUTIME_ID),
           All = Clock(CLOCK_PROCESS_CPUTIME_ID);
};

inline bool IsMenuThere() {
    return Scenes::Active() == "MainMenu" && Locator::Get<IScreenManager>()->IsScreenOpened(ScreenId::MAIN_MENU);
}

/** Or somebody is presented. */
inline bool IsLineThere() {
    if (Scenes::Active() != "Game") return false;
    if (Model<CharacterPresentationModel>().CurrentDisplayedCharacter.Value()) return true;
    const auto& conversations = Model<DialogueConversationsModel>().Conversations;
    return std::any_of(conversations.begin(), conversations.end(),
                       [](const auto& conversation) { return conversation.second->PendingDialogue; });
}

}  // namespace game
