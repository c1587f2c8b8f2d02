#pragma once
#include "framework/models/Subscribable.h"

namespace game {

/** How far whatever is being loaded has come. Each loader writes its own progress; the loading screen follows. */
struct LoadingModel {
    /** From 0 to 1. */
    SubscribableValue<float> LoadingPercentage{0};
    /** The loading screen has been told to go and is still there. */
    bool IsClosing = false;
};

}  // namespace game
