#pragma once

#include <string>

#include "framework/Game.h"

/** What reaches the game from outside, and is passed on. Without the platform, nobody wants to know. */
namespace game::varnet {

enum class NotificationEvent {
    Received = 0,
    Presented = 1,
    Acknowledged = 2,
    Dismissed = 3,
    Ignored = 4,
    Scheduled = 5
};

class NotificationsApi {
  public:
    virtual ~NotificationsApi() = default;
    /** The token is a secret. */
    virtual void RegisterNotificationToken(const std::string&) {}
    virtual void HandleNotificationEvent(NotificationEvent, const std::string& /* jsonData */) {}
};

class DeepLinksApi {
  public:
    virtual ~DeepLinksApi() = default;
    virtual void HandleDeepLink(const std::string& /* deepLinkUrl */, bool /* processedByGame */) {}
};

}  // namespace game::varnet
