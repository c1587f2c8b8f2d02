// What a frame costs on a canvas of 500 rows, 2,000 elements: in time, and in elements placed and painted.
#include <benchmark/benchmark.h>

#include "engine/core/Screen.h"
#include "engine/draw/Display.h"
#include "engine/draw/Renderer.h"
#include "engine/scene/Engine.h"
#include "engine/scene/Template.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"

using namespace engine;

namespace {

constexpr int rows = 500;

// Builds the page that the benchmarks share in form but not in instance: each run makes its own,
// so changes from one do not carry over into another.
struct ListPage {
    ListPage() {
        Screen::Set({720, 1280});
        Page = Instantiate(Assets::Add(std::make_unique<Template>(ParseJson(R"({
            "name": "Page", "components": {"Canvas": {}}, "children": [{
                "name": "List",
                "components": {"Element": {"Anchor": "Stretch", "Size": 0}, "RectMask": {}, "ScrollView": {"Content": "Rows"}},
                "children": [{
                    "name": "Rows",
                    "components": {"Element": {"Anchor": "StretchTop", "Pivot": [0.5, 1], "Size": 0}, "SizeToContent": {}, "Column": {"Spacing": 8}}
                }]}]})",
                                                                            "page"))));
        const auto row = Assets::Add(std::make_unique<Template>(ParseJson(R"({
            "name": "Row", "components": {"Element": {}, "Image": {"Color": "#332255"}, "LayoutItem": {"PreferredSize": [-1, 90]}}, "children": [
                {"name": "Face", "components": {"Element": {"Anchor": "Left", "Size": 70}, "Image": {}}},
                {"name": "Name", "components": {"Element": {"Anchor": "Stretch", "Size": 0}, "Label": {"Text": "Somebody", "Size": 28}}}
            ]})",
                                                                          "row")));
        // Rows are 90 high with gaps of 8, so 500 of them take 45,000 + 3,992 = 48,992, far more
        // than the 1280 of the screen; most lie outside the mask.
        for (int i = 0; i < rows; ++i) {
            Labels.push_back(Instantiate(row, Page->Find("List/Rows"))->Find("Name")->Get<Label>());
        }
        // Everything new is laid out and painted in the first frames.
        for (int i = 0; i < 3; ++i) RunFrame();
    }

    void RunFrame() {
        World.RunFrame();
        Window->GetRenderer().DrawScreen();
    }

    /** Runs a frame after each change. */
    template <class Action>
    void Measure(benchmark::State& state, Action change) {
        // Both counts are running totals. Taking them here leaves the building of the page out of
        // the result.
        const int64_t placed = Layout::PlacedCount(), painted = Canvas::PaintCount();
        for (auto _ : state) {
            // The change is timed together with its frame, so it should cost little itself.
            change();
            RunFrame();
        }
        const auto add = [&](const char* name, int64_t count) {
            // Divides the total by the number of iterations, so the counters read as elements per
            // frame.
            state.counters[name] = benchmark::Counter(static_cast<double>(count), benchmark::Counter::kAvgIterations);
        };
        add("placed", Layout::PlacedCount() - placed);
        add("painted", Canvas::PaintCount() - painted);
    }

    // Members are built in this order, before the constructor's body, and destroyed in reverse:
    // the display is there before the engine and outlives it.
    const std::unique_ptr<Display> Window = Display::OpenHidden(720, 1280);
    Engine World{0.016};
    SceneObject* Page = nullptr;
    std::vector<Label*> Labels;
};

void Idle(benchmark::State& state) {
    // The temporary page lives until the end of this statement, and so through the whole
    // measurement.
    ListPage().Measure(state, [] {});
}
BENCHMARK(Idle)->Unit(benchmark::kMicrosecond);

void OneTextChanges(benchmark::State& state) {
    ListPage page;
    int count = 0;
    // The rising number makes each text differ from the last, so no iteration sets an equal one.
    // The fourth row is near the start of the list.
    page.Measure(state, [&] { page.Labels[3]->Text = std::to_string(++count); });
}
BENCHMARK(OneTextChanges)->Unit(benchmark::kMicrosecond);

void Scrolling(benchmark::State& state) {
    ListPage page;
    auto* const list = page.Page->Find("List")->Get<ScrollView>();
    float place = 1;
    page.Measure(state, [&] {
        // Goes down by a thousandth a frame and returns to 1 near the end, after some 990 frames,
        // so the list moves in each iteration however many there are.
        place = place > 0.01f ? place - 0.001f : 1;
        list->SetNormalizedPosition({0, place});
    });
}
BENCHMARK(Scrolling)->Unit(benchmark::kMicrosecond);

}  // namespace

BENCHMARK_MAIN();
