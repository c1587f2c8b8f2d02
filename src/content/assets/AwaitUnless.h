#pragma once

#include "engine/core/Loop.h"
#include "framework/Game.h"

namespace game {

/** The task's result, or OperationCancelled once the condition holds, which is asked in every frame. The task goes on.
 */
template <class T>
Task<T> AwaitUnless(Task<T> task, std::function<bool()> condition) {
    if (!task.IsDone()) {
        std::vector<Task<>> either;
        either.push_back([](Task<T> task) -> Task<> { co_await task.End(); }(task));
        either.push_back(WaitUntil([task, condition] { return task.IsDone() || condition(); }));
        co_await AwaitAny(std::move(either));
        if (!task.IsDone()) throw OperationCancelled();
    }
    co_return co_await task;
}

}  // namespace game
