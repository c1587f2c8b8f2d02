#pragma once

#include "engine/core/Geometry.h"
#include "framework/ScreenOrientation.h"

namespace game {

/** How the camera moves when somebody is shown at a place. */
struct CameraPanConfig {
    Vec2 NormalizedPositionOffset;
    float Duration = 0;
    /** Name of an ease. */
    std::string Ease;
};
BOOST_DESCRIBE_STRUCT(CameraPanConfig, (), (NormalizedPositionOffset, Duration, Ease))

/** A named place on the stage. */
struct PositionConfig {
    std::string Id;
    /** To what the camera sees; else to the whole background. */
    bool IsRelativeToCamera = false;
    Vec2 normalizedPortraitPosition, normalizedLandscapePosition;
    float ZOrder = 0, Scale = 0;
    bool IsCameraPanEnabled = false;
    game::CameraPanConfig CameraPanConfig;

    Vec2 GetNormalizedPositions(OrlundScreenOrientation screenOrientation) const {
        return screenOrientation == OrlundScreenOrientation::Landscape ? normalizedLandscapePosition
                                                                       : normalizedPortraitPosition;
    }
};
BOOST_DESCRIBE_STRUCT(PositionConfig, (),
                      (Id, IsRelativeToCamera, normalizedPortraitPosition, normalizedLandscapePosition, ZOrder, Scale,
                       IsCameraPanEnabled, CameraPanConfig))

struct Location {
    std::string TRN, NameLocKey, DescriptionLocKey, BackgroundTRN;
    std::vector<PositionConfig> PositionConfigs;
};
BOOST_DESCRIBE_STRUCT(Location, (), (TRN, NameLocKey, DescriptionLocKey, BackgroundTRN, PositionConfigs))

}  // namespace game
