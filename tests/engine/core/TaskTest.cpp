#include <gmock/gmock.h>

#include "engine/core/Log.h"
#include "engine/core/Loop.h"
#include "engine/core/Time.h"
#include "engine/core/Until.h"

using namespace engine;
using testing::ElementsAre;

namespace {

struct TaskTest : testing::Test {
    void SetUp() override { Time::Start(0.25); }
    void Frame() {
        Time::Advance();
        loop->BeginFrame();
        loop->RunPosted();
        loop->RunWaits();
    }
    template <class T>
    int FramesUntilDone(const Task<T>& task) {
        int frames = 0;
        for (; !task.IsDone() && frames < 1000; ++frames) Frame();
        return frames;
    }

    std::unique_ptr<Loop> loop = std::make_unique<Loop>();
    std::vector<std::string> log;
    Connection listening = OnLogMessage([this](const LogMessage& message) { log.push_back(message.Text); });
};

Task<int> Later(int value, int frames) {
    co_await WaitFrames(frames);
    co_return value;
}

Task<> FailLater(std::string text, int frames) {
    co_await WaitFrames(frames);
    throw std::runtime_error(text);
}

TEST_F(TaskTest, WaitsTakeTheirFrames) {
    const auto frames = [this](Task<> wait) { return FramesUntilDone(wait); };
    EXPECT_EQ(frames(WaitFrame()), 1);
    EXPECT_EQ(frames(WaitFrames(3)), 3);
    EXPECT_EQ(frames(WaitFrames(0)), 0);
    EXPECT_EQ(frames(WaitDelay(0.5)), 3);
    EXPECT_EQ(frames(WaitDelay(0)), 1);
    EXPECT_EQ(frames(WaitDelay(-1)), 0);
    EXPECT_EQ(frames(WaitUntil([] { return true; })), 0);

    Time::SetScale(0);
    EXPECT_EQ(frames(WaitDelay(0)), 1000) << "game time stands still";
}

TEST_F(TaskTest, CancelledWaitsEndNormallyInTheNextFrame) {
    CancellationSource source;
    const Task<> delay = WaitDelay(1000, CancellationSource::Linked(CancellationToken(), source.Token()).Token());
    Frame();
    source.Cancel();
    EXPECT_FALSE(delay.IsDone());
    Frame();
    EXPECT_TRUE(delay.IsDone());
    EXPECT_FALSE(delay.Failed());
}

TEST_F(TaskTest, UntilEndsTheTaskQuietlyWhenItsTokenIsCancelled) {
    struct Talk {
        std::vector<std::string> Said;
        Event<const std::string&> Answered;
        Event<> Closed;
        Task<> Run(Task<int> first, CancellationToken token) {
            Said.push_back(std::to_string(co_await Until(first, token)));
            Said.push_back(co_await Until(Answered, token));
            co_await Until(WaitDelay(0.25), token);
            Said.push_back("waited");
            co_await Until(Closed, token);
            Said.push_back("never");
        }
        Task<> RunInside(Task<int> first, CancellationToken token) {
            co_await Run(first, token);
            Said.push_back("never");
        }
    } talk;
    CancellationSource source;
    const Task<> task = talk.RunInside(Later(7, 2), source.Token());
    Frame();
    Frame();
    EXPECT_THAT(talk.Said, ElementsAre("7"));
    talk.Answered.Notify("yes");
    EXPECT_THAT(talk.Said, ElementsAre("7", "yes")) << "at once";
    talk.Answered.Notify("no");
    for (int i = 0; i < 3; ++i) Frame();
    source.Cancel();
    talk.Closed.Notify();
    Frame();
    EXPECT_TRUE(task.IsDone());
    EXPECT_FALSE(talk.Closed.HasSubscribers());
    EXPECT_THAT(talk.Said, ElementsAre("7", "yes", "waited"));
    EXPECT_THAT(log, ElementsAre());
}

TEST_F(TaskTest, SeveralAwaitersGetOneResult) {
    const auto shared = Later(7, 2);
    std::vector<int> got;
    const auto take = [](Task<int> task, std::vector<int>& got) -> Task<> { got.push_back(co_await task); };
    const auto a = take(shared, got), b = take(shared, got);
    EXPECT_EQ(FramesUntilDone(AwaitAll({a, b})), 2);
    EXPECT_THAT(got, ElementsAre(7, 7));
}

TEST_F(TaskTest, AwaitAllWaitsForAllAndReportsTheFirstInTheList) {
    const auto all = AwaitAll({FailLater("late", 3), FailLater("early", 1), WaitFrames(5)});
    EXPECT_EQ(FramesUntilDone(all), 5);
    EXPECT_THROW(
        try { all.Result(); } catch (const std::runtime_error& error) {
            EXPECT_STREQ(error.what(), "late");
            throw;
        },
        std::runtime_error);
    EXPECT_TRUE(log.empty());
}

TEST_F(TaskTest, ErrorsThatNobodyAwaitsAreLogged) {
    FailLater("alone", 1).Forget();
    CancellationSource cancelled;
    cancelled.Cancel();
    [](CancellationToken token) -> Task<> {
        co_await WaitFrame();
        token.ThrowIfCancelled();
    }(cancelled.Token())
                                       .Forget();
    Frame();
    EXPECT_THAT(log, ElementsAre("alone"));
}

struct Service : std::enable_shared_from_this<Service> {
    explicit Service(std::string& trace) : Trace(trace) {}
    ~Service() { Trace += "gone "; }
    Task<> Work() {
        co_await WaitFrames(2);
        Trace += "worked ";
    }
    std::string& Trace;
};

TEST_F(TaskTest, ARunningMemberKeepsItsObject) {
    std::string trace;
    const auto work = std::make_shared<Service>(trace)->Work();
    EXPECT_EQ(trace, "");
    FramesUntilDone(work);
    EXPECT_EQ(trace, "worked gone ") << "and no longer than it runs, whoever holds the task";
}

TEST_F(TaskTest, FinishedTasksCostNoFrameAndNoStack) {
    const auto count = []() -> Task<int> {
        int sum = 0;
        for (int i = 0; i < 1'000'000; ++i) sum += co_await Task<int>(1);
        co_return sum;
    }();
    ASSERT_TRUE(count.IsDone());
    EXPECT_EQ(count.Result(), 1'000'000);
}

TEST_F(TaskTest, PoolWorkArrivesOnTheMainThread) {
    const auto main = std::this_thread::get_id();
    const auto task = [](std::thread::id main) -> Task<bool> {
        const auto worker = co_await RunOnPool([] { return std::this_thread::get_id(); });
        co_return worker != main&& std::this_thread::get_id() == main;
    }(main);
    const auto failing = RunOnPool([]() -> int { throw std::runtime_error("in the pool"); });
    while (!task.IsDone() || !failing.IsDone()) Frame();
    EXPECT_TRUE(task.Result());
    EXPECT_THROW(failing.Result(), std::runtime_error);
}

TEST_F(TaskTest, WhatPoolWorkHoldsIsLetGoOnTheMainThread) {
    const auto main = std::this_thread::get_id();
    std::atomic<int> here = 0, elsewhere = 0;
    const auto hold = [&] {
        return std::shared_ptr<int>(new int, [&, main](int* it) {
            delete it;
            ++(std::this_thread::get_id() == main ? here : elsewhere);
        });
    };
    constexpr int times = 100;
    for (int i = 0; i < times; ++i) {
        const auto result = RunOnPool([held = hold()] { return held; });
        const auto failing = RunOnPool([held = hold()]() -> int { throw std::runtime_error("in the pool"); });
        while (!result.IsDone() || !failing.IsDone()) Frame();
        EXPECT_TRUE(failing.Failed());
    }
    EXPECT_EQ(here, 2 * times);
    EXPECT_EQ(elsewhere, 0);
}

TEST_F(TaskTest, ALaneOfThePoolDoesOneThingAfterTheOther) {
    PoolLane lane(1);
    std::atomic<int> running = 0;
    std::vector<int> done;
    std::vector<Task<>> tasks;
    for (int i = 0; i < 20; ++i) {
        tasks.push_back(RunOnPool(
            [&, i] {
                EXPECT_EQ(++running, 1);
                done.push_back(i);
                std::this_thread::sleep_for(std::chrono::microseconds(100));
                --running;
            },
            &lane));
    }
    const auto all = AwaitAll(std::move(tasks));
    while (!all.IsDone()) Frame();
    EXPECT_TRUE(std::is_sorted(done.begin(), done.end()));
    EXPECT_EQ(done.size(), 20);
}

TEST_F(TaskTest, AHeldPoolBeginsNothingUntilItIsLetGo) {
    Time::Start(0);
    RunOnPool([] {}).Forget();
    HoldPool(true);
    std::atomic<int> done = 0;
    std::vector<Task<>> tasks;
    for (int i = 0; i < 3; ++i) tasks.push_back(RunOnPool([&] { ++done; }));
    std::this_thread::sleep_for(std::chrono::milliseconds(20));
    EXPECT_EQ(done, 0);
    HoldPool(false);
    for (int i = 0; i < 1000 && done < 3; ++i) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    EXPECT_EQ(done, 3);
}

TEST_F(TaskTest, SemaphoreHandsOverInOrderAndSkipsTheCancelled) {
    Semaphore semaphore(1);
    std::string trace;
    CancellationSource second;
    const auto enter = [](Semaphore semaphore, std::string name, std::string& trace,
                          CancellationToken token) -> Task<> {
        const auto place = co_await semaphore.Enter(token);
        trace += name;
        co_await WaitFrames(3);
    };
    const auto a = enter(semaphore, "a", trace, {}), b = enter(semaphore, "b", trace, second.Token()),
               c = enter(semaphore, "c", trace, {});
    second.Cancel();
    FramesUntilDone(c);
    EXPECT_EQ(trace, "ac");
    EXPECT_THROW(b.Result(), OperationCancelled);
}

TEST_F(TaskTest, ASourceThatIsDroppedCancelsItsTask) {
    auto source = std::make_unique<TaskSource<int>>();
    const auto task = source->Task();
    source.reset();
    Frame();
    EXPECT_THROW(task.Result(), OperationCancelled);
}

TEST_F(TaskTest, NothingIsLeftWhenTheLoopEndsInTheMiddle) {
    std::string trace;
    {
        const auto outer = [](std::shared_ptr<Service> service) -> Task<> { co_await service->Work(); };
        outer(std::make_shared<Service>(trace)).Forget();
        AwaitAll({WaitFrames(9), WaitDelay(9)}).Forget();
        AwaitAny({WaitFrames(9), WaitDelay(9)}).Forget();
    }
    Frame();
    loop.reset();
    EXPECT_EQ(trace, "gone ");
}

}  // namespace
