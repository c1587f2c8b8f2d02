#pragma once

#include <coroutine>
#include <exception>
#include <memory>
#include <optional>
#include <type_traits>
#include <vector>

#include "engine/core/Cancellation.h"

namespace engine {

template <class T = void>
class Task;

namespace detail {

/** What a task's handles, its coroutine and its awaiters share. */
class TaskStateBase {
  public:
    TaskStateBase() = default;
    TaskStateBase(const TaskStateBase&) = delete;
    ~TaskStateBase();

    bool IsDone() const { return done_; }
    void Await(std::coroutine_handle<> awaiter);
    /** Marks the task as done and continues who waits for it, in the order in which they came. */
    void Finish(std::exception_ptr error = nullptr);
    std::exception_ptr Error() const {
        observed_ = true;
        return error_;
    }
    void Rethrow() const {
        if (Error()) std::rethrow_exception(error_);
    }

    int Handles = 0;

  private:
    std::coroutine_handle<> first_;
    std::vector<std::coroutine_handle<>> others_;
    std::exception_ptr error_;
    bool done_ = false;
    mutable bool observed_ = false;
};

template <class T>
struct TaskState : TaskStateBase {
    std::optional<T> Value;
};
template <>
struct TaskState<void> : TaskStateBase {};

template <class T>
class Promise;

}  // namespace detail

/**
 * Work that may still be going on. A coroutine that returns a Task starts at once and runs to its first real wait;
 * when it ends, it continues its awaiters inline. All of it happens on the main thread.
 *
 * This is a handle: it can be copied, several callers may await one task, and dropping it cancels nothing. An error
 * that nobody awaits goes to the log. A member coroutine keeps its object's memory alive while it runs, if the object
 * is held by std::shared_ptr (std::enable_shared_from_this); whether the object is still wanted, the code must ask
 * after each wait.
 */
template <class T>
class [[nodiscard]] Task {
  public:
    using promise_type = detail::Promise<T>;
    using State = detail::TaskState<T>;

    /** Without a value: a task that is already done. With one: done, and this is its result. */
    Task() requires std::is_void_v<T> : Task(std::make_shared<State>()) { state_->Finish(); }
    template <class U = T>
    requires(!std::is_void_v<T>) && (!std::is_same_v<std::decay_t<U>, Task>) && std::is_constructible_v<T, U&&>
        Task(U&& value)
        : Task(std::make_shared<State>()) {
        state_->Value.emplace(std::forward<U>(value));
        state_->Finish();
    }
    explicit Task(std::shared_ptr<State> state) : state_(std::move(state)) { ++state_->Handles; }
    Task(const Task& other) : Task(other.state_) {}
    Task(Task&& other) noexcept : state_(std::move(other.state_)) {}
    Task& operator=(Task other) noexcept {
        std::swap(state_, other.state_);
        return *this;
    }
    ~Task() {
        if (state_) --state_->Handles;
    }

    bool IsDone() const { return state_->IsDone(); }
    bool Failed() const { return IsDone() && state_->Error() != nullptr; }
    /** The result of a task that is done; throws its error if it failed, std::logic_error if it still runs. */
    decltype(auto) Result() const {
        if (!IsDone()) throw std::logic_error("The task is still running");
        state_->Rethrow();
        if constexpr (!std::is_void_v<T>) return static_cast<const T&>(*state_->Value);
    }
    /** Lets it go on by itself. */
    void Forget() const {}

    struct Awaiter {
        Task Awaited;
        bool await_ready() const noexcept { return Awaited.IsDone(); }
        void await_suspend(std::coroutine_handle<> awaiter) const { Awaited.state_->Await(awaiter); }
        T await_resume() {
            Awaited.state_->Rethrow();
            if constexpr (!std::is_void_v<T>) {
                if constexpr (std::is_copy_constructible_v<T>) {
                    if (Awaited.state_->Handles > 1) return *Awaited.state_->Value;
                }
                return std::move(*Awaited.state_->Value);
            }
        }
    };
    /** Waits for the end and leaves result and error alone. */
    struct EndAwaiter {
        const Task& Awaited;
        bool await_ready() const noexcept { return Awaited.IsDone(); }
        void await_suspend(std::coroutine_handle<> awaiter) const { Awaited.state_->Await(awaiter); }
        void await_resume() const noexcept {}
    };
    EndAwaiter End() const { return {*this}; }

    Awaiter operator co_await() const& { return {*this}; }
    Awaiter operator co_await() && { return {std::move(*this)}; }

  private:
    std::shared_ptr<State> state_;
};

namespace detail {
bool OnMainThread();
/** Finishes the state with the next things that other threads posted. */
void PostFinish(std::shared_ptr<TaskStateBase> state, std::exception_ptr error);
}  // namespace detail

/**
 * A task that is ended by hand. Copies are the same source; any thread may end it, its awaiters go on on the main
 * thread. Only the first end counts. When the last copy goes without one, the task is cancelled.
 */
template <class T = void>
class TaskSource {
  public:
    engine::Task<T> Task() const { return engine::Task<T>(core_->State); }
    bool IsDone() const { return core_->Ended; }

    /** These answer whether this was the first end. */
    template <class... V>
    requires(sizeof...(V) == (std::is_void_v<T> ? 0 : 1)) bool Complete(V&&... value) const {
        if (core_->Ended.exchange(true)) return false;
        if constexpr (!std::is_void_v<T>) core_->State->Value.emplace(std::forward<V>(value)...);
        Finish(nullptr);
        return true;
    }
    bool Fail(std::exception_ptr error) const {
        if (core_->Ended.exchange(true)) return false;
        Finish(std::move(error));
        return true;
    }
    bool Cancel() const { return Fail(std::make_exception_ptr(OperationCancelled())); }

  private:
    struct Core {
        std::shared_ptr<detail::TaskState<T>> State = std::make_shared<detail::TaskState<T>>();
        std::atomic<bool> Ended = false;
        ~Core() {
            if (!Ended) detail::PostFinish(State, std::make_exception_ptr(OperationCancelled()));
        }
    };
    void Finish(std::exception_ptr error) const {
        detail::OnMainThread() ? core_->State->Finish(std::move(error))
                               : detail::PostFinish(core_->State, std::move(error));
    }
    std::shared_ptr<Core> core_ = std::make_shared<Core>();
};

/** Waits for all, then fails with the first failure in the order of the list. */
Task<> AwaitAll(std::vector<Task<>> tasks);
template <class T>
Task<std::vector<T>> AwaitAll(std::vector<Task<T>> tasks) {
    for (const auto& task : tasks) co_await task.End();
    for (const auto& task : tasks) {
        if (task.Failed()) task.Result();
    }
    std::vector<T> results;
    for (auto& task : tasks) results.push_back(co_await std::move(task));
    co_return results;
}

namespace detail {

struct FinalAwaiter {
    bool await_ready() const noexcept { return false; }
    template <class P>
    void await_suspend(std::coroutine_handle<P> coroutine) const noexcept {
        // The coroutine ends before its awaiters go on, so that nothing it held outlives it.
        auto state = std::move(coroutine.promise().State);
        auto error = std::move(coroutine.promise().Error);
        coroutine.destroy();
        state->Finish(std::move(error));
    }
    void await_resume() const noexcept {}
};

/** Every coroutine that has not ended, so that none is left over when the engine stops. */
class Running {
  public:
    Running(const Running&) = delete;
    static void DestroyAll();

  protected:
    explicit Running(std::coroutine_handle<> coroutine);
    ~Running();

  private:
    std::coroutine_handle<> coroutine_;
    Running* previous_ = nullptr;
    Running* next_ = nullptr;
};

template <class P, class T>
struct PromiseBase : Running {
    std::shared_ptr<TaskState<T>> State = std::make_shared<TaskState<T>>();
    std::exception_ptr Error;
    std::shared_ptr<const void> Owner;

    PromiseBase() : Running(std::coroutine_handle<P>::from_promise(static_cast<P&>(*this))) {}
    template <class Self>
    explicit PromiseBase(Self& self) : PromiseBase() {
        if constexpr (requires { self.weak_from_this(); }) Owner = self.weak_from_this().lock();
    }
    Task<T> get_return_object() { return Task<T>(State); }
    std::suspend_never initial_suspend() noexcept { return {}; }
    FinalAwaiter final_suspend() noexcept { return {}; }
    void unhandled_exception() { Error = std::current_exception(); }
};

template <class T>
class Promise : public PromiseBase<Promise<T>, T> {
  public:
    Promise() = default;
    template <class Self, class... Args>
    explicit Promise(Self& self, Args&...) : PromiseBase<Promise<T>, T>(self) {}
    template <class U = T>
    void return_value(U&& value) {
        this->State->Value.emplace(std::forward<U>(value));
    }
};

template <>
class Promise<void> : public PromiseBase<Promise<void>, void> {
  public:
    Promise() = default;
    template <class Self, class... Args>
    explicit Promise(Self& self, Args&...) : PromiseBase<Promise<void>, void>(self) {}
    void return_void() {}
};

}  // namespace detail
}  // namespace engine
