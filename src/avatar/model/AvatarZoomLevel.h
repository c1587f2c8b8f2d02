#pragma once

#include "engine/core/Geometry.h"
#include "engine/motion/Ease.h"
#include "framework/Game.h"

namespace game {

/** Where the creator's camera stands and how much it sees, upright and sideways. */
struct AvatarZoomLevel {
    std::string TRN;
    Vec3 TargetPosition, LandscapeTargetPosition;
    float ZoomDuration = 0, ZoomAmount = 0, LandscapeZoomAmount = 0;
    Ease ZoomEase = Ease::Unset;
    std::vector<float> ZoomInAmounts, LandscapeZoomInAmounts, ZoomOutAmounts, LandscapeZoomOutAmounts;
};
BOOST_DESCRIBE_STRUCT(AvatarZoomLevel, (),
                      (TRN, TargetPosition, LandscapeTargetPosition, ZoomDuration, ZoomAmount, LandscapeZoomAmount,
                       ZoomEase, ZoomInAmounts, LandscapeZoomInAmounts, ZoomOutAmounts, LandscapeZoomOutAmounts))

}  // namespace game
