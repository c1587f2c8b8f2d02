#pragma once

#include "engine/core/Event.h"
#include "state/models/CalledFunctions.h"
#include "story/functions/SceneFunction.h"

namespace game {

/**
 * Runs the functions that the story calls. Those that are queued wait until the story's step is over and then run one
 * after the other; the line is shown when the queue is empty. It also keeps the record of them: see CalledFunctions.
 */
class ISceneFunctionsService {
  public:
    virtual ~ISceneFunctionsService() = default;

    virtual bool IsQueueExecuting() const = 0;
    /** A queued function has ended well. */
    Event<const std::string&, const StoryValues&> OnQueueFunctionExecuted;

    /** `place` is where the story calls it, for what the log says when something goes wrong. */
    virtual void AddFunctionToQueue(const std::string& sceneFunctionId, StoryValues args, std::string place = {}) = 0;
    /**
     * Puts a call at this place of the queue; at 0 it runs next. Such a call is never skipped, nor part of the record.
     */
    virtual void InsertFunctionToQueue(const std::string& sceneFunctionId, int index, StoryValues args) = 0;
    /** The next function that would be queued runs at once instead. */
    virtual void NextFunctionIsInstant() = 0;
    /** Fails when the function does. For a function that does not exist, the answer is an empty value. */
    virtual Task<StoryValue> TriggerFunctionInstantly(std::string sceneFunctionId, StoryValues args,
                                                      std::string place = {}) = 0;
    /** Place of the first waiting call with these arguments; -1 and a warning when there is none. */
    virtual int GetFunctionIndex(const std::string& sceneFunctionId, const StoryValues& args) const = 0;
    /** Shows the id and the arguments of each waiting call, in their order: the story counts on them already. */
    virtual void ForEachWaiting(const std::function<void(const std::string&, const StoryValues&)>& look) const = 0;

    /** Runs the queue, also what joins it meanwhile, and returns without waiting. */
    virtual void ExecuteQueue() = 0;
    /** Cancels the function that runs and drops those that wait. */
    virtual void StopQueueExecution() = 0;

    /**
     * Begins the record anew, with what was called before a restart: those calls, when they come again in this order,
     * do nothing and answer as before. What runs from now on joins them in GameStateModel::CalledFunctions at once, so
     * every save has it.
     */
    virtual void SetCalledFunctions(CalledFunctions calledFunctions) = 0;
    /**
     * The story goes on from a new state, and the record begins anew with it. What was counted before a restart and has
     * not come again stays in it, for an update may have put lines in front of it.
     */
    virtual void GoOn(std::string storyState) = 0;
    /** The story is in this knot now. Calls with which it had ended do not count where it has not been then. */
    virtual void PassKnot(const std::string& knot) = 0;

    virtual void Shutdown() = 0;
};

}  // namespace game
