// What a page of 2,000 characters costs, as how often it would fit into a frame of 1/60 second.

#include <benchmark/benchmark.h>

#include <chrono>
#include <functional>
#include <optional>

#include "engine/text/FontLibrary.h"
#include "engine/text/GlyphAtlas.h"
#include "engine/text/TextLayout.h"

using namespace engine;

namespace {

struct Language {
    const char* Name;
    const char* Sentence;
};
constexpr Language LANGUAGES[] = {
    {"en", "The last <b>ferry</b> leaves at a quarter to eight, and nobody will wait for us. "},
    {"ar", "تغادر العبّارة الأخيرة في الساعة السابعة ولن ينتظرنا <b>أحد</b> هناك. "},
    {"hi", "आख़िरी नाव सात बजे निकलती है, और कोई हमारी <b>प्रतीक्षा</b> नहीं करेगा। "},
    {"ja", "「最後の船は七時四十五分に出るよ」と彼女は言った。<b>急いで！</b>"},
};

FontLibrary& Fonts() {
    static FontLibrary fonts;
    return fonts;
}

/** Two texts of 2,000 characters, so that each can replace the other. */
std::string Page(const Language& language, char first) {
    std::string text(1, first);
    TextLayout layout(Fonts());
    while (true) {
        layout.SetText(text);
        if (layout.VisibleCount() >= 2000) return text.substr(0, layout.ByteAt(2000));
        text += language.Sentence;
    }
}

TextLayout LayoutFor(const Language& language) {
    TextLayout layout(Fonts());
    TextStyle style;
    style.Language = language.Name;
    layout.SetStyle(style);
    layout.SetBox({800, 100000});
    return layout;
}

void RunAndCount(benchmark::State& state, const std::function<const std::vector<TextQuad>&()>& run) {
    const auto start = std::chrono::steady_clock::now();
    for (auto _ : state) benchmark::DoNotOptimize(run().data());
    const std::chrono::duration<double> time = std::chrono::steady_clock::now() - start;
    state.counters["per_frame"] = double(state.iterations()) / time.count() / 60;
}

/** A new text each time. Its letters are in the atlas already. */
void NewPage(benchmark::State& state, const Language& language) {
    const std::string pages[] = {Page(language, '1'), Page(language, '2')};
    GlyphAtlas atlas;
    TextLayout layout = LayoutFor(language);
    size_t turn = 0;
    for (const std::string& page : pages) {
        layout.SetText(page);
        layout.Quads(atlas, 1);
    }
    RunAndCount(
        state, [&]() -> auto& {
            layout.SetText(pages[turn++ % 2]);
            return layout.Quads(atlas, 1);
        });
}

/** A new text each time, with an empty atlas: every letter is drawn anew. */
void NewPageAndLetters(benchmark::State& state, const Language& language) {
    const std::string page = Page(language, '1');
    std::optional<GlyphAtlas> atlas;
    TextLayout layout = LayoutFor(language);
    RunAndCount(
        state, [&]() -> auto& {
            atlas.emplace();
            layout.SetText("");
            layout.SetText(page);
            return layout.Quads(*atlas, 1);
        });
}

/** The typewriter's step. */
void MoveLimit(benchmark::State& state, const Language& language) {
    GlyphAtlas atlas;
    TextLayout layout = LayoutFor(language);
    layout.SetText(Page(language, '1'));
    int limit = 0;
    RunAndCount(
        state, [&]() -> auto& {
            layout.SetVisibleLimit(1000 + limit++ % 1000);
            return layout.Quads(atlas, 1);
        });
}

}  // namespace

int main(int count, char** arguments) {
    for (const Language& language : LANGUAGES) {
        const auto add = [&](const char* name, void (*run)(benchmark::State&, const Language&)) {
            benchmark::RegisterBenchmark((std::string(name) + "/" + language.Name).c_str(), run, language)
                ->Unit(benchmark::kMicrosecond);
        };
        add("NewPage", NewPage);
        add("NewPageAndLetters", NewPageAndLetters);
        add("MoveLimit", MoveLimit);
    }
    benchmark::Initialize(&count, arguments);
    benchmark::RunSpecifiedBenchmarks();
}
