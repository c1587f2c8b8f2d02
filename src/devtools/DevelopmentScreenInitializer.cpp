#include "devtools/DevelopmentScreenInitializer.h"

#include "content/ApplicationSettings.h"
#include "engine/core/Screen.h"
#include "engine/input/Input.h"
#include "framework/services/ServiceModule.h"
#include "framework/ui/ScreenManager.h"
#include "ui/menu/settings/SettingsTabView.h"

namespace game {

REGISTER_COMPONENT(DevelopmentScreenInitializer)

/** The least distance between two points of a gesture, in pixels. */
static constexpr float POINT_DISTANCE = 10;

bool GestureDetector::IsGestureDone() {
    if (Input::TouchCount() != 1) {
        points_.clear();
        gestureCount_ = 0;
        return false;
    }
    const Vec2 place = Input::PointerPosition();
    if (points_.empty() || (place - points_.back()).Length() > POINT_DISTANCE) points_.push_back(place);
    if (points_.size() < 10) return false;

    Vec2 sum, previous;
    float length = 0;
    for (size_t i = 0; i + 2 < points_.size(); ++i) {
        const Vec2 step = points_[i + 1] - points_[i];
        sum += step;
        length += step.Length();
        if (previous.X * step.X + previous.Y * step.Y < 0) {
            points_.clear();
            gestureCount_ = 0;
            return false;
        }
        previous = step;
    }
    const int screen = static_cast<int>(Screen::Size().X) + static_cast<int>(Screen::Size().Y);
    const bool isCircle = length > static_cast<float>(screen / 4) && sum.Length() < static_cast<float>(screen / 8);
    if (!isCircle) return false;
    points_.clear();
    return ++gestureCount_ > 1;
}

void DevelopmentScreenInitializer::Init() {
    LogLifeCycle(*this, "Init");
    isOn_ = Locator::Get<ApplicationSettings>()->AreDebugMenusEnabled;
}

void DevelopmentScreenInitializer::Shutdown() {
    LogLifeCycle(*this, "Shutdown");
    cancellationTokenSource_.Cancel();
    const auto screens = Locator::Get<IScreenManager>();
    if (screens->IsScreenOpened(ScreenId::DEVELOPMENT)) screens->CloseScreenImmediately(ScreenId::DEVELOPMENT);
    isOn_ = false;
}

void DevelopmentScreenInitializer::OnUpdate() {
    if (!isOn_) return;
    const Platform platform = Device().Platform;
    const bool hasKey = platform == Platform::WebGLPlayer || platform == Platform::LinuxPlayer;
    if (!(hasKey ? Input::WentDown(Key::K) : gestureDetector_.IsGestureDone())) return;
    const auto screens = Locator::Get<IScreenManager>();
    const CancellationToken token = cancellationTokenSource_.Renew();
    if (screens->IsScreenOpened(ScreenId::DEVELOPMENT)) return screens->Leave(ScreenId::DEVELOPMENT);
    screens->ShowScreen(ScreenId::DEVELOPMENT, token).Forget();
}

}  // namespace game
