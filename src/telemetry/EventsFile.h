#pragma once

#include <filesystem>

#include "engine/core/Task.h"
#include "telemetry/IAnalyticsService.h"

namespace game {

/**
 * Where analytics events end up: a file on the device, one event a line.
 *
 *     {"Time":"2026-12-23T19:04:31Z","Run":2914023,"Environment":"qa","Event":"startChapter","Fields":{...}}
 *
 * The number belongs to this run of the game alone, so two runs cannot be told to be the same player's. The file does
 * not grow for ever: the oldest half goes. Nothing leaves the device unless there is an address.
 */
class EventsFile : public std::enable_shared_from_this<EventsFile> {
  public:
    static constexpr auto FOLDER = "analytics", FILE = "events.jsonl";

    EventsFile(std::filesystem::path folder, std::string environment, std::string address);

    /** Texts in the fields have to be escaped for JSON already. Never throws. */
    void Record(const std::string& event, const AnalyticsFields& fields);
    /** Now and then sends all lines there are, as one body; what was not taken is sent with the next ones. */
    Task<> StartSending(CancellationToken token);

  private:
    Task<> Send(CancellationToken token);
    /** Whether the server took the file, which is deleted then. */
    Task<bool> SendFile(std::filesystem::path file, CancellationToken token);

    const std::filesystem::path folder_;
    const std::string environment_, address_;
    const uint32_t run_;
    bool hasFailed_ = false;
};

}  // namespace game
