/*
 * Answers from the manifest which way the screen is turned and which configuration and viewport go
 * with it. Each lookup that finds no entry logs an error and returns a built-in standard, so
 * callers get a usable value even from an incomplete manifest.
 */
#include "content/data/GameManifest.h"

#include "content/EnvironmentVars.h"
#include "engine/core/Format.h"

namespace game {

static constexpr auto CHANNEL = "Screen";

OrlundScreenOrientation GameManifest::GetPlatformOrientation(Platform platform) const {
    if (const auto* const orientation = ScreenOrientations.Find(platform)) return *orientation;
    const auto standard = ScreenConfig().Orientation;
    Debug::LogError(Format("Failed to retrieve orientation for platform {0}. Returning default: {1}",
                           EnumName(platform), EnumName(standard)),
                    CHANNEL);
    return standard;
}

// The first that is not Default decides: Wish, then the environment variable, then the platform's
// entry. Default serves as "no wish" in the first two, so neither can be used to ask for it.
OrlundScreenOrientation GameManifest::GetScreenOrientation() const {
    if (Wish != OrlundScreenOrientation::Default) return Wish;
    const auto wish = Locator::Get<EnvironmentVarsService>()->GetVar(EnvironmentVars::ORIENTATION_VAR_KEY,
                                                                     OrlundScreenOrientation::Default);
    if (wish == OrlundScreenOrientation::Default) return GetPlatformOrientation(Device().Platform);
    Debug::Log("Overriding orientation from env var to: " + EnumName(wish), CHANNEL);
    return wish;
}

ScreenConfig GameManifest::GetScreenConfig() const {
    const auto orientation = CurrentOrientation();
    if (const auto* const config = ScreenConfigs.Find(orientation)) return *config;
    ScreenConfig standard;
    // Only Landscape has a standard of its own, 1280 by 720. For another orientation the plain
    // ScreenConfig is returned, whose orientation may differ from the one asked for; the log names
    // both.
    if (orientation == OrlundScreenOrientation::Landscape) standard = {orientation, {1280, 720}};
    const auto text = Format("Orientation: {0}. CanvasResolution: ({1}, {2})", EnumName(standard.Orientation),
                             standard.CanvasResolution.X, standard.CanvasResolution.Y);
    Debug::LogError(
        Format("Failed to retrieve config for orientation {0}. Returning default: {1}", EnumName(orientation), text),
        CHANNEL);
    return standard;
}

// Goes by the platform's entry alone; neither Wish nor the environment variable changes the
// viewport. Anything but Landscape gets the portrait size.
Vec2 GameManifest::GetWebGLViewportSize() const {
    const bool isLying = GetPlatformOrientation(Device().Platform) == OrlundScreenOrientation::Landscape;
    return isLying ? WebGLLandscapeViewportSize : WebGLPortraitViewportSize;
}

}  // namespace game
