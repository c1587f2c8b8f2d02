#include "engine/core/Project.h"
#include "framework/services/Context.h"
#include "telemetry/PerformanceTrackerService.h"
#include "telemetry/listeners/AnalyticsListener.h"

namespace game {

/** How long players wait for the game, and whether it runs well. Must hear the project's context finish. */
class PerformanceAnalyticsListenerInitializer : public AnalyticsListener, public ITickable {
  public:
    /** The project's context. */
    Ref<Context> context;

    void Tick(float deltaTime) override;

  protected:
    void Listen() override;
    void Forget() override;

  private:
    void OnGameLoaded(int64_t milliseconds);
    /** Tells the current value, and the average since the last report. */
    void Report(const char* event, const char* what, int accumulated, int current) const;
    static int ToMilliseconds(int64_t time) { return static_cast<int>(std::min<int64_t>(time, INT32_MAX)); }

    std::shared_ptr<PerformanceTrackerService> tracker_;
    bool gameInitialized_ = false;
    int64_t projectInitializationTime_ = 0;
    float sinceSample_ = 0, sinceReport_ = 0, slowTime_ = 0, lowMemoryTime_ = 0;
    /** The sums of one sample a second. */
    int accumulatedFps_ = 0, accumulatedMemoryUsage_ = 0;
};
BOOST_DESCRIBE_STRUCT(PerformanceAnalyticsListenerInitializer, (Component), (context))
REGISTER_COMPONENT(PerformanceAnalyticsListenerInitializer)

void PerformanceAnalyticsListenerInitializer::Listen() {
    tracker_ = Locator::Get<PerformanceTrackerService>();
    Locator::Get<ITickManager>()->Register(
        std::static_pointer_cast<PerformanceAnalyticsListenerInitializer>(shared_from_this()));
    listening_ += context->OnInitializationFinish.Subscribe(
        [this](int64_t milliseconds) { projectInitializationTime_ = milliseconds; });
    On("startLoadingGame", [this] { Send("loadGameStart", {{"gameID", Project::Get().Name}}); });
    On<int64_t>("finishLoadingGame", "loadGameComplete", [this](int64_t milliseconds) { OnGameLoaded(milliseconds); });
}

void PerformanceAnalyticsListenerInitializer::Forget() {
    Locator::Get<ITickManager>()->Unregister(this);
    tracker_.reset();
}

void PerformanceAnalyticsListenerInitializer::OnGameLoaded(int64_t milliseconds) {
    const std::string& game = Project::Get().Name;
    if (!std::exchange(gameInitialized_, true)) {
        Send("loadAppComplete",
             {{"gameID", game}, {"loadTime", ToMilliseconds(projectInitializationTime_ + milliseconds)}});
    }
    Send("loadGameComplete", {{"gameID", game}, {"loadTime", ToMilliseconds(milliseconds)}});
    UpdateCrashMetadata();
}

void PerformanceAnalyticsListenerInitializer::Report(const char* event, const char* what, int accumulated,
                                                     int current) const {
    const int average = sinceReport_ > 0 ? static_cast<int>(static_cast<float>(accumulated) / sinceReport_) : 0;
    SendInContext(event, {{"currentStateId", CurrentStateId()},
                          {std::string("average") + what, average},
                          {std::string("current") + what, current}});
}

void PerformanceAnalyticsListenerInitializer::Tick(float deltaTime) {
    if (!gameInitialized_) return;
    static const AnalyticsConfiguration defaults;
    const auto found = analyticsService_->Configuration();
    const AnalyticsConfiguration& limits = found ? *found : defaults;
    const auto warningPeriod = static_cast<float>(limits.SecondsToLogWarningPerformance);
    sinceSample_ += deltaTime;
    sinceReport_ += deltaTime;
    if (sinceSample_ >= 1) {
        sinceSample_ = 0;
        accumulatedFps_ += tracker_->Fps();
        accumulatedMemoryUsage_ += tracker_->UsedMemory();
    }
    if (sinceReport_ >= static_cast<float>(limits.SecondsToLogAveragePerformance)) {
        Report("averageFPS", "FPS", accumulatedFps_, tracker_->Fps());
        Report("averageMemory", "MemoryUsage", accumulatedMemoryUsage_, tracker_->UsedMemory());
        sinceReport_ = 0;
        accumulatedFps_ = accumulatedMemoryUsage_ = 0;
    }
    // Slow time adds up, also when fast frames lie between.
    if (static_cast<float>(tracker_->Fps()) < limits.FPSThresholdToLogWarning) {
        slowTime_ += deltaTime;
        if (slowTime_ >= warningPeriod) {
            slowTime_ = 0;
            UpdateCrashMetadata();
            Report("FPSWarning", "FPS", accumulatedFps_, tracker_->Fps());
        }
    }
    if (static_cast<float>(tracker_->FreeMemory()) < limits.FreeMemorySpaceThresholdToLogWarning) {
        lowMemoryTime_ += deltaTime;
        if (lowMemoryTime_ >= warningPeriod) {
            lowMemoryTime_ = 0;
            UpdateCrashMetadata();
            Report("memoryWarning", "MemoryUsage", accumulatedMemoryUsage_, tracker_->UsedMemory());
        }
    }
}

}  // namespace game
