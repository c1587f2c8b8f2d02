#pragma once

#include <deque>
#include <memory>

#include "engine/core/Event.h"
#include "framework/Game.h"

namespace game {

enum class OpResult { Succeeded = 0, Failed = 1 };

/** Something that may take its time. */
class ICommand {
  public:
    virtual ~ICommand() = default;
    /** Raised once after each Execute, also before it returns. */
    Event<OpResult> OnFinish;
    virtual void Execute() = 0;
};

class ICommandQueue {
  public:
    virtual ~ICommandQueue() = default;
    /** Throws when the command is null or waits already. */
    virtual void QueueCommand(std::shared_ptr<ICommand> command) = 0;
    /** Runs all that wait and all that come meanwhile, one after the other. Not to be called while one runs. */
    virtual void Execute() = 0;
};

/** A command that fails, or throws, is logged, and the next one follows. */
class CommandQueue : public ICommandQueue {
  public:
    /** Whether no command waits; the one that runs does not count. */
    bool IsQueueEmpty() const { return commands_.empty(); }
    void QueueCommand(std::shared_ptr<ICommand> command) override;
    void Execute() override;

  private:
    void Finish(OpResult result);

    std::deque<std::shared_ptr<ICommand>> commands_;
    std::shared_ptr<ICommand> currentCommand_;
    Connection finishing_;
};

}  // namespace game
