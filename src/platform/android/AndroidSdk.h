#pragma once

#include "platform/android/ForeignObject.h"
#include "platform/sdk/VarnetGamesSdk.h"

namespace game {

/**
 * The platform on a phone: its SDK object is made, and serves the features from now on. Answers and events come on
 * threads of the phone, and arrive on the main thread. Before the game starts.
 */
void ConnectAndroid(VarnetGamesSdk& sdk, std::shared_ptr<ForeignWorld> phone);

}  // namespace game
