#pragma once

#include "engine/core/Color.h"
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

/** A part of a wall through which one sees out. Lengths are metres of the place's drawing. */
struct Opening {
    /** How far to the right the wall stands. */
    float Wall = 0;
    /** How far away, and the lowest and highest point that is free there; the nearest first. */
    std::vector<Vec3> Edges;
};
BOOST_DESCRIBE_STRUCT(Opening, (), (Wall, Edges))

/** What goes by outside, one after the other. Pairs are the least and the most. */
struct Passing {
    std::string Sprite;
    std::vector<Color> Colors;
    bool Glows = false;
    /** Metres a second away from us, and between two of them. */
    float Speed = 0, Distance = 1;
    Vec2 Width, Foot, Height;
};
BOOST_DESCRIBE_STRUCT(Passing, (), (Sprite, Colors, Glows, Speed, Distance, Width, Foot, Height))

/** Somebody put it there. Its middle and its size, in the drawing's pixels. */
struct Thing {
    std::string Sprite;
    Vec2 Place, Size;
};
BOOST_DESCRIBE_STRUCT(Thing, (), (Sprite, Place, Size))

/** What moves in a place, or is not always there; its drawing knows where. */
struct PlaceMotion {
    /** Where the drawing's lines meet, how large a metre is one metre away, and how high the eye is. */
    Vec2 Middle;
    float Zoom = 0, Eye = 0;
    std::vector<Opening> Openings;
    std::vector<game::Passing> Passing;
    /** Across and down the drawing, and how far they shine, in its pixels. Hanging ones sway, others light up in turn.
     */
    std::vector<Vec3> HangingLamps, RunningLamps;
    std::vector<Thing> Things;
};
BOOST_DESCRIBE_STRUCT(PlaceMotion, (), (Middle, Zoom, Eye, Openings, Passing, HangingLamps, RunningLamps, Things))

struct Location {
    std::string TRN, NameLocKey, DescriptionLocKey, BackgroundTRN;
    std::vector<PositionConfig> PositionConfigs;
    /** How dark the night is that lies over the picture behind people, and how bright the lamp in it. */
    float Night = 1;
    /** Heard as long as one is there. Empty for silence. */
    std::string SoundTRN;
    /** The same place in another light: the two pictures change softly. */
    std::string FadesFromTRN;
    PlaceMotion Motion;
};
BOOST_DESCRIBE_STRUCT(Location, (),
                      (TRN, NameLocKey, DescriptionLocKey, BackgroundTRN, PositionConfigs, Night, SoundTRN,
                       FadesFromTRN, Motion))

}  // namespace game
