#pragma once

#include <string>

namespace game {

/** Customer support. */
class ICSPlatform {
  public:
    virtual ~ICSPlatform() = default;
    /** Whether there is a support program here at all. */
    virtual bool IsAvailable() const = 0;
    /** Empty when nobody is logged in. */
    virtual std::string PlayerID() const = 0;
    virtual bool IsLoggedIn() const = 0;
    /** True and without effect while somebody is logged in: log out first. std::invalid_argument without an id. */
    virtual bool Login(const std::string& playerId, const std::string& playerName) = 0;
    virtual void Logout() = 0;
    virtual void ShowConversation() = 0;
    virtual void ShowFAQ() = 0;
};

/** A store rating, asked for once per player. */
class IRateThisAppService {
  public:
    virtual ~IRateThisAppService() = default;
    virtual void TriggerPopUp() = 0;
};

}  // namespace game
