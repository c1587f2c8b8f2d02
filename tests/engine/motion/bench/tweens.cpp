// What a frame costs while 5,000 tweens run.
#include <benchmark/benchmark.h>

#include "engine/motion/TweenPlayer.h"
#include "engine/scene/Engine.h"

using namespace engine;

static void RunningTweens(benchmark::State& state) {
    Engine engine(0.001);
    for (int i = 0; i < state.range(0); ++i) {
        TweenTo(*SceneObject::Create("moved"), "Position", {1, 2, 3}, 1e9, {.Ease = Ease::InOutSine});
    }
    for (auto _ : state) engine.RunFrame();
}
BENCHMARK(RunningTweens)->Arg(0)->Arg(5000)->Unit(benchmark::kMicrosecond);

BENCHMARK_MAIN();
