#pragma once

#include <functional>
#include <string>
#include <vector>

#include "framework/Game.h"

namespace game {

/**
 * Something that developers can type into the console. A static object in any .cpp makes it known:
 *
 *     const ConsoleCommand log("log", [](const ConsoleCommand::Arguments& words) { ... });
 */
struct ConsoleCommand {
    /** What follows the name; two spaces have an empty one between them. */
    using Arguments = std::vector<std::string>;

    ConsoleCommand(std::string commandName, std::function<void(const Arguments&)> execute);
    static const std::vector<const ConsoleCommand*>& All();

    /** The name to type, in upper or lower case. */
    const std::string CommandName;
    const std::function<void(const Arguments&)> Execute;
};

}  // namespace game
