#include "engine/core/Until.h"

namespace engine {

Task<> detail::UntilEnd(EndAwaiter end, CancellationToken token) {
    const TaskSource<> either;
    const auto waitForEnd = [](EndAwaiter end, TaskSource<> either) -> Task<> {
        co_await end;
        either.Complete();
    };
    // A cancelled token is noticed once a frame, the task's own end at once.
    const auto waitForToken = [](CancellationToken token, TaskSource<> either) -> Task<> {
        co_await WaitUntil([&] { return either.IsDone(); }, token);
        either.Complete();
    };
    waitForEnd(std::move(end), either).Forget();
    waitForToken(std::move(token), either).Forget();
    co_await either.Task();
}

Wait Until(Wait wait, CancellationToken token) {
    wait.until_ = std::move(token);
    return wait;
}

Wait Until(std::function<bool()> condition, CancellationToken token) {
    return Until(WaitUntil(std::move(condition), token), token);
}

}  // namespace engine
