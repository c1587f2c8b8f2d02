#pragma once

#include <variant>

#include "engine/core/Json.h"
#include "framework/Game.h"

namespace game {

/** Which of the projects that take events means this build, and what its environments are called. */
struct AnalyticsEnvironmentConfiguration {
    std::string ProjectName, EditorEnvironmentName, DevelopmentEnvironmentName, ProductionEnvironmentName;
};
BOOST_DESCRIBE_STRUCT(AnalyticsEnvironmentConfiguration, (),
                      (ProjectName, EditorEnvironmentName, DevelopmentEnvironmentName, ProductionEnvironmentName))

struct AnalyticsConfiguration {
    std::vector<AnalyticsEnvironmentConfiguration> EnvironmentConfigurations;
    int SecondsToLogAveragePerformance = 30, SecondsToLogWarningPerformance = 30;
    /** Frames a second, and megabytes: less is worth a warning. */
    float FPSThresholdToLogWarning = 10, FreeMemorySpaceThresholdToLogWarning = 200;
};
BOOST_DESCRIBE_STRUCT(AnalyticsConfiguration, (),
                      (EnvironmentConfigurations, SecondsToLogAveragePerformance, SecondsToLogWarningPerformance,
                       FPSThresholdToLogWarning, FreeMemorySpaceThresholdToLogWarning))

/** The value of an event's field. One without a value (std::monostate) is an error, and left out. */
using AnalyticsValue = std::variant<std::monostate, std::string, int, float, double, bool>;
using AnalyticsFields = OrderedMap<std::string, AnalyticsValue>;

/** What happens in the game is told here, for those who make it. */
class IAnalyticsService {
  public:
    virtual ~IAnalyticsService() = default;
    /** Null when the content has none. */
    virtual std::shared_ptr<const AnalyticsConfiguration> Configuration() const = 0;
    /** Events are declared in HostedAnalyticsService.cpp. What does not fit there is logged, and sent all the same. */
    virtual void LogEvent(const std::string& eventType, AnalyticsFields fields) = 0;
};

}  // namespace game
