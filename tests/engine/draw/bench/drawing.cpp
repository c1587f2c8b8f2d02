// What a picture costs, in counts for each picture: draw calls, new GPU buffers, vertices that go to the GPU.
#include <benchmark/benchmark.h>

#include <ctime>

#include "engine/draw/Camera.h"
#include "engine/draw/Display.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/scene/Engine.h"

using namespace engine;

namespace {

constexpr int width = 360, height = 640;

/** Counts what happens between its making and its end. */
class Counted {
  public:
    explicit Counted(benchmark::State& state) : state_(state), before_(Now()) {}
    ~Counted() {
        const auto add = [&](const char* name, int64_t count) {
            state_.counters[name] = benchmark::Counter(static_cast<double>(count), benchmark::Counter::kAvgIterations);
        };
        add("drawCalls", Now().DrawCalls - before_.DrawCalls);
        add("newBuffers", Now().NewBuffers - before_.NewBuffers);
        add("newVertices", Now().NewVertices - before_.NewVertices);
    }

  private:
    static Renderer::Counts Now() { return Display::Get()->GetRenderer().GetCounts(); }
    benchmark::State& state_;
    const Renderer::Counts before_;
};

void AddCards(DrawList& list, const Texture& atlas, int count) {
    for (int i = 0; i < count; ++i) {
        const float x = static_cast<float>(i * 37 % width), y = static_cast<float>(i * 53 % height);
        list.AddQuad({&atlas}, {Vec2{x, y}, {x, y + 12}, {x + 12, y + 12}, {x + 12, y}}, DrawList::WholeTexture, {});
    }
}

}  // namespace

static void Sprites(benchmark::State& state) {
    const auto display = Display::OpenHidden(width, height);
    Engine engine(0.01);
    const auto* camera = SceneObject::Create("camera")->Add<Camera>();
    const auto sprite = Assets::Add(
        std::make_unique<Sprite>(Assets::Add(std::make_unique<Texture>(Picture(16, 16, {255, 200, 100, 200})))));
    for (int i = 0; i < state.range(0); ++i) {
        auto* renderer = SceneObject::Create("sprite")->Add<SpriteRenderer>();
        renderer->Sprite = sprite;
        renderer->Order = i % 5;
        renderer->Object().SetPosition({static_cast<float>(i % 40) / 8 - 2.5f, static_cast<float>(i / 40) / 6 - 4, 0});
    }
    Texture target(width, height);
    const Renderer::Into into(target);
    Camera::DrawAll();
    {
        const Counted counted(state);
        for (auto _ : state) Camera::DrawAll();
    }
    benchmark::DoNotOptimize(camera);
}
BENCHMARK(Sprites)->Arg(0)->Arg(2000)->Unit(benchmark::kMicrosecond);

/** The same canvas of 2,000 pictures, filled anew for every frame (0) or kept (1). */
static void Canvas(benchmark::State& state) {
    const auto display = Display::OpenHidden(width, height);
    Engine engine(0.01);
    const Texture atlas(Picture(16, 16, {255, 200, 100, 200}));
    Texture target(width, height);
    const Renderer::Into into(target);
    DrawList list, kept;
    AddCards(kept, atlas, 2000);
    const auto draw = [&] {
        list.Clear();
        state.range(0) ? list.Add(kept) : AddCards(list, atlas, 2000);
        display->GetRenderer().Draw(list, View::OfPixels(width, height));
    };
    draw();
    const Counted counted(state);
    for (auto _ : state) draw();
}
BENCHMARK(Canvas)->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

/** Processor time of this thread, which other programs do not disturb. */
static double WorkedMs() {
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
}

/** 16 pictures of a million pixels arrive at once: how long the longest frame gets. */
static void Uploads(benchmark::State& state) {
    const auto display = Display::OpenHidden(width, height);
    Engine engine;
    const std::string file = Picture(1024, 1024, {255, 200, 100, 200}).ToPng();
    double longest = 0, frames = 0;
    for (auto _ : state) {
        std::vector<Task<Ref<Texture>>> textures;
        for (int i = 0; i < 16; ++i) textures.push_back(Texture::Decode(file, "picture"));
        const auto isDone = [](const auto& texture) { return texture.IsDone(); };
        while (!std::all_of(textures.begin(), textures.end(), isDone)) {
            const double start = WorkedMs();
            engine.RunFrame();
            const double spent = WorkedMs() - start;
            longest = std::max(longest, spent);
            frames += spent > 0.5;
        }
    }
    state.counters["longestFrameMs"] = longest;
    state.counters["busyFrames"] = benchmark::Counter(frames, benchmark::Counter::kAvgIterations);
}
BENCHMARK(Uploads)->Unit(benchmark::kMillisecond);

BENCHMARK_MAIN();
