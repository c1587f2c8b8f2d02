#pragma once

#include "framework/services/Modules.h"
#include "telemetry/EventsFile.h"

namespace game {

/** Knows which events there are and what belongs to each, and adds what all have in common. */
class HostedAnalyticsService : public IAnalyticsService {
  public:
    HostedAnalyticsService(std::shared_ptr<const AnalyticsConfiguration> configuration, bool enableLogs,
                           std::shared_ptr<EventsFile> client);

    std::shared_ptr<const AnalyticsConfiguration> Configuration() const override { return configuration_; }
    void LogEvent(const std::string& eventType, AnalyticsFields fields) override;

    /** The name of the environment that this build's events belong to. */
    static std::string GetEnvironmentName(const AnalyticsConfiguration* configuration, const std::string& projectName,
                                          bool isDevelopmentBuild);

  private:
    /** An event's fields by name, each with the index of its kind in AnalyticsValue. */
    using ExpectedFields = OrderedMap<std::string, size_t>;
    void CreateEvent(const std::string& name, const std::string& expectedFields);
    static void Validate(const std::string& eventName, const ExpectedFields& expected, const AnalyticsFields& fields);

    const std::shared_ptr<const AnalyticsConfiguration> configuration_;
    const bool enableLogs_;
    const std::shared_ptr<EventsFile> client_;
    const std::string installVersion_;
    OrderedMap<std::string, ExpectedFields> events_;
};

/** Its first event is "loadAppStart". Content without a configuration, or with a damaged one, keeps no game waiting. */
class AnalyticsManagerInitializer : public Component, public IInitializableAsync, public IShutdowneable {
  public:
    Task<> Init(CancellationToken token) override;
    void Shutdown() override;

  private:
    CancellationSource sending_;
    bool isRegistered_ = false;
};

}  // namespace game
