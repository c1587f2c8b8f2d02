#pragma once

#include <tuple>

#include "engine/core/Event.h"
#include "engine/core/Loop.h"

/**
 * Waits that end the coroutine with them: when the token is cancelled, `co_await Until(...)` does not come back but
 * ends the task quietly, and those that await it. What stands after it needs not ask the token.
 *
 *     co_await Until(view.Tapped, token);
 *     const Character& chosen = co_await Until(view.OnSelect, token);
 *     co_await Until(tween, token);
 *     co_await Until(WaitDelay(0.5), token);
 *     const auto picture = co_await Until(assets->GetAsset<Texture>(trn, token), token);
 *     co_await Until([this] { return model.IsReady; }, token);
 *
 * (It throws OperationCancelled, so `catch (...)` around it should let that through.) After a bare co_await the
 * coroutine goes on, cancelled or not: for what has to be put right in any case.
 */
namespace engine {

template <class T>
Task<T> Until(Task<T> task, CancellationToken token);
Wait Until(Wait wait, CancellationToken token);
Wait Until(std::function<bool()> condition, CancellationToken token);
/** Waits for the event's next call and gives what that tells: nothing, a value, or a tuple. */
template <class... Args>
auto Until(Event<Args...>& event, CancellationToken token);
/** A tween, or whatever else has an End(token). */
template <class T>
requires requires(const T& thing, CancellationToken token) {
    { thing.End(token) } -> std::same_as<Wait>;
}
Wait Until(const T& thing, CancellationToken token) { return Until(thing.End(token), token); }

// ---------------------------------------------------------------------------------------------------------------------

namespace detail {

Task<> UntilEnd(EndAwaiter end, CancellationToken token);

template <class... Args>
struct Told {
    using Type = std::tuple<std::decay_t<Args>...>;
};
template <>
struct Told<> {
    using Type = void;
};
template <class Arg>
struct Told<Arg> {
    using Type = std::decay_t<Arg>;
};

}  // namespace detail

template <class T>
Task<T> Until(Task<T> task, CancellationToken token) {
    if (!task.IsDone()) co_await detail::UntilEnd(task.End(), token);
    token.ThrowIfCancelled();
    co_return co_await std::move(task);
}

template <class... Args>
auto Until(Event<Args...>& event, CancellationToken token) {
    using Result = typename detail::Told<Args...>::Type;
    const TaskSource<Result> next;
    Connection connection = event.Subscribe([next](const Args&... args) {
        if constexpr (sizeof...(Args) > 1) {
            next.Complete(Result(args...));
        } else {
            next.Complete(args...);
        }
    });
    return [](Task<Result> next, Connection, CancellationToken token) -> Task<Result> {
        co_return co_await Until(std::move(next), token);
    }(next.Task(), std::move(connection), std::move(token));
}

}  // namespace engine
