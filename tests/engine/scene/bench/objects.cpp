// A frame with idle objects beside one without: components cost only the hooks that they have.
#include <benchmark/benchmark.h>

#include "engine/scene/Engine.h"
#include "engine/scene/SceneObject.h"

using namespace engine;

class Idle : public Component {};
class Busy : public Component {
  public:
    int Count = 0;
    void OnUpdate() override { ++Count; }
};

template <class T>
static void Frame(benchmark::State& state) {
    Engine engine(0.001);
    for (int i = 0; i < state.range(0); ++i) SceneObject::Create("object")->Add<T>();
    engine.RunFrame();
    for (auto _ : state) engine.RunFrame();
}
BENCHMARK(Frame<Idle>)->Arg(0)->Arg(10'000);
BENCHMARK(Frame<Busy>)->Arg(10'000);

BENCHMARK_MAIN();
