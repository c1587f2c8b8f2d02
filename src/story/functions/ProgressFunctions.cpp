#include "content/data/DataManager.h"
#include "content/records/Season.h"
#include "engine/core/Loop.h"
#include "framework/Debug.h"
#include "framework/localization/ToLocalized.h"
#include "framework/models/SavedModels.h"
#include "framework/services/ActionRouter.h"
#include "state/flow/GameSceneConfig.h"
#include "state/flow/IGameSceneService.h"
#include "state/models/GameStateModel.h"
#include "state/models/ProgressModel.h"
#include "state/models/ProgressSnapshotsModel.h"
#include "story/functions/FunctionTable.h"
#include "story/playing/SceneLoadingScreenService.h"

namespace game {

namespace {

constexpr auto CHANNEL = "SceneFunctions";

void Tell(const char* event, const std::string& trn) { Locator::Get<IActionRouter>()->Invoke(event, trn); }

/** Throws for an empty TRN, so that the player's progress never points nowhere. */
void Check(const std::string& trn) {
    if (trn.empty()) throw std::runtime_error("The story names a part of the show that does not exist.");
}

/** Logs a part of the show by its name. A part that the catalogue lacks counts all the same. */
template <class T>
void LogPart(const char* what, const std::string& trn) {
    const auto data = Locator::Get<IDataManager>();
    const bool isKnown = data->ContainsTRN<T>(trn);
    if (!isKnown) Debug::LogWarning(Format("{0}: the catalogue has no such part: {1}", what, trn), CHANNEL);
    const std::string name = isKnown ? ToLocalized(data->GetByTRN<T>(trn)->NameLocKey) : trn;
    Debug::Log(Format("{0}[{1}] ({2})", what, name, trn), CHANNEL);
}

/** Adds a part that is not in the list yet. False when there was nothing to add. */
bool Complete(std::vector<std::string>& completed, const std::string& trn) {
    if (trn.empty() || std::find(completed.begin(), completed.end(), trn) != completed.end()) return false;
    completed.push_back(trn);
    return true;
}

const FunctionTable TABLE{
    Queued(
        "SeasonSetExternal", {"season"},
        [](Trn season) {
            Check(season);
            ProgressModel& progress = Model<ProgressModel>();
            if (season == progress.CurrentSeasonTrn) return;
            Complete(progress.CompletedSeasonsTRNs, progress.CurrentSeasonTrn);
            Debug::Log("SeasonSet(" + season + ")", CHANNEL);
            progress.CurrentSeasonTrn = season;
            Tell("StartSeason", season);
        },
        "Missing arguments."),
    Queued(
        "EpisodeSetExternal", {"episode"},
        [](Trn episode) {
            Check(episode);
            ProgressModel& progress = Model<ProgressModel>();
            if (episode == progress.CurrentEpisodeTRN.Value()) return;
            Complete(progress.CompletedEpisodeTRNs, progress.CurrentEpisodeTRN);
            LogPart<Episode>("EpisodeSet", episode);
            progress.CurrentEpisodeTRN = episode;
            Tell("StartEpisode", episode);
        },
        "Missing arguments."),
    Queued(
        "ChapterSetExternal", {"chapter"},
        [](Trn chapter, CancellationToken token) -> Task<> {
            Check(chapter);
            ProgressModel& progress = Model<ProgressModel>();
            const std::string before = progress.CurrentChapterTRN;
            if (chapter == before) co_return;
            const size_t completed = progress.CompletedChapterTRNs.size();
            LogPart<Chapter>("ChapterSet", chapter);
            progress.MoveToChapter(chapter);
            if (progress.CompletedChapterTRNs.size() > completed) Tell("CompleteChapter", before);
            Tell("StartChapter", chapter);

            GameStateModel& state = Model<GameStateModel>();
            state.ForceFlush.ForceValueChange(true);
            co_await WaitUntil([&state] { return !state.ForceFlush; }, token);
        },
        "Missing arguments."),
    Queued(
        "CheckpointSaveExternal", {"checkpointId"},
        [](std::string id, CancellationToken token) -> Task<> {
            // A scene that is played once and forgotten leaves no checkpoint.
            if (Locator::Get<GameSceneConfig>()->GameSceneType() == GameSceneType::OneShotNoSave) co_return;
            auto& snapshots = Model<ProgressSnapshotsModel>().Snapshots;
            if (snapshots.Contains(id))
                Debug::LogWarning("Checkpoint with id " + id + " already exists. Overwriting it...", CHANNEL);
            snapshots.Set(id, ProgressSnapshot::Take());
            co_await Locator::Get<IModelFileHandler<ProgressSnapshotsModel>>()->SaveModel(token);
            Debug::Log("Saved checkpoint with id '" + id + "'", CHANNEL);
        },
        "Missing arguments."),
    Queued("ReachedComingSoonContentExternal", {},
           [](CancellationToken token) -> Task<> {
               Model<ProgressModel>().IsComingSoonContentReached = true;
               co_await Locator::Get<IModelFileHandler<ProgressModel>>()->SaveModel(token);
               Debug::Log("Reached coming soon content.", "Ink");
           }),

    // The loading screen and the way to the menu go on by themselves, while the story's next functions run.
    Queued(
        "LoadingScreenToggleExternal", {"state"},
        [](bool isOpen, CancellationToken token) {
            const auto cover = Locator::Get<SceneLoadingScreenService>();
            (isOpen ? cover->OpenLoadingScreen(std::move(token)) : cover->CloseLoadingScreen(std::move(token)))
                .Forget();
        },
        "The LoadingScreenToggleSceneFunction requires at least 1 argument."),
    Queued("MainMenuTransitionExternal", {},
           [] {
               if (const auto game = IGameSceneService::Running()) game->Exit(GameTriggers::GoToMenu);
           }),
};

}  // namespace

}  // namespace game
