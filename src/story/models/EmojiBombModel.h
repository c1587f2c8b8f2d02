#pragma once

#include "engine/core/Cancellation.h"
#include "framework/models/Subscribable.h"

namespace game {

struct EmojiBombModel {
    /** What rains down on the open screen "EmojiBomb"; a forced change starts it again. */
    SubscribableValue<std::string> EmojiTRN;
    /** Whether it goes on until the story ends it, instead of some seconds. */
    bool Stays = false;
    /** Those seconds. The next rain cancels them. */
    CancellationSource Ending;
};

}  // namespace game
