#include "engine/core/Until.h"

namespace engine {

Task<> detail::WaitForSignal(TaskSource<> signal, CancellationToken token) {
    // A cancelled token is noticed once a frame, the end at once.
    [](TaskSource<> signal, CancellationToken token) -> Task<> {
        co_await WaitUntil([&] { return signal.IsDone(); }, token);
        signal.Complete();
    }(signal, token)
                                                            .Forget();
    co_await signal.Task();
}

Task<> Until(Wait wait, CancellationToken token) { return Until(Task<>(std::move(wait)), std::move(token)); }

Task<> Until(std::function<bool()> condition, CancellationToken token) {
    return Until(WaitUntil(std::move(condition), token), token);
}

}  // namespace engine
