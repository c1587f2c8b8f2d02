// A catalogue of 60,000 records, 9 MB of JSON, as typed values; beside it, what the parser alone needs for the text.
// And a model of 200 KB on its way to a save file.
#include <benchmark/benchmark.h>

#include <boost/json/parse.hpp>
#include <chrono>

#include "framework/models/Subscribable.h"

using namespace game;

namespace {

enum class Layer { Body, Head, All };
BOOST_DESCRIBE_ENUM(Layer, Body, Head, All)

struct Piece {
    std::string TRN, NameLocKey, SlotTRN;
    std::vector<std::string> Tags;
    int Cost = 0;
    float Scale = 1;
    bool IsVisible = true;
    Layer Part = Layer::Body;
    std::string IconTRN;
};
BOOST_DESCRIBE_STRUCT(Piece, (), (TRN, NameLocKey, SlotTRN, Tags, Cost, Scale, IsVisible, Part, IconTRN))
using Catalogue = OrderedMap<std::string, std::shared_ptr<Piece>>;

// Built on the first call and kept for the rest of the process, so repeated benchmark runs read
// the same text without paying for it again.
const std::string& CatalogueText() {
    static const std::string text = [] {
        Catalogue catalogue;
        for (int i = 0; i < 60'000; ++i) {
            const std::string name = std::to_string(i);
            // The id stands in the key, and TRN, IsVisible, Part and IconTRN keep their defaults.
            // The numbers repeat in cycles: record 100 gets a Cost of 10 and a Scale of 2.5, as
            // 100 % 7 is 2.
            catalogue.Set("trn:p:" + name, std::make_shared<Piece>(Piece{.NameLocKey = "PIECE_" + name,
                                                                         .SlotTRN = "trn:slot:top",
                                                                         .Tags = {"new", "summer"},
                                                                         .Cost = i % 90,
                                                                         .Scale = 0.5f + i % 7}));
        }
        return ToJson(catalogue);
    }();
    return text;
}

/** Reads typed records and plain JSON in turns, so that a busy machine slows both down. */
void ReadTyped(benchmark::State& state) {
    // Fetched before the loop, so that building the catalogue is not part of a measurement.
    const std::string& text = CatalogueText();
    using Seconds = std::chrono::duration<double>;
    // The actions below drop their results before they return, so both times include freeing what
    // was read, not just building it.
    const auto time = [](auto action) {
        const auto start = std::chrono::steady_clock::now();
        action();
        return Seconds(std::chrono::steady_clock::now() - start).count();
    };
    double typed = 0, parsed = 0;
    for (auto _ : state) {
        parsed += time([&] { benchmark::DoNotOptimize(boost::json::parse(text)); });
        const double seconds = time([&] { benchmark::DoNotOptimize(FromJsonText<Catalogue>(text, "catalogue")); });
        typed += seconds;
        // Reports the typed reading alone as the time of this iteration. The plain parse goes into
        // the ratio below and nowhere else.
        state.SetIterationTime(seconds);
    }
    state.counters["bytes"] = text.size();
    // A ratio of the sums over all iterations: 300 ms of typed reading against 200 ms of parsing
    // would give 1.5, and 1 would mean that typed values cost nothing extra.
    state.counters["times the parser"] = typed / parsed;
}
// Manual time is needed because the loop body also runs the plain parse, which the library's own
// clock would count.
BENCHMARK(ReadTyped)->Unit(benchmark::kMillisecond)->UseManualTime();

struct Relation {
    SubscribableValue<std::string> Type{"trn:game:1:data:relationshiptype:friend"};
    SubscribableValue<int> Points{12};
};
BOOST_DESCRIBE_STRUCT(Relation, (), (Type, Points))
struct SaveModel {
    std::vector<std::string> Visited;
    OrderedMap<std::string, int> Stats;
    OrderedMap<std::string, std::shared_ptr<Relation>> Relations;
};
BOOST_DESCRIBE_STRUCT(SaveModel, (), (Visited, Stats, Relations))

void WriteModel(benchmark::State& state) {
    SaveModel model;
    // Every name is distinct, so each round adds one entry to all three containers: a plain
    // string, a number and an object behind a pointer.
    for (int i = 0; i < 1600; ++i) {
        const std::string name = "chapter-3.stitch-" + std::to_string(i);
        model.Visited.push_back(name);
        model.Stats.Set("stat." + name, i);
        model.Relations.Set(name, std::make_shared<Relation>());
    }
    for (auto _ : state) benchmark::DoNotOptimize(ToJson(model));
    // Writes the model once more to learn its size; the loop has ended by then, so this is not
    // timed.
    state.counters["bytes"] = ToJson(model).size();
}
BENCHMARK(WriteModel)->Unit(benchmark::kMicrosecond);

}  // namespace

BENCHMARK_MAIN();
