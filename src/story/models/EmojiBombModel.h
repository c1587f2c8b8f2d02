#pragma once

#include "framework/models/Subscribable.h"

namespace game {

struct EmojiBombModel {
    /** What rains down on the open screen "EmojiBomb"; a forced change starts it again. */
    SubscribableValue<std::string> EmojiTRN;
};

}  // namespace game
