// What a picture of the full stage costs, with everything that moves on it. With `taskset -c 0`, on one core.
#include <benchmark/benchmark.h>

#include "../Theatre.h"

using namespace game;

namespace {

Theatre& With(int64_t people) {
    static Theatre theatre;
    static int64_t here = 0;
    static constexpr std::pair<const char*, const char*> all[] = {
        {"robin", "left"}, {"mira", "right"}, {"jun", "center"}};
    for (; here < people; ++here) {
        const auto [who, where] = all[here];
        theatre.Wait(theatre.People->ShowOnscreenCharacter(Theatre::Who(who), where, true, {}, true));
    }
    return theatre;
}

void Picture(benchmark::State& state) {
    Theatre& theatre = With(state.range(0));
    for (auto _ : state) {
        theatre.Run(1);
        benchmark::DoNotOptimize(theatre.Screen().Capture());
    }
}
BENCHMARK(Picture)->ArgName("people")->Arg(0)->Arg(3)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime();

void FrameWithoutPicture(benchmark::State& state) {
    Theatre& theatre = With(3);
    for (auto _ : state) theatre.Run(1);
}
BENCHMARK(FrameWithoutPicture)->Unit(benchmark::kMillisecond);

}  // namespace

BENCHMARK_MAIN();
