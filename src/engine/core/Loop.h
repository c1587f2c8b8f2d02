#pragma once

#include <chrono>
#include <deque>
#include <functional>
#include <memory>
#include <mutex>
#include <optional>
#include <type_traits>
#include <utility>

#include "engine/core/Task.h"

namespace engine {

/**
 * What the main thread does in a frame besides hooks: waits of tasks and calls that other threads posted.
 *
 * Waits are checked once a frame, in the order in which they began, never in the frame in which they began. A
 * cancelled token ends them normally, for what has to be put right in any case. Until.h ends who waited, too.
 */
class [[nodiscard]] Wait {
  public:
    Wait(Wait&&) = default;
    ~Wait();
    bool await_ready() { return ready_ || until_.IsCancelled(); }
    void await_suspend(std::coroutine_handle<> awaiter);
    void await_resume() const;
    /** Starts waiting now, for lists of tasks. */
    operator Task<>() &&;

  private:
    friend class Loop;
    friend Wait WaitFrame(CancellationToken);
    friend Wait WaitFrames(int, CancellationToken);
    friend Wait WaitDelay(double, CancellationToken);
    friend Wait WaitUntil(std::function<bool()>, CancellationToken);
    friend Wait Until(Wait, CancellationToken);
    Wait() = default;
    /** One check, once a frame. */
    bool IsOver() noexcept;

    CancellationToken token_, until_;
    std::function<bool()> condition_;
    double seconds_ = 0;
    int64_t frame_ = 0;
    enum class Kind { Frame, Delay, Condition } kind_ = Kind::Frame;
    bool ready_ = false;
    std::exception_ptr error_;
};

Wait WaitFrame(CancellationToken token = {});
/** None for zero or less. */
Wait WaitFrames(int frames, CancellationToken token = {});
/** Follows game time. Zero seconds are one frame, less is none. */
Wait WaitDelay(double seconds, CancellationToken token = {});
/** Asks at once, then once a frame. */
Wait WaitUntil(std::function<bool()> condition, CancellationToken token = {});

/** Index of the first task to end, whether well or not. The others go on. */
Task<size_t> AwaitAny(std::vector<Task<>> tasks);

namespace detail {
void RunOnPoolThread(std::function<void()> work);
}

/** Lets at most so many of its works run at the same time, in the order in which they came. Lasts as long as the pool.
 */
class PoolLane {
  public:
    explicit PoolLane(int places) : places_(places) {}
    void Add(std::function<void()> work);

  private:
    void Run();

    std::mutex mutex_;
    std::deque<std::function<void()>> work_;
    int places_;
};

/**
 * Runs `work` on a thread of the pool. Its result or error arrives on the main thread, where the work with all that it
 * holds was destroyed just before.
 */
template <class Work>
auto RunOnPool(Work work, PoolLane* lane = nullptr) -> Task<std::invoke_result_t<Work>>;

/**
 * While it is held, the pool begins nothing new. A thread that wakes up takes several milliseconds from others, however
 * little it needs them, and so from a frame that the processor draws.
 */
void HoldPool(bool isHeld);

/** The processors that this process may use: more threads only hold up each other, and whoever waits for one. */
int CountProcessors();

/** Calls `action` on the main thread before the next frame goes on. From any thread. */
void PostToMainThread(std::function<void()> action);
/** Ends when posted calls would run, also where there are no more frames. */
Task<> WaitPosted();

/** Lets at most so many go on at the same time; the others wait in the order in which they came. */
class Semaphore {
  public:
    explicit Semaphore(int places) : state_(std::make_shared<State>()) { state_->Free = places; }

    /** Held until it is destroyed. Throws OperationCancelled when the token is cancelled before a place is free. */
    using Place = std::shared_ptr<void>;
    Task<Place> Enter(CancellationToken token = {});

  private:
    struct State {
        int Free = 0;
        std::vector<TaskSource<>> Queue;
        void Leave();
    };
    std::shared_ptr<State> state_;
};

/** The engine's side. Made on the main thread; whatever still waits when it is destroyed never goes on. */
class Loop {
  public:
    Loop();
    ~Loop();
    Loop(const Loop&) = delete;

    /** Destroys all coroutines at the engine's end, while what they touch is still there. No task continues any. */
    void DestroyCoroutines();

    void BeginFrame();
    void RunPosted();
    /** Runs what other threads post as it comes. To waits, that is the beginning of the next frame. */
    void RunPostedUntil(std::chrono::steady_clock::time_point end);
    void RunWaits();

  private:
    friend class Wait;
    struct Pending {
        std::coroutine_handle<> Awaiter;
        Wait* Request;
    };
    std::vector<Pending> waits_;
    size_t due_ = 0;
    bool hasBegun_ = false;
};

template <class Work>
auto RunOnPool(Work work, PoolLane* lane) -> Task<std::invoke_result_t<Work>> {
    using Result = std::invoke_result_t<Work>;
    constexpr bool isVoid = std::is_void_v<Result>;
    struct Job {
        Work ToDo;
        TaskSource<Result> Source;
        std::optional<std::conditional_t<isVoid, bool, Result>> Answer;
        std::exception_ptr Error;
    };
    std::shared_ptr<Job> job(new Job{std::move(work), {}, {}, {}});
    const auto task = job->Source.Task();
    std::function<void()> run = [job = std::move(job)]() mutable {
        try {
            if constexpr (isVoid) {
                job->ToDo();
            } else {
                job->Answer.emplace(job->ToDo());
            }
        } catch (...) {
            job->Error = std::current_exception();
        }
        PostToMainThread([job = std::move(job)]() mutable {
            const auto [source, error] = std::pair(job->Source, job->Error);
            auto answer = std::move(job->Answer);
            job.reset();
            if (error) {
                source.Fail(error);
            } else if constexpr (isVoid) {
                source.Complete();
            } else {
                source.Complete(std::move(*answer));
            }
        });
    };
    lane ? lane->Add(std::move(run)) : detail::RunOnPoolThread(std::move(run));
    return task;
}

}  // namespace engine
