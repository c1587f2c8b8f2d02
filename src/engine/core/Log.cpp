/*
 * Hands each message first to the console, or to the standard error stream if none is set, then to
 * the connected handlers. Both live in one process-wide sink behind a mutex; Log copies them under
 * the lock and calls the copies after releasing it, so that a callback may itself log or connect.
 * The sink holds handlers only weakly: they live as long as the slot given to the Connection.
 */
#include "engine/core/Log.h"

#include <cxxabi.h>
#include <dlfcn.h>
#include <execinfo.h>

#include <array>
#include <cstdio>
#include <cstdlib>
#include <mutex>

#include "engine/core/Task.h"

namespace engine {
namespace {

struct Sink {
    std::mutex Mutex;
    std::vector<std::weak_ptr<std::function<void(const LogMessage&)>>> Handlers;
    std::function<void(const LogMessage&)> Console;
};

// Lives as long as the process: threads may log until the very end.
Sink& TheSink() {
    static auto* sink = new Sink;
    return *sink;
}

void PrintToStandardError(const LogMessage& message) {
    // Indexed by the number of LogKind, so both must keep the same order: Warning is 2 and gives
    // "warning: ", Info is 3 and gets no prefix.
    static constexpr std::array names{"error: ", "assertion: ", "warning: ", "", "exception: "};
    std::fprintf(stderr, "%s%s\n", names[static_cast<size_t>(message.Kind)], message.Text.c_str());
}

}  // namespace

std::vector<std::string> CallStack() {
    std::array<void*, 64> frames;
    const int count = backtrace(frames.data(), frames.size());
    std::vector<std::string> names;
    // Frame 0 is this function itself.
    for (int i = 1; i < count; ++i) {
        Dl_info place;
        if (dladdr(frames[i], &place) == 0 || !place.dli_sname) continue;
        int status = 0;
        char* const name = abi::__cxa_demangle(place.dli_sname, nullptr, nullptr, &status);
        // Names that are not mangled C++, such as main, give a status other than 0 and are taken
        // as they are.
        names.emplace_back(status == 0 ? name : place.dli_sname);
        std::free(name);
    }
    return names;
}

void Log(LogKind kind, std::string text) {
    LogMessage message{kind, std::move(text), {}};
    if (kind == LogKind::Error || kind == LogKind::Exception || kind == LogKind::Assertion) {
        for (const std::string& name : CallStack()) message.Stack += name + '\n';
    }
    auto& sink = TheSink();
    std::function<void(const LogMessage&)> console;
    decltype(sink.Handlers) handlers;
    {
        std::lock_guard lock(sink.Mutex);
        console = sink.Console;
        handlers = sink.Handlers;
    }
    console ? console(message) : PrintToStandardError(message);

    // Per thread: a handler that logs does not call the handlers again without end, while messages
    // of other threads still reach them.
    thread_local bool notifying = false;
    if (notifying) return;
    notifying = true;
    try {
        for (const auto& weak : handlers) {
            if (const auto handler = weak.lock()) (*handler)(message);
        }
    } catch (const std::exception& error) {
        // Goes past Log and the console. The handlers after the failed one miss this message.
        PrintToStandardError({LogKind::Exception, std::string("a log handler failed: ") + error.what(), {}});
    }
    notifying = false;
}

void LogError(std::string text) { Log(LogKind::Error, std::move(text)); }
void LogWarning(std::string text) { Log(LogKind::Warning, std::move(text)); }
void LogInfo(std::string text) { Log(LogKind::Info, std::move(text)); }

// Rethrows the error to learn its type, so it must not be null. "Load" as the place and "no file"
// as the error give "Load: no file".
void LogException(std::exception_ptr error, std::string_view where) {
    std::string text(where);
    if (!text.empty()) text += ": ";
    try {
        std::rethrow_exception(error);
    } catch (const OperationCancelled&) {
        return;
    } catch (const std::exception& exception) {
        text += exception.what();
    } catch (...) {
        text += "unknown error";
    }
    Log(LogKind::Exception, std::move(text));
}

Connection OnLogMessage(std::function<void(const LogMessage&)> handler) {
    auto& sink = TheSink();
    std::lock_guard lock(sink.Mutex);
    // Slots of ended connections are swept here, so that the list does not grow as listeners come
    // and go.
    std::erase_if(sink.Handlers, [](const auto& slot) { return slot.expired(); });
    auto slot = std::make_shared<std::function<void(const LogMessage&)>>(std::move(handler));
    sink.Handlers.push_back(slot);
    return Connection(std::move(slot));
}

void SetConsole(std::function<void(const LogMessage&)> console) {
    auto& sink = TheSink();
    std::lock_guard lock(sink.Mutex);
    sink.Console = std::move(console);
}

}  // namespace engine
