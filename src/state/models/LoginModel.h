#pragma once

#include "framework/models/BaseModel.h"

namespace game {

struct LoginData {
    /** Unix seconds. */
    int64_t LoginTime = 0;
    std::string DeviceName, DeviceID;
};
BOOST_DESCRIBE_STRUCT(LoginData, (), (LoginTime, DeviceName, DeviceID))

/** When and where the player last started the game, on any device. */
struct LoginModel : BaseModel<LoginModel> {
    static constexpr int MODEL_VERSION = 1;
    static constexpr size_t MAX_AMOUNT_OF_LOGIN_RECORDS = 10;

    /** The newest first. */
    std::vector<LoginData> LastLogins;
    /** Worked out whenever the list changes, whatever a file says. */
    bool IsLastLoginFromDifferentDevice = false;

    /** Adds this start to the list. */
    void Touch();
    void Reset();
    void Overwrite(LoginModel model);
    void Loaded() { Touch(); }
};
BOOST_DESCRIBE_STRUCT(LoginModel, (BaseModel<LoginModel>), (LastLogins, IsLastLoginFromDifferentDevice))

}  // namespace game
