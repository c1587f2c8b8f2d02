#pragma once

#include "engine/core/OrderedMap.h"
#include "framework/Game.h"

namespace game {

/** How one animation is to begin. */
struct PlaybackParameters {
    PlaybackParameters(bool startFromNeutral, bool overridePreviousAnimation)
        : StartFromNeutral(startFromNeutral), OverridePreviousAnimation(overridePreviousAnimation) {}

    /** Begins at the last moment of the neutral pose, without a blend. */
    bool StartFromNeutral;
    /** Begins at once; otherwise what plays comes to its end first. */
    bool OverridePreviousAnimation;
    /** Leaves out the way to the loop, when nobody sees it. */
    bool BeginAtLoop = false;
    /** Seconds that a phase lasts at least, by "happy-end". Filled by the avatar, so that body and head keep step. */
    OrderedMap<std::string, float> MinDurationParameters;

    /** The least duration for the full name of an animation, "body-happy-end". 0 when nothing is known. */
    float GetMinimumDurationForAnim(std::string_view animationName) const;
};

}  // namespace game
