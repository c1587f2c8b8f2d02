#pragma once

#include "platform/sdk/AccessApi.h"
#include "platform/sdk/BlobStoreApi.h"
#include "platform/sdk/ProfilesApi.h"
#include "platform/sdk/TelemetryApi.h"

namespace game {

/**
 * The games platform: who plays, and what it keeps for the player. Each feature is there on every device: where the
 * platform lacks it, calls succeed and change nothing. Main thread; events and answers arrive there.
 */
struct VarnetGamesSdk {
    std::string SdkVersion = "unversioned";
    std::shared_ptr<varnet::AccessApi> AccessApi = std::make_shared<varnet::AccessApi>();
    std::shared_ptr<varnet::ProfilesApi> ProfilesApi = std::make_shared<varnet::ProfilesApi>();
    std::shared_ptr<varnet::BlobStoreApi> BlobStoreApi = std::make_shared<varnet::BlobStoreApi>();
    std::shared_ptr<varnet::TelemetryApi> TelemetryApi = std::make_shared<varnet::TelemetryApi>();

    /** One for the process; may be changed before the game starts. */
    static VarnetGamesSdk& Instance();
};

}  // namespace game
