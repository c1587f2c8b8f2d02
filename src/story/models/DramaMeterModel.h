#pragma once

#include "framework/models/Subscribable.h"

namespace game {

/** How the player stands with one character, as the story wants it shown. Not saved by itself. */
struct DramaMeterModel {
    SubscribableValue<std::string> CharacterTRN, BarText, EmojiTRN;
    /** How far the last change turned the needle, from -1 to 1; 0 until there is one. Set by the screen. */
    float Needle = 0;
    SubscribableValue<bool> IsActive;
};
BOOST_DESCRIBE_STRUCT(DramaMeterModel, (), (CharacterTRN, BarText, EmojiTRN, Needle, IsActive))

}  // namespace game
