#pragma once

#include "engine/core/Task.h"
#include "framework/services/Modules.h"
#include "platform/android/ForeignObject.h"

namespace game {

/** Reminders that the device shows while the game is closed. The player decides whether there are any. */
class INotificationsService {
  public:
    virtual ~INotificationsService() = default;

    /** False until the player was asked. */
    virtual bool NotificationPermissionsAllowed() const = 0;
    /** Asks the player unless that is known; gives the answer, false when it was cancelled. */
    virtual Task<bool> RequestAuthorization(CancellationToken cancellationToken) = 0;
    /** Shows a reminder once, so many minutes from now. Does nothing without permission. */
    virtual void ScheduleLocalNotification(int minutes, const std::string& title, const std::string& body) = 0;
    /** Takes back reminders that are still to come, and those that are shown. */
    virtual void ClearLocalNotifications() = 0;
    virtual void Shutdown() {}
};

class BaseNotificationsService : public INotificationsService {
  public:
    bool NotificationPermissionsAllowed() const override { return isAllowed_; }
    void ScheduleLocalNotification(int minutes, const std::string& title, const std::string& body) override;

  protected:
    virtual void ScheduleLocalNotificationHelper(int minutes, const std::string& title, const std::string& body) = 0;
    bool isAllowed_ = false;
};

/** For platforms without such reminders: everything is allowed, and the plan can be read in a file. */
class DummyNotificationsService : public BaseNotificationsService {
  public:
    /** Below the folder that the game writes to: time and text of each reminder, one a line. */
    static constexpr auto FILE = "reminders.txt";

    Task<bool> RequestAuthorization(CancellationToken cancellationToken) override;
    void ClearLocalNotifications() override;

  private:
    void ScheduleLocalNotificationHelper(int minutes, const std::string& title, const std::string& body) override;
};

/** On a phone. Also hands the address for messages from outside, a secret, to the games platform. */
class AndroidNotificationsService : public BaseNotificationsService,
                                    public std::enable_shared_from_this<AndroidNotificationsService> {
  public:
    static constexpr auto DEFAULT_CHANNEL_ID = "Default", DEFAULT_CHANNEL_NAME = "Default",
                          DEFAULT_CHANNEL_DESCRIPTION = "This is the default notification channel";

    explicit AndroidNotificationsService(const std::shared_ptr<ForeignWorld>& phone);
    /** Names of pictures in the phone's package. */
    void SetupIcons(std::string smallIconId, std::string largeIconId);
    Task<bool> RequestAuthorization(CancellationToken cancellationToken) override;
    void ClearLocalNotifications() override;
    /** No more messages from outside. */
    void Shutdown() override;

  private:
    void ScheduleLocalNotificationHelper(int minutes, const std::string& title, const std::string& body) override;
    void StartMessaging();

    const Foreign reminders_, permissions_, push_;
    std::string smallIconId_, largeIconId_;
};

class LocalNotificationsServiceInitializer : public Component, public IInitializableAsync, public IShutdowneable {
  public:
    Task<> Init(CancellationToken token) override;
    void Shutdown() override;
};

}  // namespace game
