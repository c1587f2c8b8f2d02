#pragma once

#include <filesystem>
#include <mutex>
#include <vector>

#include "engine/core/Json.h"
#include "engine/core/Task.h"
#include "platform/sdk/CrashReportingApi.h"

namespace game {

/**
 * Leaves a report in its folder when the game ends unexpectedly: what this build and this device are, what happened
 * before, and where in the program it was. The next start hands it on. Names of people and folders, and whatever stands
 * in quotation marks, stay out; the platform's id of the player is in it, where there is one.
 */
class CrashReporter : public varnet::CrashReportingApi {
  public:
    /** Makes the reporter of this process, which watches from then on. */
    static std::shared_ptr<CrashReporter> Start(std::filesystem::path folder);

    void LeaveBreadcrumb(const std::string& breadcrumb) override;
    void LogHandledException(const std::exception& exception) override;
    void AddAttribute(const std::string& key, const std::string& value) override;

    /** Sends what lies in the folder, and deletes what has arrived. Without an address, the latest few stay. */
    Task<> HandOn(std::string address);

    /** "Cannot write save.json" for "Cannot write /home/mia/save.json". */
    static std::string Impersonal(const std::string& text);

  private:
    struct Known {
        OrderedMap<std::string, std::string> Attributes;
        std::vector<std::string> Breadcrumbs;
        std::string Exception;
        BOOST_DESCRIBE_CLASS(Known, (), (Attributes, Breadcrumbs, Exception), (), ())
    };
    explicit CrashReporter(std::filesystem::path folder) : folder_(std::move(folder)) {}
    void Prepare();

    const std::filesystem::path folder_;
    std::mutex mutex_;
    Known known_;
};

}  // namespace game
