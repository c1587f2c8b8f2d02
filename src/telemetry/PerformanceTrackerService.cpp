#include "telemetry/PerformanceTrackerService.h"

#include "content/ApplicationSettings.h"
#include "engine/core/Time.h"
#include "engine/device/Device.h"
#include "framework/services/ServiceModule.h"
#include "framework/ui/ScreenIds.h"
#include "framework/ui/ScreenManager.h"

namespace game {

REGISTER_COMPONENT(PerformanceTrackerServiceInitializer)

int PerformanceTrackerService::SystemMemory() const { return Device().MemoryInMegabytes; }

void PerformanceTrackerService::Tick(float) {
    elapsedTime_ += (Time::UnscaledDelta() - elapsedTime_) * 0.1;
    if (elapsedTime_ > 1e-6) fps_ = static_cast<int>(1 / elapsedTime_);
    if (measuredAt_ < 0 || Time::Real() - measuredAt_ >= 1) {
        measuredAt_ = Time::Real();
        usedMemory_ = UsedMemoryInMegabytes();
    }
    if (OnUpdated.HasSubscribers()) OnUpdated.Notify(Fps(), UsedMemory(), FreeMemory());
}

Task<> PerformanceTrackerServiceInitializer::Init(CancellationToken token) {
    LogLifeCycle(*this, "Init");
    service_ = std::make_shared<PerformanceTrackerService>();
    Locator::Get<ITickManager>()->Register(service_);
    Locator::Register(service_);
    if (!Locator::Get<ApplicationSettings>()->AreDebugMenusEnabled) co_return;
    co_await Locator::Get<IScreenManager>()->ShowScreen(ScreenId::PERFORMANCE_TRACKER, token);
}

void PerformanceTrackerServiceInitializer::Shutdown() {
    LogLifeCycle(*this, "Shutdown");
    Locator::Get<ITickManager>()->Unregister(service_.get());
    Locator::Unregister<PerformanceTrackerService>();
}

}  // namespace game
