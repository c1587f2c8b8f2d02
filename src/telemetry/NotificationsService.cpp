#include "telemetry/NotificationsService.h"

#include "engine/core/Format.h"
#include "framework/Debug.h"
#include "framework/services/ServiceModule.h"

namespace game {

REGISTER_COMPONENT(LocalNotificationsServiceInitializer)

static constexpr auto CHANNEL = "Notifications";

Task<bool> DummyNotificationsService::RequestAuthorization(CancellationToken) { return isAllowed_ = true; }

void DummyNotificationsService::ScheduleLocalNotification(int minutes, const std::string& title,
                                                          const std::string& body) {
    if (!isAllowed_) return;
    Debug::Log(Format("Requested to schedule new notification: {0}/{1} in {2} minutes, but notifications are not "
                      "enabled for this platform.",
                      title, body, minutes),
               CHANNEL);
}

void DummyNotificationsService::ClearLocalNotifications() {
    Debug::Log("Requested to clear all notifications", CHANNEL);
}

Task<> LocalNotificationsServiceInitializer::Init(CancellationToken token) {
    LogLifeCycle(*this, "Init");
    const auto service = std::make_shared<DummyNotificationsService>();
    co_await service->RequestAuthorization(token);
    if (!token.IsCancelled()) Locator::Register<INotificationsService>(service);
}

void LocalNotificationsServiceInitializer::Shutdown() {
    LogLifeCycle(*this, "Shutdown");
    if (!Locator::GetAll<INotificationsService>().empty()) Locator::Unregister<INotificationsService>();
}

}  // namespace game
