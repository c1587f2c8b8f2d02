#include "framework/console/ConsoleCommand.h"

#include <boost/algorithm/string/join.hpp>

#include "framework/Debug.h"

namespace game {
namespace {

auto& TheCommands() {
    static std::vector<const ConsoleCommand*> commands;
    return commands;
}

const ConsoleCommand log("log", [](const ConsoleCommand::Arguments& words) {
    Debug::Log(boost::algorithm::join(words, " "), DebugChannels::COMMANDS);
});

}  // namespace

ConsoleCommand::ConsoleCommand(std::string commandName, std::function<void(const Arguments&)> execute)
    : CommandName(std::move(commandName)), Execute(std::move(execute)) {
    TheCommands().push_back(this);
}

const std::vector<const ConsoleCommand*>& ConsoleCommand::All() { return TheCommands(); }

}  // namespace game
