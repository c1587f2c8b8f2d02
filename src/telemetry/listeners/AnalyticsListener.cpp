#include "telemetry/listeners/AnalyticsListener.h"

#include "engine/core/Project.h"
#include "engine/scene/Scenes.h"
#include "framework/models/Store.h"
#include "framework/ui/ScreenManager.h"
#include "platform/sdk/VarnetGamesSdk.h"
#include "state/economy/IAchievementsService.h"
#include "state/flow/GameStates.h"
#include "state/models/GameStateModel.h"
#include "state/models/ProgressModel.h"

namespace game {

static constexpr auto CHANNEL = "Analytics";

AnalyticsFields ContextFields() {
    const auto& progress = Model<ProgressModel>();
    const std::string& stitch = Model<GameStateModel>().CurrentStitch;
    return {{"gameID", Project::Get().Name},
            {"seasonID", progress.CurrentSeasonTrn},
            {"episodeID", progress.CurrentEpisodeTRN.Value()},
            {"chapterID", progress.CurrentChapterTRN.Value()},
            {"sceneID", stitch.empty() ? "None" : stitch}};
}

std::string CurrentStateId() {
    if (const auto fsm = Locator::Find<IGameFSM>()) return EnumName(fsm->CurrentStateId());
    Debug::LogWarning("Failed to get current scene Id. Fsm is null. Returning active scene name", CHANNEL);
    return Scenes::Active();
}

void UpdateCrashMetadata() {
    auto& reports = *VarnetGamesSdk::Instance().CrashReportingApi;
    for (const auto& [name, value] : ContextFields()) reports.AddAttribute(name, std::get<std::string>(value));
    reports.AddAttribute("currentStateId", CurrentStateId());
}

void AnalyticsListener::Init() {
    LogLifeCycle(*this, "Init");
    analyticsService_ = Locator::Get<IAnalyticsService>();
    Listen();
}

void AnalyticsListener::Shutdown() {
    LogLifeCycle(*this, "Shutdown");
    listening_.Clear();
    Forget();
    analyticsService_.reset();
}

void AnalyticsListener::SendInContext(const std::string& event, const AnalyticsFields& fields) const {
    AnalyticsFields all = ContextFields();
    for (const auto& [name, value] : fields) all.Set(name, value);
    Send(event, std::move(all));
}

void AnalyticsListener::ListenToScreensAndAchievements(bool withClaims) {
    listening_ += Locator::Get<IScreenManager>()->OnScreenShown.Subscribe([this](const std::string& screen) {
        SendInContext("screenShown", {{"screenID", screen}});
    });
    listening_ += Locator::Get<IAchievementsService>()->OnAchievementStatusUpdated.Subscribe(
        [this, withClaims](RuntimeAchievement& achievement) {
            const AnalyticsFields key = {{"achievementKey", achievement.Data->TRN}};
            if (achievement.Status() == AchievementStatus::Claimable) SendInContext("achievementEarned", key);
            if (achievement.Status() == AchievementStatus::Claimed && withClaims)
                SendInContext("achievementClaimed", key);
        });
}

void AnalyticsListener::LogWrongData(const char* event, const std::type_info& expected) {
    Debug::LogError(
        Format("Failed to send {0}. Data was not of valid type {1}", event, boost::core::demangle(expected.name())),
        CHANNEL);
}

}  // namespace game
