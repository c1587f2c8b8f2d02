#pragma once

#include <coroutine>
#include <exception>
#include <optional>
#include <type_traits>
#include <vector>

#include "engine/core/Cancellation.h"

namespace engine {

template <class T = void>
class Task;

namespace detail {

/** What a task's handles, its coroutine and its awaiters share. */
class TaskStateBase : public Counted {
  public:
    ~TaskStateBase() override;

    bool IsDone() const { return done_; }
    void Await(std::coroutine_handle<> awaiter);
    /** Marks the task as done and continues who waits for it, in the order in which they came. */
    void Finish(std::exception_ptr error = nullptr);
    const std::exception_ptr& Error() const {
        observed_ = true;
        return error_;
    }
    void Rethrow() const {
        if (Error()) Throw();
    }

    int Handles = 0;

  private:
    [[noreturn]] void Throw() const;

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
using StatePointer = boost::intrusive_ptr<TaskState<T>>;
template <class T>
StatePointer<T> MakeState() {
    return new TaskState<T>;
}
extern template StatePointer<void> MakeState<void>();

template <class T>
class Promise;

struct EndAwaiter {
    boost::intrusive_ptr<TaskStateBase> State;
    bool await_ready() const noexcept { return State->IsDone(); }
    void await_suspend(std::coroutine_handle<> awaiter) const { State->Await(awaiter); }
    void await_resume() const noexcept {}
};

}  // namespace detail

/**
 * Work that may still be going on. A coroutine that returns a Task starts at once and runs to its first real wait;
 * when it ends, it continues its awaiters inline. All of it happens on the main thread.
 *
 * This is a handle: it can be copied, several callers may await one task, and dropping it cancels nothing. An error
 * that nobody awaits goes to the log. A member coroutine keeps its object's memory alive while it runs, if the object
 * is held by std::shared_ptr (std::enable_shared_from_this); Until.h ends it when the object is no longer wanted.
 */
template <class T>
class [[nodiscard]] Task {
  public:
    using promise_type = detail::Promise<T>;
    using State = detail::TaskState<T>;

    /** Without a value: a task that is already done. With one: done, and this is its result. */
    Task() requires std::is_void_v<T> : Task(detail::MakeState<T>()) { state_->Finish(); }
    template <class U = T>
    requires(!std::is_void_v<T>) && (!std::is_same_v<std::decay_t<U>, Task>) && std::is_constructible_v<T, U&&>
        Task(U&& value)
        : Task(detail::MakeState<T>()) {
        state_->Value.emplace(std::forward<U>(value));
        state_->Finish();
    }
    explicit Task(detail::StatePointer<T> state) : state_(std::move(state)) { ++state_->Handles; }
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
    detail::EndAwaiter End() const { return {state_}; }

    Awaiter operator co_await() const& { return {*this}; }
    Awaiter operator co_await() && { return {std::move(*this)}; }

  private:
    detail::StatePointer<T> state_;
};

namespace detail {

/** What the copies of a TaskSource share. */
class SourceCore : public Counted {
  public:
    explicit SourceCore(boost::intrusive_ptr<TaskStateBase> state) : State(std::move(state)) {}
    ~SourceCore() override;

    bool IsEnded() const { return ended_; }
    /** Answers whether this call is the first that ends the task. */
    bool Claim() { return !ended_.exchange(true); }
    bool Fail(std::exception_ptr error);
    bool Cancel();
    void Finish(std::exception_ptr error = nullptr);

    const boost::intrusive_ptr<TaskStateBase> State;

  private:
    std::atomic<bool> ended_ = false;
};

}  // namespace detail

/**
 * A task that is ended by hand. Copies are the same source; any thread may end it, its awaiters go on on the main
 * thread. Only the first end counts. When the last copy goes without one, the task is cancelled.
 */
template <class T = void>
class TaskSource {
  public:
    engine::Task<T> Task() const { return engine::Task<T>(detail::StatePointer<T>(&State())); }
    bool IsDone() const { return core_->IsEnded(); }

    /** These answer whether this was the first end. */
    template <class... V>
    requires(sizeof...(V) == (std::is_void_v<T> ? 0 : 1)) bool Complete(V&&... value) const {
        if (!core_->Claim()) return false;
        if constexpr (!std::is_void_v<T>) State().Value.emplace(std::forward<V>(value)...);
        core_->Finish();
        return true;
    }
    bool Fail(std::exception_ptr error) const { return core_->Fail(std::move(error)); }
    bool Cancel() const { return core_->Cancel(); }

  private:
    detail::TaskState<T>& State() const { return static_cast<detail::TaskState<T>&>(*core_->State); }
    boost::intrusive_ptr<detail::SourceCore> core_ = new detail::SourceCore(detail::MakeState<T>());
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

/** What all promises share. Every coroutine that has not ended is listed, so that none is left over at the end. */
class Running {
  public:
    Running(const Running&) = delete;
    static void DestroyAll();

    std::suspend_never initial_suspend() noexcept { return {}; }
    auto final_suspend() noexcept {
        struct Awaiter {
            Running& Ended;
            bool await_ready() const noexcept { return false; }
            void await_suspend(std::coroutine_handle<>) const noexcept { Ended.End(); }
            void await_resume() const noexcept {}
        };
        return Awaiter{*this};
    }
    void unhandled_exception();

  protected:
    Running(std::coroutine_handle<> coroutine, boost::intrusive_ptr<TaskStateBase> state);
    ~Running();

    TaskStateBase& State() const { return *state_; }
    /** As long as the coroutine runs. */
    void KeepAlive(std::shared_ptr<const void> owner) { owner_ = std::move(owner); }

  private:
    /** The coroutine ends before its awaiters go on, so that nothing it held outlives it. */
    void End();

    std::coroutine_handle<> coroutine_;
    Running* previous_ = nullptr;
    Running* next_ = nullptr;
    boost::intrusive_ptr<TaskStateBase> state_;
    std::exception_ptr error_;
    std::shared_ptr<const void> owner_;
};

template <class P, class T>
class PromiseBase : public Running {
  public:
    PromiseBase() : Running(std::coroutine_handle<P>::from_promise(static_cast<P&>(*this)), MakeState<T>()) {}
    template <class Self>
    explicit PromiseBase(Self& self) : PromiseBase() {
        if constexpr (requires { self.weak_from_this(); }) KeepAlive(self.weak_from_this().lock());
    }
    Task<T> get_return_object() { return Task<T>(StatePointer<T>(&static_cast<TaskState<T>&>(State()))); }
};

template <class T>
class Promise : public PromiseBase<Promise<T>, T> {
  public:
    Promise() = default;
    template <class Self, class... Args>
    explicit Promise(Self& self, Args&...) : PromiseBase<Promise<T>, T>(self) {}
    template <class U = T>
    void return_value(U&& value) {
        static_cast<TaskState<T>&>(this->State()).Value.emplace(std::forward<U>(value));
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
