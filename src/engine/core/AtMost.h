#pragma once

#include "engine/core/Loop.h"

namespace engine {

/**
 * For what is nice to have, but nobody should wait for: ends with the task, or after so many seconds of game time, and
 * then the task goes on alone. Throws what the task throws before.
 */
inline Task<> AtMost(double seconds, Task<> task, CancellationToken token = {}) {
    if (!task.IsDone()) {
        std::vector<Task<>> either;
        either.push_back(task);
        either.push_back(WaitDelay(seconds, token));
        co_await AwaitAny(std::move(either));
    }
    if (task.IsDone()) {
        co_await std::move(task);
    } else {
        std::move(task).Forget();
    }
}

}  // namespace engine
