#pragma once

#include "engine/device/Device.h"
#include "framework/services/Modules.h"
#include "platform/IProfileManager.h"
#include "platform/IUserAuthenticationService.h"
#include "platform/sdk/VarnetGamesSdk.h"

namespace game {

/** Signs in with the platform, and follows it when another player takes over. */
class VarnetUserAuthenticationService : public IUserAuthenticationService,
                                        public std::enable_shared_from_this<VarnetUserAuthenticationService> {
  public:
    explicit VarnetUserAuthenticationService(std::shared_ptr<IProfileManager> profileManager);

    std::string ProfileID() const override { return profileID_; }
    std::string ProfileHandle() const override { return profileHandle_; }
    Task<bool> Authenticate(CancellationToken token) override;
    Task<> CheckIsInitialProfile(CancellationToken token) override;
    void Shutdown();

  private:
    Task<> ShowLoginToaster(CancellationToken token);
    void OnPlayerAccessChanged(const varnet::PlayerAccessEvent& event);
    void ReadProfile();

    const std::shared_ptr<IProfileManager> profileManager_;
    /** The device's own language, for players who prefer none. */
    const std::string deviceLanguage_ = Device().Language;
    std::string initialProfileID_ = "NoUser", profileID_ = "NoUser", profileHandle_ = "NoUser";
    CancellationSource authenticating_;
    Connection listening_;
};

/** A player who needs no platform, and can be changed by hand. */
class SimpleUserAuthenticationService : public IUserAuthenticationService {
  public:
    std::string ProfileID() const override { return profileID_; }
    std::string ProfileHandle() const override { return "LocalUserHandle"; }
    Task<bool> Authenticate(CancellationToken) override {
        initialProfileID_ = profileID_;
        return true;
    }
    Task<> CheckIsInitialProfile(CancellationToken) override {
        if (initialProfileID_ != profileID_) OnUserChange.Notify();
        return {};
    }
    void ChangeUser(std::string profileID) {
        OnUserLeaving.Notify();
        profileID_ = std::move(profileID);
        OnUserChange.Notify();
    }

  private:
    std::string initialProfileID_ = "NoUser", profileID_ = "LocalUser";
};

/** Everything that reads saves comes after this: it ends when the player is signed in. */
class UserAuthenticationInitializer : public Component, public IInitializableAsync, public IShutdowneable {
  public:
    Task<> Init(CancellationToken token) override;
    void Shutdown() override;

  private:
    std::shared_ptr<VarnetUserAuthenticationService> userAuthenticationService_;
};

}  // namespace game
