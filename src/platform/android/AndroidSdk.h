#pragma once

#include "platform/android/ForeignObject.h"
#include "platform/sdk/VarnetGamesSdk.h"

namespace game {

/**
 * Makes the SDK object of the platform on a phone, which serves the features from then on. Its answers and events come
 * on threads of the phone, and arrive on the main thread. To be called before the game starts.
 */
void ConnectAndroid(VarnetGamesSdk& sdk, std::shared_ptr<ForeignWorld> phone);

}  // namespace game
