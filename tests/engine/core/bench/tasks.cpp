// 100,000 tasks that each wait one frame, again and again; and awaiting what is already finished.
#include <benchmark/benchmark.h>

#include "engine/core/Loop.h"
#include "engine/core/Time.h"

using namespace engine;

static Task<> WaitForEver() {
    while (true) co_await WaitFrame();
}

static void WaitingTasks(benchmark::State& state) {
    Time::Start(0.01);
    Loop loop;
    for (int i = 0; i < state.range(0); ++i) WaitForEver().Forget();
    for (auto _ : state) {
        Time::Advance();
        loop.BeginFrame();
        loop.RunWaits();
    }
    state.counters["per task"] =
        benchmark::Counter(state.range(0), benchmark::Counter::kIsIterationInvariantRate | benchmark::Counter::kInvert);
}
BENCHMARK(WaitingTasks)->Arg(100'000)->Unit(benchmark::kMillisecond);

static void AwaitFinished(benchmark::State& state) {
    const Task<int> finished(1);
    for (auto _ : state) {
        const auto sum = [](Task<int> finished) -> Task<int> {
            int sum = 0;
            for (int i = 0; i < 1'000'000; ++i) sum += co_await finished;
            co_return sum;
        }(finished);
        if (!sum.IsDone()) state.SkipWithError("it took a frame");
    }
}
BENCHMARK(AwaitFinished)->Unit(benchmark::kMillisecond);

BENCHMARK_MAIN();
