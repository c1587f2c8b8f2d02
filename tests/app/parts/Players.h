#pragma once

#include "platform/sdk/VarnetGamesSdk.h"

namespace game {

/** A device's platform, on which one player after the other signs in. */
class Players : public varnet::AccessApi, public varnet::ProfilesApi {
  public:
    explicit Players(std::string first) : current_(std::move(first)) {}
    static std::shared_ptr<Players> On(VarnetGamesSdk& device, std::string first) {
        const auto players = std::make_shared<Players>(std::move(first));
        device.AccessApi = players;
        device.ProfilesApi = players;
        return players;
    }

    /** Signs a player in, perhaps the same one again, who was not there for a moment. */
    void SignIn(const std::string& name) {
        current_ = name;
        OnPlayerAccessChanged.Notify({varnet::PlayerAccessInfo{name}, {}});
    }
    VarnetTask<varnet::PlayerAccessInfo> RequestPlayerAccess() override {
        return VarnetResult<varnet::PlayerAccessInfo>(varnet::PlayerAccessInfo{current_});
    }
    VarnetResult<varnet::CurrentProfile> GetCurrentProfile() override {
        return varnet::CurrentProfile{{current_, current_}, NO_LANGUAGE};
    }

  private:
    std::string current_;
};

}  // namespace game
