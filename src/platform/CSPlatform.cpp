#include "framework/services/ServiceModule.h"
#include "platform/ICSPlatform.h"

namespace game {

/** Where there is no support program to open. */
class DummyCSPlatform : public ICSPlatform {
  public:
    bool IsAvailable() const override { return false; }
    std::string PlayerID() const override { return playerID_; }
    bool IsLoggedIn() const override { return !playerID_.empty(); }
    bool Login(const std::string& playerId, const std::string&) override {
        if (playerId.empty()) throw std::invalid_argument("PlayerId cannot be null or empty.");
        if (!IsLoggedIn()) playerID_ = playerId;
        return true;
    }
    void Logout() override { playerID_.clear(); }
    void ShowConversation() override { Debug::Log("DummyCSPlatform.ShowConversation", "Device"); }
    void ShowFAQ() override { Debug::Log("DummyCSPlatform.ShowFAQ", "Device"); }

  private:
    std::string playerID_;
};

using CSPlatformInitializer = ServiceModule<ICSPlatform, DummyCSPlatform>;
REGISTER_COMPONENT(CSPlatformInitializer)

}  // namespace game
