#pragma once

#include "framework/models/Subscribable.h"

namespace game {

/** How the player stands with one character, as the story wants it shown. Not saved by itself. */
struct DramaMeterModel {
    SubscribableValue<std::string> CharacterTRN, BarText, EmojiTRN;
    SubscribableValue<bool> IsActive;
    /** Answers need the room above the people, also that of the roster. */
    SubscribableValue<bool> IsAside;
    /** It comes and goes a little later, so this is the screen's own and never kept. */
    SubscribableValue<bool> IsOnScreen;
};
BOOST_DESCRIBE_STRUCT(DramaMeterModel, (), (CharacterTRN, BarText, EmojiTRN, IsActive))

}  // namespace game
