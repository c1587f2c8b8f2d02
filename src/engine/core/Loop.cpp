/*
 * Runs coroutines on the main thread and other work on a pool of threads, whose results come back
 * through a mailbox. In a frame, BeginFrame fixes which waits are due, RunPosted empties the
 * mailbox and RunWaits resumes the coroutines whose waits are over. Tasks finished on other
 * threads are posted, too, so that their awaiters go on on the main thread. Coroutines that have
 * not ended form a linked list, from which the loop destroys them at its end.
 */
#include "engine/core/Loop.h"

#include <sched.h>
#include <sys/resource.h>
#include <unistd.h>

#include <algorithm>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

#include "engine/core/Log.h"
#include "engine/core/Time.h"

namespace engine {
namespace {

Loop* current = nullptr;
std::thread::id mainThread = std::this_thread::get_id();

struct Mailbox {
    std::mutex Mutex;
    std::condition_variable Arrival;
    std::vector<std::function<void()>> Posted;
    // True only while a Loop exists; what is posted at other times is dropped.
    bool Open = false;

    void Add(std::function<void()> action) {
        {
            std::lock_guard lock(Mutex);
            if (Open) Posted.push_back(std::move(action));
        }
        Arrival.notify_one();
    }
};
// Threads may post until the very end of the process.
Mailbox& TheMailbox() {
    static auto* mailbox = new Mailbox;
    return *mailbox;
}

using Works = std::deque<std::function<void()>>;

/** Does the first of the works, which the lock guards, without holding it meanwhile. */
void DoFirst(Works& works, std::unique_lock<std::mutex>& lock) {
    auto work = std::move(works.front());
    works.pop_front();
    lock.unlock();
    work();
    // Destroys what the work holds before locking again, since a destructor may add work under the
    // same mutex.
    work = nullptr;
    lock.lock();
}

class Pool {
  public:
    explicit Pool(size_t limit) : limit_(limit) {}
    void Add(std::function<void()> work) {
        {
            std::lock_guard lock(mutex_);
            // A woken thread counts as idle until it has the lock back, so idle threads are
            // compared with queued works, not with zero. With one idle thread and an empty queue
            // none is started; with one work already queued, that thread is spoken for and another
            // starts.
            if (threads_.size() < limit_ && idle_ <= work_.size()) threads_.emplace_back([this] { Run(); });
            work_.push_back(std::move(work));
            // Nobody is woken while the pool is held; Hold(false) wakes all threads for what has
            // gathered.
            if (isHeld_) return;
        }
        wake_.notify_one();
    }
    void Hold(bool isHeld) {
        {
            std::lock_guard lock(mutex_);
            isHeld_ = isHeld;
            wasHeld_ |= isHeld;
            if (isHeld || work_.empty()) return;
        }
        wake_.notify_all();
    }
    void WaitForAll() {
        std::unique_lock lock(mutex_);
        // Queued work in a held pool would keep this waiting. RunPosted calls it only with the
        // stepped clock, under which HoldPool does nothing.
        resting_.wait(lock, [this] { return work_.empty() && idle_ == threads_.size(); });
    }
    ~Pool() {
        {
            std::lock_guard lock(mutex_);
            // Overrides a hold: the threads still empty the queue before they return and are
            // joined.
            stopping_ = true;
        }
        wake_.notify_all();
        for (auto& thread : threads_) thread.join();
    }

  private:
    void Run() {
        // Frames come first where there are few processors, and by far where those draw them.
        constexpr int politeness = 10, most = 19;
        std::unique_lock lock(mutex_);
        while (true) {
            ++idle_;
            resting_.notify_all();
            wake_.wait(lock, [this] { return stopping_ || (!isHeld_ && !work_.empty()); });
            --idle_;
            // What was asked for is done, also at the end: it may be a file to write.
            if (work_.empty()) return;
            // Linux keeps this priority for each thread. It is set before each work because the
            // first hold lowers it for good.
            setpriority(PRIO_PROCESS, gettid(), wasHeld_ ? most : politeness);
            DoFirst(work_, lock);
        }
    }

    const size_t limit_;
    std::mutex mutex_;
    std::condition_variable wake_, resting_;
    Works work_;
    std::vector<std::thread> threads_;
    size_t idle_ = 0;
    bool stopping_ = false, isHeld_ = false, wasHeld_ = false;
};
std::unique_ptr<Pool> pool;

}  // namespace

int CountProcessors() {
    cpu_set_t processors;
    return sched_getaffinity(0, sizeof processors, &processors) == 0 ? CPU_COUNT(&processors) : 1;
}

void HoldPool(bool isHeld) {
    // With the stepped clock, frames wait for the pool.
    if (pool && !Time::IsStepped()) pool->Hold(isHeld);
}

// A place stands for one Run on the pool, not for one work. With two places and three works, the
// first two start a Run each, and whichever is done first takes the third. The lane must outlive
// its works.
void PoolLane::Add(std::function<void()> work) {
    std::lock_guard lock(mutex_);
    work_.push_back(std::move(work));
    if (places_ == 0) return;
    --places_;
    detail::RunOnPoolThread([this] { Run(); });
}

void PoolLane::Run() {
    std::unique_lock lock(mutex_);
    while (!work_.empty()) DoFirst(work_, lock);
    // Under the same lock as the check for an empty queue, so that Add cannot find no place free
    // and leave its work to a Run that is just ending.
    ++places_;
}

namespace detail {

template StatePointer<void> MakeState<void>();

/** Finishes the task on the main thread, together with what other threads have posted. */
static void PostFinish(boost::intrusive_ptr<TaskStateBase> state, std::exception_ptr error) {
    TheMailbox().Add([state = std::move(state), error] { state->Finish(error); });
}

SourceCore::~SourceCore() {
    // Posted even from the main thread, so that no awaiter resumes inside this destructor.
    if (!IsEnded()) PostFinish(State, std::make_exception_ptr(OperationCancelled()));
}

bool SourceCore::Fail(std::exception_ptr error) {
    if (!Claim()) return false;
    Finish(std::move(error));
    return true;
}

bool SourceCore::Cancel() { return Fail(std::make_exception_ptr(OperationCancelled())); }

void SourceCore::Finish(std::exception_ptr error) {
    std::this_thread::get_id() == mainThread ? State->Finish(std::move(error)) : PostFinish(State, std::move(error));
}

void RunOnPoolThread(std::function<void()> work) {
    // With the stepped clock one thing follows the other, so that results always come in the same order.
    if (!pool) pool = std::make_unique<Pool>(Time::IsStepped() ? 1 : std::max(2, CountProcessors()));
    pool->Add(std::move(work));
}

// All coroutines that have not ended. From the first one's destruction on, no task continues another.
static Running* runningTasks = nullptr;
// While set, Finish resumes nobody and errors that nobody saw are not logged. The end of the Loop
// resets it for the next one.
static bool stopping = false;

TaskStateBase::~TaskStateBase() {
    if (error_ && !observed_ && !stopping) LogException(error_);
}

void TaskStateBase::Throw() const { std::rethrow_exception(error_); }

void TaskStateBase::Await(std::coroutine_handle<> awaiter) {
    if (!first_) {
        first_ = awaiter;
    } else {
        others_.push_back(awaiter);
    }
}

void TaskStateBase::Finish(std::exception_ptr error) {
    done_ = true;
    error_ = std::move(error);
    if (stopping) return;
    // Both are moved to locals first, because a resumed coroutine may change this state.
    const auto first = std::exchange(first_, nullptr);
    const auto others = std::move(others_);
    if (first) first.resume();
    for (const auto& awaiter : others) awaiter.resume();
}

Running::Running(std::coroutine_handle<> coroutine, boost::intrusive_ptr<TaskStateBase> state)
    : coroutine_(coroutine), next_(runningTasks), state_(std::move(state)) {
    if (next_) next_->previous_ = this;
    runningTasks = this;
}

Running::~Running() {
    if (next_) next_->previous_ = previous_;
    (previous_ ? previous_->next_ : runningTasks) = next_;
}

void Running::unhandled_exception() { error_ = std::current_exception(); }

void Running::End() {
    // Destroying the coroutine destroys this object, so state and error are moved out before. The
    // coroutine's locals are gone by the time its awaiters go on.
    const auto state = std::move(state_);
    auto error = std::move(error_);
    coroutine_.destroy();
    state->Finish(std::move(error));
}

void Running::DestroyAll() {
    // The loop takes the head anew each time, relying on ~Running to unlink it, since one
    // destruction may change the list.
    stopping = true;
    while (runningTasks) runningTasks->coroutine_.destroy();
}

}  // namespace detail

Wait::~Wait() = default;

void Wait::await_resume() const {
    // Only this token throws; a cancelled token_ ends the wait normally. An error of the condition
    // surfaces here, in the coroutine that waits.
    until_.ThrowIfCancelled();
    if (error_) std::rethrow_exception(error_);
}

bool Wait::IsOver() noexcept {
    if (token_.IsCancelled() || until_.IsCancelled()) return true;
    switch (kind_) {
        case Kind::Frame:
            return Time::Frame() >= frame_;
        case Kind::Delay:
            // Must fall below zero: 0.5 seconds at 0.25 a frame leave 0.25, 0 and -0.25, so the
            // third check ends the wait.
            return (seconds_ -= Time::Delta()) < 0;
        case Kind::Condition:
            break;
    }
    try {
        return condition_();
    } catch (...) {
        error_ = std::current_exception();
        return true;
    }
}

void Wait::await_suspend(std::coroutine_handle<> awaiter) {
    if (!current) throw std::logic_error("Nothing can wait: the engine is not running");
    // Keeps a pointer to this Wait, which must stay in place until it is resumed.
    current->waits_.push_back({awaiter, this});
}

Wait::operator Task<>() && {
    // The wait is a parameter, not a capture: parameters live in the coroutine, captures would go
    // with the lambda.
    return [](Wait wait) -> Task<> { co_await wait; }(std::move(*this));
}

Wait WaitFrames(int frames, CancellationToken token) {
    Wait wait;
    wait.frame_ = Time::Frame() + frames;
    wait.ready_ = frames <= 0 || token.IsCancelled();
    wait.token_ = std::move(token);
    return wait;
}

Wait WaitFrame(CancellationToken token) { return WaitFrames(1, std::move(token)); }

Wait WaitDelay(double seconds, CancellationToken token) {
    Wait wait;
    wait.kind_ = Wait::Kind::Delay;
    wait.seconds_ = seconds;
    wait.ready_ = seconds < 0 || token.IsCancelled();
    wait.token_ = std::move(token);
    return wait;
}

Wait WaitUntil(std::function<bool()> condition, CancellationToken token) {
    Wait wait;
    wait.kind_ = Wait::Kind::Condition;
    wait.condition_ = std::move(condition);
    wait.token_ = std::move(token);
    // A condition that throws here counts as over, and its error comes out at the co_await.
    wait.ready_ = wait.IsOver();
    return wait;
}

Task<> AwaitAll(std::vector<Task<>> tasks) {
    for (const auto& task : tasks) co_await task.End();
    const auto failed =
        std::stable_partition(tasks.begin(), tasks.end(), [](const auto& task) { return task.Failed(); });
    // Failed tasks now stand in front in their old order: of A, failed B and failed C, B is asked
    // for its result.
    if (failed != tasks.begin()) tasks.front().Result();
}

Task<size_t> AwaitAny(std::vector<Task<>> tasks) {
    const TaskSource<size_t> first;
    for (size_t i = 0; i < tasks.size(); ++i) {
        [](Task<> task, TaskSource<size_t> first, size_t index) -> Task<> {
            co_await task.End();
            first.Complete(index);
        }(tasks[i], first, i)
                                                                       .Forget();
    }
    return first.Task();
}

void PostToMainThread(std::function<void()> action) { TheMailbox().Add(std::move(action)); }

Task<> WaitPosted() {
    const TaskSource<> turn;
    PostToMainThread([turn] { turn.Complete(); });
    return turn.Task();
}

void Semaphore::State::Leave() {
    while (!Queue.empty()) {
        // Copied and removed before Complete, which may resume a coroutine that changes the queue.
        // Cancelled turns are passed over, and Free grows only if nobody takes the place, so that
        // newcomers cannot overtake.
        const auto next = Queue.front();
        Queue.erase(Queue.begin());
        if (next.Complete()) return;
    }
    ++Free;
}

Task<Semaphore::Place> Semaphore::Enter(CancellationToken token) {
    // Own share of the state, so that the semaphore may go while this waits.
    const auto state = state_;
    token.ThrowIfCancelled();
    if (state->Free > 0) {
        --state->Free;
    } else {
        TaskSource<> turn;
        state->Queue.push_back(turn);
        [](TaskSource<> turn, CancellationToken token) -> Task<> {
            co_await WaitUntil([&] { return turn.IsDone(); }, token);
            // Does nothing if the turn has already come. Otherwise the co_await below throws, and
            // Leave skips this turn.
            turn.Cancel();
        }(turn, token)
                                                              .Forget();
        co_await turn.Task();
    }
    // A shared_ptr calls its deleter even for null, so the last copy gives the place back.
    co_return Place(nullptr, [state](void*) { state->Leave(); });
}

Loop::Loop() {
    if (current) throw std::logic_error("The engine is already running");
    current = this;
    mainThread = std::this_thread::get_id();
    std::lock_guard lock(TheMailbox().Mutex);
    TheMailbox().Open = true;
}

Loop::~Loop() {
    // Comes first: the threads finish their work, and what they post is still collected below.
    pool.reset();
    std::vector<std::function<void()>> dropped;
    {
        std::lock_guard lock(TheMailbox().Mutex);
        TheMailbox().Open = false;
        dropped.swap(TheMailbox().Posted);
    }
    // Outside the lock, because destroyed sources post to the mailbox, which locks the same mutex.
    dropped.clear();
    // Coroutines may have begun since the engine called this.
    DestroyCoroutines();
    detail::stopping = false;
    current = nullptr;
}

void Loop::DestroyCoroutines() { detail::Running::DestroyAll(); }

void Loop::BeginFrame() {
    // Waits added from now on are left for the next frame. If RunPostedUntil has already begun
    // this one, its count stays: with 5 waits then and 2 added by posts, 5 are due.
    if (!std::exchange(hasBegun_, false)) due_ = waits_.size();
}

void Loop::RunPostedUntil(std::chrono::steady_clock::time_point end) {
    BeginFrame();
    hasBegun_ = true;
    auto& mailbox = TheMailbox();
    while (true) {
        {
            std::unique_lock lock(mailbox.Mutex);
            if (!mailbox.Arrival.wait_until(lock, end, [&] { return !mailbox.Posted.empty(); })) return;
        }
        RunPosted();
        // Posts may go on posting for ever.
        if (std::chrono::steady_clock::now() >= end) return;
    }
}

void Loop::RunPosted() {
    // Makes results of the pool arrive in the same frame on each run.
    if (Time::IsStepped() && pool) pool->WaitForAll();
    std::vector<std::function<void()>> posted;
    {
        std::lock_guard lock(TheMailbox().Mutex);
        // What these actions post is left for the next call.
        posted.swap(TheMailbox().Posted);
    }
    for (const auto& action : posted) {
        try {
            action();
        } catch (...) {
            LogException(std::current_exception());
        }
    }
}

void Loop::RunWaits() {
    size_t kept = 0;
    for (size_t i = 0; i < due_; ++i) {
        // A copy, because resuming may add waits and move the vector's storage.
        const Pending pending = waits_[i];
        if (pending.Request->IsOver()) {
            pending.Awaiter.resume();
        } else {
            waits_[kept++] = pending;
        }
    }
    // Closes the gap before waits that are not yet due. If B of A, B, C is over and D is new, A
    // and C move to the front, the third slot goes and D follows.
    waits_.erase(waits_.begin() + kept, waits_.begin() + due_);
    due_ = 0;
}

}  // namespace engine
