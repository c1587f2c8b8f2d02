#pragma once

#include "engine/core/Geometry.h"
#include "engine/device/Device.h"
#include "framework/ScreenOrientation.h"
#include "framework/files/SafeJson.h"

namespace game {

struct ScreenConfig {
    OrlundScreenOrientation Orientation = OrlundScreenOrientation::Portrait;
    /** The interface is laid out for this size. */
    Vec2 CanvasResolution{720, 1280};
};
BOOST_DESCRIBE_STRUCT(ScreenConfig, (), (Orientation, CanvasResolution))

/** What the content says of the game as a whole. Registered in the locator. */
struct GameManifest {
    std::string MinimumOrlundVersion, RecommendedOrlundVersion;
    KnownKeys<OrlundScreenOrientation, ScreenConfig> ScreenConfigs;
    KnownKeys<Platform, OrlundScreenOrientation> ScreenOrientations;
    Vec2 WebGLPortraitViewportSize{500, 1083}, WebGLLandscapeViewportSize{1083, 500};
    /** The ink source from which everything else is included, and what stands at the top of each story. */
    std::string GlobalInkTRN, InkHeaderTRN;

    /** The orientation that the game was started with, or its window has got since. Counts before all else. */
    static inline OrlundScreenOrientation Wish = OrlundScreenOrientation::Default;
    /**
     * How the window opens and a phone is held: the environment's wish first, then the platform's entry; upright when
     * there is neither.
     */
    OrlundScreenOrientation GetScreenOrientation() const;
    OrlundScreenOrientation GetPlatformOrientation(Platform platform) const;
    /** The entry for the screen's present orientation. */
    ScreenConfig GetScreenConfig() const;
    /** The size of the page around the game, by the platform's orientation. */
    Vec2 GetWebGLViewportSize() const;
};
BOOST_DESCRIBE_STRUCT(GameManifest, (),
                      (MinimumOrlundVersion, RecommendedOrlundVersion, ScreenConfigs, ScreenOrientations,
                       WebGLPortraitViewportSize, WebGLLandscapeViewportSize, GlobalInkTRN, InkHeaderTRN))

}  // namespace game
