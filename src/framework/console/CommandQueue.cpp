#include "framework/console/CommandQueue.h"

#include <algorithm>

#include "engine/core/Format.h"
#include "framework/Debug.h"

namespace game {

static std::string NameOf(const ICommand& command) { return boost::core::demangle(typeid(command).name()); }

void CommandQueue::QueueCommand(std::shared_ptr<ICommand> command) {
    if (!command) throw std::invalid_argument("Cannot register a null command");
    if (std::find(commands_.begin(), commands_.end(), command) != commands_.end()) {
        throw std::invalid_argument(Format("Command already registered {0}", NameOf(*command)));
    }
    commands_.push_back(std::move(command));
}

void CommandQueue::Execute() {
    if (commands_.empty()) return;
    const auto command = currentCommand_ = commands_.front();
    commands_.pop_front();
    finishing_ = command->OnFinish.Subscribe([this](OpResult result) { Finish(result); });
    try {
        command->Execute();
    } catch (const std::exception& e) {
        // A command may have finished before it threw; then another one runs by now.
        if (currentCommand_ == command) Finish(OpResult::Failed);
        Debug::LogException(e, DebugChannels::COMMANDS);
    }
}

void CommandQueue::Finish(OpResult result) {
    finishing_.Disconnect();
    const auto command = std::exchange(currentCommand_, nullptr);
    if (result == OpResult::Failed) {
        Debug::LogWarning(Format("Command execution failed: {0}.", NameOf(*command)), DebugChannels::COMMANDS);
    }
    Execute();
}

}  // namespace game
