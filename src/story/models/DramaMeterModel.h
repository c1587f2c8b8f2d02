#pragma once

#include "framework/models/Subscribable.h"

namespace game {

/** How the player stands with one character, as the story wants it shown. Not saved by itself. */
struct DramaMeterModel {
    SubscribableValue<std::string> CharacterTRN, BarText, EmojiTRN;
    SubscribableValue<bool> IsActive;
    /** It comes and goes a little later. Known to the view alone, and no part of what is kept of the stage. */
    SubscribableValue<bool> IsOnScreen;
};
BOOST_DESCRIBE_STRUCT(DramaMeterModel, (), (CharacterTRN, BarText, EmojiTRN, IsActive))

}  // namespace game
