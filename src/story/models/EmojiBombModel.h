#pragma once

#include "framework/models/Subscribable.h"

namespace game {

struct EmojiBombModel {
    /** What rains down on the open screen "EmojiBomb"; a forced change starts it again. */
    SubscribableValue<std::string> EmojiTRN;
    /** Whether it goes on until the story ends it, instead of some seconds. */
    bool Stays = false;
};

}  // namespace game
