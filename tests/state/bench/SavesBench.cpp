#include <benchmark/benchmark.h>
#include <time.h>

#include "../Player.h"
#include "state/models/BadgeModel.h"
#include "state/models/DbModel.h"
#include "state/models/GameStateModel.h"
#include "state/models/ProgressModel.h"
#include "state/models/ProgressSnapshotsModel.h"

using namespace game;

namespace {

/** A finished season: about 300 KB in all files. */
void PlayTheSeason() {
    auto& database = Model<DbModel>().Database;
    for (int i = 0; i < 400; ++i) database.Set("inventory.items.trn:game:1:data:item:thing-" + std::to_string(i), "1");
    auto& state = Model<GameStateModel>();
    std::string story = "{\"flows\":{\"DEFAULT\":{\"callstack\":{\"threads\":[";
    while (story.size() < 30000) story += "{\"cPath\":\"chapter.knot.0\",\"idx\":12,\"exp\":false,\"type\":0},";
    state.CurrentStoryState = story;
    for (int i = 0; i < 30; ++i) {
        state.DialogueHistoryList.push_back({"trn:game:1:data:character:mia", std::string(120, 'a')});
        state.TagsHistory.push_back({{"speaker", "mia"}, {"mood", "happy"}});
    }
    for (int i = 0; i < 20; ++i) state.CurrentActors.Set("actor-" + std::to_string(i), {.TemplateId = "lamp"});
    state.GoOn(story);
    for (int chapter = 0; chapter < 5; ++chapter) {
        const std::string trn = "trn:game:1:data:chapter:" + std::to_string(chapter);
        Model<ProgressModel>().MoveToChapter(trn);
        GameStateModel atStart;
        atStart.CurrentStoryState = story.substr(0, 20000);
        Model<ProgressSnapshotsModel>().Snapshots.Set(trn, {{{"GameStateModel", ToJson(atStart)}}});
    }
}

double ThreadSeconds() {
    timespec now;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
    return now.tv_sec + now.tv_nsec * 1e-9;
}

struct Finished {
    Finished() {
        Debug::Configure({.LogType = LogType::Exception});
        Device = std::make_unique<PlayersDevice>(PlayersDevice::Options{.Data = Folder});
        PlayTheSeason();
        Device->Save();
        size_t size = 0;
        for (const auto& file : std::filesystem::directory_iterator(Folder / "local_replica/anna")) {
            size += file.file_size();
        }
        Kilobytes = size / 1000.0;
    }
    ~Finished() {
        Device.reset();
        std::filesystem::remove_all(Folder);
    }
    const std::filesystem::path Folder = std::filesystem::temp_directory_path() / "saves-bench";
    std::unique_ptr<PlayersDevice> Device;
    double Kilobytes = 0;
};

/** What the main thread has to do for a save point, from the request to its end. */
void SavePointOnMainThread(benchmark::State& run) {
    Finished game;
    const bool hasChanged = run.range(0);
    int line = 0;
    for (auto _ : run) {
        if (hasChanged) {
            Model<GameStateModel>().CurrentPathString = std::to_string(++line);
            Model<DbModel>().Database.Set("line", std::to_string(line));
        }
        const double start = ThreadSeconds();
        game.Device->Wait(game.Device->Saves->Save({}), std::chrono::milliseconds(5));
        run.SetIterationTime(ThreadSeconds() - start);
    }
    run.counters["KB"] = game.Kilobytes;
}
BENCHMARK(SavePointOnMainThread)->ArgName("changed")->Arg(1)->Arg(0)->UseManualTime()->Unit(benchmark::kMillisecond);

void LoadAll(benchmark::State& run) {
    Finished game;
    for (auto _ : run) game.Device->Wait(game.Device->Saves->Load({}));
    run.counters["KB"] = game.Kilobytes;
}
BENCHMARK(LoadAll)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace

BENCHMARK_MAIN();
