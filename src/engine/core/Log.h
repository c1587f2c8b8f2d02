#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/core/Event.h"

namespace engine {

/** The numbers are those that listeners outside the engine know. */
enum class LogKind { Error = 0, Assertion = 1, Warning = 2, Info = 3, Exception = 4 };

struct LogMessage {
    LogKind Kind;
    std::string Text;
    /** Where it happened, innermost call first; only for errors and exceptions. */
    std::string Stack;
};

/**
 * Everything the engine has to say, and every error that nobody handled, goes through here. Any thread may log.
 * Handlers run on the logging thread, before Log returns; what they log themselves reaches the console only.
 */
void Log(LogKind kind, std::string text);
void LogError(std::string text);
void LogWarning(std::string text);
void LogInfo(std::string text);

/** Logs the exception's text, with `where` in front. OperationCancelled is no error and is not logged. */
void LogException(std::exception_ptr error, std::string_view where = {});

/** The functions that lead here, innermost first, as far as their names are known. */
std::vector<std::string> CallStack();

[[nodiscard]] Connection OnLogMessage(std::function<void(const LogMessage&)> handler);

/** Messages go to the standard error stream, unless somebody takes the console over. */
void SetConsole(std::function<void(const LogMessage&)> console);

}  // namespace engine
