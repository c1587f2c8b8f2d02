#pragma once

#include "engine/core/Json.h"
#include "framework/Game.h"

namespace game {

struct DialogueSettings {
    std::string TRN;
    int TapDelayMilliseconds = 0, TimeBetweenChoicesMilliseconds = 0, DelayAfterChoicesAreDisplayedMilliseconds = 0;
    bool EnableDialogContainerAnimation = true;
    int TutorialTapDelayMilliseconds = 0, PresentationContinueTapBlockTimeMilliseconds = 0;
};
BOOST_DESCRIBE_STRUCT(DialogueSettings, (),
                      (TRN, TapDelayMilliseconds, TimeBetweenChoicesMilliseconds,
                       DelayAfterChoicesAreDisplayedMilliseconds, EnableDialogContainerAnimation,
                       TutorialTapDelayMilliseconds, PresentationContinueTapBlockTimeMilliseconds))

}  // namespace game
