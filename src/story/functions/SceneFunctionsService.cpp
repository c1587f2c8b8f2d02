#include "story/functions/SceneFunctionsService.h"

#include <algorithm>
#include <thread>

#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "framework/Debug.h"
#include "framework/models/Store.h"
#include "state/models/GameStateModel.h"
#include "state/models/GameTransitionModel.h"

namespace game {
namespace {

constexpr auto CHANNEL = "SceneSystems";

/** A call that failed is recorded with its error under this key, in place of a result. */
constexpr auto PROBLEM_KEY = "problem";

json::value ToResult(const Task<StoryValue>& call) {
    StoryValue value;
    try {
        value = call.Result();
    } catch (const std::exception& error) {
        return json::object{{PROBLEM_KEY, json::value(error.what())}};
    }
    switch (value.GetType()) {
        case ink::Value::Type::Boolean:
            return value.AsBoolean();
        case ink::Value::Type::Integer:
            return value.AsInteger();
        case ink::Value::Type::Float:
            return static_cast<double>(value.AsFloat());
        case ink::Value::Type::String:
            return json::value(value.AsString());
        default:
            return nullptr;
    }
}

StoryValue FromResult(const json::value& result) {
    switch (result.kind()) {
        case json::kind::bool_:
            return result.get_bool();
        case json::kind::int64:
            return static_cast<int32_t>(result.get_int64());
        case json::kind::double_:
            return result.get_double();
        case json::kind::string:
            return std::string(result.get_string());
        case json::kind::object:
            // A recorded call that failed has to fail again, or the story would take another way.
            throw std::runtime_error(std::string(result.at(PROBLEM_KEY).as_string()));
        default:
            return {};
    }
}

/** If an error is logged while this exists, it adds which function was called, and where in the story. */
class Witness {
  public:
    Witness(std::string id, std::string place) : id_(std::move(id)), place_(std::move(place)) {}
    Witness(const Witness&) = delete;
    ~Witness() {
        listening_.Disconnect();
        if (hasHeard_ && !place_.empty()) Debug::LogError("That was the function " + id_ + place_, CHANNEL);
    }

  private:
    const std::string id_, place_;
    const std::thread::id thread_ = std::this_thread::get_id();
    bool hasHeard_ = false;
    Connection listening_ = OnLogMessage([this](const LogMessage& message) {
        const bool isProblem = message.Kind != LogKind::Warning && message.Kind != LogKind::Info;
        if (isProblem && std::this_thread::get_id() == thread_) hasHeard_ = true;
    });
};

std::string SubjectOf(const StoryValues& args) {
    std::string subject;
    for (const StoryValue& arg : args) {
        if (arg.Is(StoryValue::Type::List)) subject += arg.ToText() + ";";
    }
    return subject;
}

/**
 * Whether one of the expected calls is this one. Then it comes next: an update may have removed those before it.
 * Amounts may have changed, but what somebody else has got is another call.
 */
template <class Calls, class Look = std::identity>
bool BringForward(Calls& calls, size_t next, size_t end, const std::string& id, const std::string& subject,
                  Look look = {}) {
    const auto first = calls.begin() + next, last = calls.begin() + end;
    const auto isThis = [&](const auto& call) { return call.Id == id && call.Subject == subject; };
    const auto found = std::ranges::find_if(first, last, isThis, look);
    if (found == last) return false;
    std::rotate(first, found, found + 1);
    return true;
}

void LogFailure(const std::string& id, const std::string& place, const std::exception& error,
                Debug::Location caller = Debug::Location::current()) {
    Debug::LogException("Exception found. The function " + id + " cannot be executed" + place, CHANNEL, error, {},
                        caller);
}

}  // namespace

const SceneFunction* SceneFunctionsService::Find(const std::string& id) const {
    const SceneFunction* const function = queueIsShutdown_ ? nullptr : SceneFunctions::Find(id);
    if (!function) Debug::LogWarning("There is no story function " + id, "AppLifeCycle");
    return function;
}

void SceneFunctionsService::AddFunctionToQueue(const std::string& sceneFunctionId, StoryValues args,
                                               std::string place) {
    const SceneFunction* const function = Find(sceneFunctionId);
    if (!function) return;
    std::shared_ptr<Called> record;
    if (!function->IsRepeatable && isRecording_) {
        auto& [next, end] = expectedCalls_;
        const auto subject = SubjectOf(args);
        const auto look = [](const auto& call) -> const Called& { return *call; };
        if (BringForward(called_, next, end, function->Id, subject, look)) {
            record = called_[next++];
            if (record->Remaining == 0) {
                nextFunctionIsInstant_ = false;
                if (function->Restore) functionsQueue_.push_back({function, std::move(args), nullptr, true, place});
                return;
            }
        } else {
            record = std::make_shared<Called>(Called{function->Id, 1, subject});
            called_.insert(called_.begin() + next++, record);
            ++end;
        }
    }
    if (std::exchange(nextFunctionIsInstant_, false)) {
        RunOutsideQueue({function, std::move(args), std::move(record), false, place}, cancellationTokenSource_.Token())
            .Forget();
    } else {
        functionsQueue_.push_back({function, std::move(args), std::move(record), false, place});
    }
}

void SceneFunctionsService::InsertFunctionToQueue(const std::string& sceneFunctionId, int index, StoryValues args) {
    const SceneFunction* const function = Find(sceneFunctionId);
    if (!function) return;
    if (index < 0 || index > static_cast<int>(functionsQueue_.size())) {
        throw std::out_of_range("The queue has no place " + std::to_string(index));
    }
    if (logsCalls_) {
        Debug::Log(Format("Insert scene function '{0}' to the queue at {1}", sceneFunctionId, index), CHANNEL);
    }
    if (running_) ++running_->Remaining;
    functionsQueue_.insert(functionsQueue_.begin() + index, {function, std::move(args), running_});
}

Task<StoryValue> SceneFunctionsService::TriggerFunctionInstantly(std::string sceneFunctionId, StoryValues args,
                                                                 std::string place) {
    const SceneFunction* const function = Find(sceneFunctionId);
    if (!function) co_return {};
    auto& [next, end] = expectedAnswers_;
    const bool isRecorded = !function->IsRepeatable && isRecording_;
    const auto subject = isRecorded ? SubjectOf(args) : "";
    if (isRecorded && BringForward(answered_, next, end, function->Id, subject)) {
        co_return FromResult(answered_[next++].Result);
    }
    if (logsCalls_) Debug::Log("Triggered function instantly: '" + sceneFunctionId + "'", CHANNEL);
    // What this function puts into the queue does not belong to the queued call that runs there.
    const auto running = std::exchange(running_, nullptr);
    const Task<StoryValue> task = [&] {
        const Witness witness(function->Id, place);
        return function->Execute(std::move(args), cancellationTokenSource_.Token());
    }();
    running_ = running;
    if (isRecorded && task.IsDone()) {
        answered_.insert(answered_.begin() + next++, {function->Id, ToResult(task), subject});
        ++end;
        Remember();
    }
    co_return co_await task;
}

int SceneFunctionsService::GetFunctionIndex(const std::string& sceneFunctionId, const StoryValues& args) const {
    for (size_t i = 0; i < functionsQueue_.size(); ++i) {
        if (functionsQueue_[i].Function->Id == sceneFunctionId && functionsQueue_[i].Args == args) return i;
    }
    Debug::LogWarning("Failed to find index for scene function " + sceneFunctionId, CHANNEL);
    return -1;
}

void SceneFunctionsService::ForEachWaiting(
    const std::function<void(const std::string&, const StoryValues&)>& look) const {
    for (const auto& request : functionsQueue_) look(request.Function->Id, request.Args);
}

void SceneFunctionsService::ExecuteQueue() {
    if (isQueueExecuting_ || queueIsShutdown_) return;
    isQueueExecuting_ = true;
    RunQueue(cancellationTokenSource_.Token()).Forget();
}

Task<> SceneFunctionsService::RunQueue(CancellationToken token) {
    while (!functionsQueue_.empty()) {
        FunctionExecutionRequest request = std::move(functionsQueue_.front());
        functionsQueue_.erase(functionsQueue_.begin());
        if (logsCalls_) {
            Debug::Log(
                Format("Execute scene function '{0}'. Remaining: {1}", request.Function->Id, functionsQueue_.size()),
                CHANNEL);
        }
        const std::string id = request.Function->Id, place = request.Place;
        try {
            const StoryValues args = request.Args;
            co_await Run(std::move(request), token);
            // Another run has taken over.
            if (token.IsCancelled()) co_return;
            OnQueueFunctionExecuted.Notify(id, args);
        } catch (const OperationCancelled&) {
        } catch (const std::exception& error) {
            LogFailure(id, place, error);
        }
        if (token.IsCancelled()) co_return;
    }
    isQueueExecuting_ = false;
}

Task<> SceneFunctionsService::RunOutsideQueue(FunctionExecutionRequest request, CancellationToken token) {
    const std::string id = request.Function->Id, place = request.Place;
    try {
        co_await Run(std::move(request), token);
    } catch (const OperationCancelled&) {
    } catch (const std::exception& error) {
        LogFailure(id, place, error);
    }
}

Task<> SceneFunctionsService::Run(FunctionExecutionRequest request, CancellationToken token) {
    // A save that the function itself asks for must know it as done, or it would do its work again after a restart. One
    // that is cut off while it waits for something does run again.
    const std::shared_ptr<Called> record = request.Record;
    if (record) --record->Remaining;
    Remember();
    const auto before = std::exchange(running_, record);
    const auto& effect = request.IsRestore ? request.Function->Restore : request.Function->Execute;
    const Task<StoryValue> task = [&] {
        const Witness witness(request.Function->Id, request.Place);
        return effect(std::move(request.Args), token);
    }();
    running_ = before;
    if (!task.IsDone()) {
        if (record) ++record->Remaining;
        Remember();
        co_await task.End();
        if (token.IsCancelled()) co_return;
        if (record) --record->Remaining;
    }
    Remember();
    task.Result();
}

void SceneFunctionsService::StopQueueExecution() {
    cancellationTokenSource_.Renew();
    functionsQueue_.clear();
    isQueueExecuting_ = false;
}

void SceneFunctionsService::SetCalledFunctions(CalledFunctions calledFunctions) {
    storyState_ = std::move(calledFunctions.StoryState);
    called_.clear();
    for (auto& call : calledFunctions.Queued) {
        called_.push_back(
            std::make_shared<Called>(Called{std::move(call.Id), call.IsDone ? 0 : 1, std::move(call.Subject)}));
    }
    answered_ = std::move(calledFunctions.Answered);
    expectedCalls_ = {0, called_.size()};
    expectedAnswers_ = {0, answered_.size()};
    knots_ = std::move(calledFunctions.Knots);
    endsWithKnots_ = calledFunctions.EndsWithKnots;
    isRecording_ = true;
    Remember();
}

void SceneFunctionsService::GoOn(std::string storyState) {
    CalledFunctions called{.StoryState = std::move(storyState)};
    // What was counted, and has not come again yet, may come after the next line.
    for (size_t i = expectedAnswers_.Next; i < answered_.size(); ++i) {
        const SceneFunction* const function = SceneFunctions::Find(answered_[i].Id);
        if (function && function->IsCounted) called.Answered.push_back(std::move(answered_[i]));
    }
    called.EndsWithKnots = !called.Answered.empty();
    if (called.EndsWithKnots) called.Knots = knots_;
    SetCalledFunctions(std::move(called));
}

void SceneFunctionsService::PassKnot(const std::string& knot) {
    if (std::ranges::count(knots_, knot) > 0) return;
    knots_.push_back(knot);
    if (!std::exchange(endsWithKnots_, false)) return;
    // What has not come again by now does not count any more.
    const auto forget = [](auto& calls, Expected& expected) {
        calls.erase(calls.begin() + expected.Next, calls.begin() + expected.End);
        expected.End = expected.Next;
    };
    forget(called_, expectedCalls_);
    forget(answered_, expectedAnswers_);
    Remember();
}

void SceneFunctionsService::Remember() {
    if (!isRecording_) return;
    CalledFunctions record{
        .StoryState = storyState_, .Answered = answered_, .Knots = knots_, .EndsWithKnots = endsWithKnots_};
    auto& done = Model<GameTransitionModel>().CalledFunctionsId;
    done.clear();
    for (const auto& call : called_) {
        record.Queued.push_back({call->Id, call->Remaining == 0, call->Subject});
        if (call->Remaining == 0) done.push_back(call->Id);
    }
    Model<GameStateModel>().CalledFunctions = std::move(record);
}

void SceneFunctionsService::Shutdown() {
    StopQueueExecution();
    queueIsShutdown_ = true;
    isRecording_ = false;
}

}  // namespace game
