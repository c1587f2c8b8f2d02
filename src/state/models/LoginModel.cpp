#include "state/models/LoginModel.h"

#include "engine/core/Time.h"
#include "engine/device/Device.h"
#include "framework/models/SavedModels.h"

namespace game {

SAVED_MODEL(LoginModel, "login", {.IsProgress = false})

void LoginModel::Touch() {
    const auto now = std::chrono::duration_cast<std::chrono::seconds>(Time::Date().time_since_epoch());
    LastLogins.insert(LastLogins.begin(), {now.count(), Device().Name, DeviceId()});
    if (LastLogins.size() > MAX_AMOUNT_OF_LOGIN_RECORDS) LastLogins.resize(MAX_AMOUNT_OF_LOGIN_RECORDS);
    IsLastLoginFromDifferentDevice = false;
}

void LoginModel::Reset() {
    BaseModel::Reset();
    Touch();
}

void LoginModel::Overwrite(LoginModel model) {
    BaseModel::Overwrite(std::move(model));
    IsLastLoginFromDifferentDevice = !LastLogins.empty() && LastLogins.front().DeviceID != DeviceId();
}

}  // namespace game
