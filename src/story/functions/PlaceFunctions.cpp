#include "engine/core/Format.h"
#include "engine/core/Until.h"
#include "framework/Debug.h"
#include "framework/ScreenOrientation.h"
#include "framework/TextCase.h"
#include "stage/camera/ICameraService.h"
#include "stage/places/ILocationControllersManager.h"
#include "state/flow/IFadeBackgroundService.h"
#include "story/functions/FunctionTable.h"

namespace game {

namespace {

Ease ReadEase(const std::optional<std::string>& name) {
    if (!name) return Ease::OutQuad;
    try {
        return FromJson<Ease>(json::value(*name));
    } catch (const JsonError&) {
        Debug::LogWarning(
            Format("Failed to parse the ease value '{0}'. Using default ease: '{1}'", *name, EnumName(Ease::OutQuad)),
            "SceneFunctions");
        return Ease::Unset;
    }
}

/** A screen that is wider than high shows the whole place: there is nowhere to go. */
Task<> Pan(Vec2 to, float duration, Ease ease, CancellationToken token) {
    if (IsLying()) co_return;
    co_await Locator::Get<ICameraService>()->PanToNormalizedPosition(to, duration, ease, token, true);
}
Task<> Zoom(float to, float duration, Ease ease, CancellationToken token) {
    const auto camera = Locator::Get<ICameraService>();
    // On a lying screen heads reach to the upper edge, and the story cannot pan the camera to them.
    const Vec2 up{camera->GetNormalizedXPosition(camera->GetCurrentPosition().X), 0.62f};
    if (IsLying()) camera->PanToNormalizedPosition(up, duration, ease, token, true).Forget();
    co_await camera->ZoomToNormalizedValue(to, duration, ease, token, true);
}
Task<> SetBackground(std::string location, CancellationToken token) {
    return Locator::Get<ILocationControllersManager>()->SetLocationController(std::move(location), std::move(token));
}

std::string EaseNames() {
    std::string names;
    boost::mp11::mp_for_each<boost::describe::describe_enumerators<Ease>>(
        [&names](auto ease) { names += (names.empty() ? "" : "|") + std::string(ease.name); });
    return names;
}
const ArgumentName EASE{"ease", nullptr, EaseNames()};

const FunctionTable TABLE{
    Queued(
        "BackgroundSetExternal", {"location"},
        [](Trn location, CancellationToken token) { return SetBackground(std::move(location), std::move(token)); },
        "Missing arguments."),
    // Sets place and camera in one step, so that a player who leaves in the middle of it finds both when coming back.
    Queued("LocationSetExternal", {"location"},
           [](Trn location, CancellationToken token) -> Task<> {
               co_await Until(SetBackground(std::move(location), token), token);
               co_await Pan({0.5f, 0.6f}, 0, Ease::OutQuad, token);
               co_await Zoom(0, 0, Ease::OutQuad, token);
           }),
    Queued("BackgroundFadeExternal", {"start value", "end value", "time", {"color", nullptr, "white|black"}},
           [](float startValue, float endValue, float time, std::string color, CancellationToken token) {
               return Locator::Get<IFadeBackgroundService>()->FadeBackgroundToColor(
                   startValue, endValue, time, EqualsIgnoringCase(color, "white") ? Color(1, 1, 1) : Color(0, 0, 0),
                   std::move(token));
           }),
    Queued(
        "CameraPanExternal", {"normalized x", "normalized y", "duration", EASE},
        [](float x, float y, std::optional<float> duration, std::optional<std::string> ease, CancellationToken token) {
            return Pan({x, y}, duration.value_or(0.5f), ReadEase(ease), token);
        }),
    Queued("CameraZoomExternal", {"normalized zoom value", "duration", EASE},
           [](float amount, std::optional<float> duration, std::optional<std::string> ease, CancellationToken token) {
               return Zoom(amount, duration.value_or(0.5f), ReadEase(ease), token);
           }),
};

}  // namespace

}  // namespace game
