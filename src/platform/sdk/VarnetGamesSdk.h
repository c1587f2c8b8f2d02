#pragma once

#include "platform/sdk/AccessApi.h"
#include "platform/sdk/BlobStoreApi.h"
#include "platform/sdk/ControllerApi.h"
#include "platform/sdk/CrashReportingApi.h"
#include "platform/sdk/DevelopmentApi.h"
#include "platform/sdk/DisplayApi.h"
#include "platform/sdk/MessagingApi.h"
#include "platform/sdk/ProgressionApi.h"
#include "platform/sdk/SafetyApi.h"
#include "platform/sdk/SocialApi.h"
#include "platform/sdk/TelemetryApi.h"

namespace game {

/**
 * The games platform: who plays, and what it keeps for the player. Each feature is there on every device: where the
 * platform lacks it, calls succeed and change nothing. Main thread; events and answers arrive there.
 */
struct VarnetGamesSdk {
    std::string SdkVersion = "unversioned";
    /** The name under which the platform takes this game's crash reports. */
    std::string CrashProject;
    std::shared_ptr<varnet::AccessApi> AccessApi = std::make_shared<varnet::AccessApi>();
    std::shared_ptr<varnet::ProfilesApi> ProfilesApi = std::make_shared<varnet::ProfilesApi>();
    std::shared_ptr<varnet::BlobStoreApi> BlobStoreApi = std::make_shared<varnet::BlobStoreApi>();
    std::shared_ptr<varnet::CrashReportingApi> CrashReportingApi = std::make_shared<varnet::CrashReportingApi>();
    std::shared_ptr<varnet::TelemetryApi> TelemetryApi = std::make_shared<varnet::TelemetryApi>();
    std::shared_ptr<varnet::StatsApi> StatsApi = std::make_shared<varnet::StatsApi>();
    std::shared_ptr<varnet::LeaderboardsApi> LeaderboardsApi = std::make_shared<varnet::LeaderboardsApi>();
    std::shared_ptr<varnet::AchievementsApi> AchievementsApi = std::make_shared<varnet::AchievementsApi>();
    std::shared_ptr<varnet::SocialApi> SocialApi = std::make_shared<varnet::SocialApi>();
    std::shared_ptr<varnet::NotificationsApi> NotificationsApi = std::make_shared<varnet::NotificationsApi>();
    std::shared_ptr<varnet::DeepLinksApi> DeepLinksApi = std::make_shared<varnet::DeepLinksApi>();
    std::shared_ptr<varnet::SafetyApi> SafetyApi = std::make_shared<varnet::SafetyApi>();
    std::shared_ptr<varnet::DisplayApi> DisplayApi = std::make_shared<varnet::DisplayApi>();
    std::shared_ptr<varnet::ControllerApi> ControllerApi = std::make_shared<varnet::ControllerApi>();
    std::shared_ptr<varnet::CustomConnectFlowApi> CustomConnectFlowApi =
        std::make_shared<varnet::CustomConnectFlowApi>();
    std::shared_ptr<varnet::SessionApi> SessionApi = std::make_shared<varnet::SessionApi>();
    std::shared_ptr<varnet::DevelopmentApi> DevelopmentApi = std::make_shared<varnet::DevelopmentApi>();

    /** Whether the platform offers this feature here: `IsSupported(sdk.StatsApi)`. */
    template <class Api>
    static bool IsSupported(const std::shared_ptr<Api>& feature) {
        const Api& found = *feature;
        return typeid(found) != typeid(Api);
    }

    /** One for the process; may be changed before the game starts. */
    static VarnetGamesSdk& Instance();
};

}  // namespace game
