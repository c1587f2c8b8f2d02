#include "telemetry/EventsFile.h"

#include <fstream>
#include <random>

#include "engine/core/Files.h"
#include "engine/core/Format.h"
#include "engine/core/Loop.h"
#include "engine/core/Time.h"
#include "engine/net/Http.h"
#include "framework/Debug.h"

namespace game {
namespace {

constexpr auto CHANNEL = "Analytics";
constexpr double SENDING_PAUSE = 60;
constexpr uintmax_t MOST_BYTES = 4 << 20;

std::string TextOf(const AnalyticsValue& value) {
    const auto toText = [](const auto& found) -> std::string {
        using Found = std::decay_t<decltype(found)>;
        if constexpr (std::is_same_v<Found, std::monostate>) {
            return "null";
        } else if constexpr (std::is_same_v<Found, std::string>) {
            return '"' + found + '"';
        } else {
            return ToJson(found);
        }
    };
    return std::visit(toText, value);
}

std::string Now() {
    const std::time_t now = std::chrono::system_clock::to_time_t(Time::Date());
    std::tm parts{};
    char text[32];
    std::strftime(text, sizeof text, "%Y-%m-%dT%H:%M:%SZ", gmtime_r(&now, &parts));
    return text;
}

/** Whether the last line is broken off: the game died, or had no room left, while it wrote. */
bool EndsInsideLine(const std::filesystem::path& file) {
    std::ifstream in(file, std::ios::binary);
    in.seekg(-1, std::ios::end);
    char last = '\n';
    return in.get(last) && last != '\n';
}

/** The file's whole lines. A broken one could make the server refuse all of them. */
std::string ReadEvents(const std::filesystem::path& file) {
    std::ifstream in(file, std::ios::binary);
    std::string events;
    for (std::string line; events.size() < MOST_BYTES && std::getline(in, line);) {
        try {
            ParseJson(line, "event");
            events += line + '\n';
        } catch (const JsonError&) {
        }
    }
    return events;
}

}  // namespace

EventsFile::EventsFile(std::filesystem::path folder, std::string environment, std::string address)
    : folder_(std::move(folder)),
      environment_(std::move(environment)),
      address_(std::move(address)),
      run_(std::random_device()()) {}

void EventsFile::Record(const std::string& event, const AnalyticsFields& fields) {
    std::string line = Format(R"({{"Time":"{0}","Run":{1},"Environment":{2},"Event":{3},"Fields":{{)", Now(), run_,
                              ToJson(environment_), ToJson(event));
    const char* separator = "";
    for (const auto& [name, value] : fields) {
        line += separator + ToJson(name) + ":" + TextOf(value);
        separator = ",";
    }
    std::error_code error;
    const auto file = folder_ / FILE;
    std::filesystem::create_directories(folder_, error);
    if (std::filesystem::file_size(file, error) > MOST_BYTES / 2 && !error) {
        std::filesystem::rename(file, folder_ / "older.jsonl", error);
    }
    if (EndsInsideLine(file)) line.insert(0, 1, '\n');
    // Other runs may write to this file as well, so each line is one write.
    std::ofstream out(file, std::ios::app | std::ios::binary);
    out << line + "}}\n" << std::flush;
    if (!out && !std::exchange(hasFailed_, true)) Debug::LogWarning("Events cannot be kept: " + file.string(), CHANNEL);
}

Task<> EventsFile::StartSending(CancellationToken token) {
    if (address_.empty()) co_return;
    while (!token.IsCancelled()) {
        co_await Send(token);
        co_await WaitDelay(SENDING_PAUSE, token);
    }
}

Task<> EventsFile::Send(CancellationToken token) {
    // A file gets another name before it is sent, so that new events go into a new one.
    for (const char* const name : {"sending.jsonl", "older.jsonl", FILE}) {
        const auto sending = folder_ / "sending.jsonl";
        std::error_code error;
        if (folder_ / name != sending) std::filesystem::rename(folder_ / name, sending, error);
        if (error || !std::filesystem::exists(sending, error)) continue;
        if (!co_await SendFile(sending, token)) co_return;
    }
}

Task<bool> EventsFile::SendFile(std::filesystem::path file, CancellationToken token) {
    try {
        HttpRequest request(address_, HttpMethod::Post);
        request.Headers = {{"Content-Type", "application/x-ndjson"}};
        const auto reading = RunOnPool([file] { return ReadEvents(file); });
        request.Body = co_await reading;
        if (!request.Body.empty()) {
            const auto answering = SendHttp(std::move(request), token);
            const HttpResponse answer = co_await answering;
            if (!answer.IsSuccess()) {
                Debug::LogWarning("Events were not taken, and stay: " + answer.StatusName(), CHANNEL);
                co_return false;
            }
        }
        std::filesystem::remove(file);
        co_return true;
    } catch (const OperationCancelled&) {
    } catch (const std::exception& problem) {
        Debug::LogWarning(std::string("Events could not be sent, and stay. ") + problem.what(), CHANNEL);
    }
    co_return false;
}

}  // namespace game
