#pragma once

#include "engine/core/Task.h"
#include "framework/services/Modules.h"

namespace game {

/** Reminders that the device shows while the game is closed. The player decides whether there are any. */
class INotificationsService {
  public:
    virtual ~INotificationsService() = default;

    /** False until the player was asked. */
    virtual bool NotificationPermissionsAllowed() const = 0;
    /** Asks the player unless that is known; gives the answer, false when it was cancelled. */
    virtual Task<bool> RequestAuthorization(CancellationToken cancellationToken) = 0;
    /** Once, so many minutes from now. Nothing without permission. */
    virtual void ScheduleLocalNotification(int minutes, const std::string& title, const std::string& body) = 0;
    /** Those that are still to come, and those that are shown. */
    virtual void ClearLocalNotifications() = 0;
};

/** For platforms without such reminders: everything is allowed, and only the log hears of it. */
class DummyNotificationsService : public INotificationsService {
  public:
    bool NotificationPermissionsAllowed() const override { return isAllowed_; }
    Task<bool> RequestAuthorization(CancellationToken cancellationToken) override;
    void ScheduleLocalNotification(int minutes, const std::string& title, const std::string& body) override;
    void ClearLocalNotifications() override;

  private:
    bool isAllowed_ = false;
};

class LocalNotificationsServiceInitializer : public Component, public IInitializableAsync, public IShutdowneable {
  public:
    Task<> Init(CancellationToken token) override;
    void Shutdown() override;
};

}  // namespace game
