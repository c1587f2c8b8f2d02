#pragma once

#include "story/functions/ISceneFunctionsService.h"

namespace game {

class SceneFunctionsService : public ISceneFunctionsService,
                              public std::enable_shared_from_this<SceneFunctionsService> {
  public:
    /** With `logsCalls`, every call is written to the log. */
    explicit SceneFunctionsService(bool logsCalls = false) : logsCalls_(logsCalls) {}

    bool IsQueueExecuting() const override { return isQueueExecuting_; }
    void AddFunctionToQueue(const std::string& sceneFunctionId, StoryValues args, std::string place = {}) override;
    void InsertFunctionToQueue(const std::string& sceneFunctionId, int index, StoryValues args) override;
    void NextFunctionIsInstant() override { nextFunctionIsInstant_ = true; }
    Task<StoryValue> TriggerFunctionInstantly(std::string sceneFunctionId, StoryValues args,
                                              std::string place = {}) override;
    int GetFunctionIndex(const std::string& sceneFunctionId, const StoryValues& args) const override;
    void ForEachWaiting(const std::function<void(const std::string&, const StoryValues&)>& look) const override;
    void ExecuteQueue() override;
    void StopQueueExecution() override;
    void SetCalledFunctions(CalledFunctions calledFunctions) override;
    void GoOn(std::string storyState) override;
    void PassKnot(const std::string& knot) override;
    void Shutdown() override;

  private:
    /** A call in the record; done when nothing remains, also of what it put into the queue. */
    struct Called {
        std::string Id;
        int Remaining;
        std::string Subject;
    };
    struct FunctionExecutionRequest {
        const SceneFunction* Function;
        StoryValues Args;
        /** None for what is not recorded. */
        std::shared_ptr<Called> Record;
        bool IsRestore = false;
        /** Where in the story's source the call stands; empty when the game itself calls. */
        std::string Place;
    };
    /** The part of a saved record that the story has not called again yet. */
    struct Expected {
        size_t Next = 0, End = 0;
    };

    const SceneFunction* Find(const std::string& id) const;
    Task<> RunQueue(CancellationToken token);
    Task<> Run(FunctionExecutionRequest request, CancellationToken token);
    Task<> RunOutsideQueue(FunctionExecutionRequest request, CancellationToken token);
    void Remember();

    const bool logsCalls_;
    std::vector<FunctionExecutionRequest> functionsQueue_;
    bool isQueueExecuting_ = false, nextFunctionIsInstant_ = false, queueIsShutdown_ = false;
    CancellationSource cancellationTokenSource_;
    /** The recorded call that runs at this moment; none as soon as it waits. */
    std::shared_ptr<Called> running_;

    /** False until the story begins: calls that bring the stage back are not recorded. */
    bool isRecording_ = false, endsWithKnots_ = false;
    std::vector<std::string> knots_;
    std::string storyState_;
    std::vector<std::shared_ptr<Called>> called_;
    std::vector<AnsweredCall> answered_;
    Expected expectedCalls_, expectedAnswers_;
};

}  // namespace game
