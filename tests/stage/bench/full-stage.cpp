// What a picture of the full stage costs, with everything that moves on it. With `taskset -c 0`, on one core.
#include <benchmark/benchmark.h>

#include "../Theatre.h"

using namespace game;

namespace {

Theatre& Full() {
    static Theatre theatre;
    static const bool isFull = [] {
        for (const auto& [who, where] : {std::pair("robin", "left"), {"mira", "right"}, {"jun", "center"}}) {
            theatre.Wait(theatre.People->ShowOnscreenCharacter(Theatre::Who(who), where, true, {}, true));
        }
        return true;
    }();
    (void)isFull;
    return theatre;
}

void Picture(benchmark::State& state) {
    Theatre& theatre = Full();
    for (auto _ : state) {
        theatre.Run(1);
        benchmark::DoNotOptimize(theatre.Screen().Capture());
    }
}
BENCHMARK(Picture)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime();

void FrameWithoutPicture(benchmark::State& state) {
    Theatre& theatre = Full();
    for (auto _ : state) theatre.Run(1);
}
BENCHMARK(FrameWithoutPicture)->Unit(benchmark::kMillisecond);

}  // namespace

BENCHMARK_MAIN();
