// What a picture of the full stage costs, with everything that moves on it. With `taskset -c 0`, on one core.
#include <benchmark/benchmark.h>

#include "../Theatre.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/Still.h"

using namespace game;

namespace {

Theatre& With(int64_t people) {
    static Theatre theatre(720, 1280, 0);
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

/** A frame in a window, at the real clock. People are painted in the time that is left, so it also counts how often. */
void WindowFrame(benchmark::State& state) {
    Theatre& theatre = With(3);
    Texture window(720, 1280);
    const auto show = [&] {
        theatre.Run(1);
        const Renderer::Into into(window);
        theatre.Screen().GetRenderer().DrawChanges(1, false);
    };
    for (int i = 0; i < 30; ++i) show();
    const int64_t before = Still::Count();
    for (auto _ : state) show();
    state.counters["people painted in a frame"] =
        static_cast<double>(Still::Count() - before) / static_cast<double>(state.iterations());
}
BENCHMARK(WindowFrame)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime();

void FrameWithoutPicture(benchmark::State& state) {
    Theatre& theatre = With(3);
    for (auto _ : state) theatre.Run(1);
}
BENCHMARK(FrameWithoutPicture)->Unit(benchmark::kMillisecond);

}  // namespace

BENCHMARK_MAIN();
