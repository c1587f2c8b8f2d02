#include "story/playing/SeasonStory.h"

#include <set>

#include "content/data/DataManager.h"
#include "content/data/GameManifest.h"
#include "content/records/Season.h"
#include "framework/models/Store.h"
#include "state/flow/IDependenciesManager.h"
#include "state/models/GameStateModel.h"
#include "state/models/ProgressModel.h"
#include "story/playing/InkUtils.h"

namespace game {
namespace {

std::string RootOf(const std::string& seasonTRN) {
    const auto season = seasonTRN.empty() ? nullptr : Locator::Get<IDataManager>()->GetByTRN<Season>(seasonTRN);
    return season && !season->InkTRN.empty() ? season->InkTRN : Locator::Get<GameManifest>()->GlobalInkTRN;
}

std::string FirstSeason() {
    const auto seasons = Locator::Get<IDataManager>()->GetByType<Season>();
    return seasons.IsEmpty() ? "" : seasons.begin()->first;
}

/** Empty for the first one. */
std::string SeasonBefore(const std::string& seasonTRN) {
    std::string before;
    for (const auto& [trn, season] : Locator::Get<IDataManager>()->GetByType<Season>()) {
        if (trn == seasonTRN) return before;
        before = trn;
    }
    return {};
}

Task<std::shared_ptr<RuntimeScene>> Compile(std::string seasonTRN, CancellationToken token) {
    const std::string text = co_await InkUtils::LoadRootText(RootOf(seasonTRN), token);
    if (token.IsCancelled()) co_return nullptr;
    co_await InkUtils::LoadGlobalSceneDependencies(text, token);
    const auto scene = co_await InkUtils::GetGlobalScene(token, text);
    if (scene) scene->SeasonTRN = seasonTRN;
    co_return scene;
}

bool KnowsPlaceOf(const RuntimeScene& scene, const std::string& state) {
    try {
        return !scene.IsFallback && scene.Story()->KnowsPlaceOf(state);
    } catch (const ink::Error&) {
        return false;
    }
}

}  // namespace

Task<std::shared_ptr<RuntimeScene>> SeasonStory::Get(CancellationToken token) {
    const std::string state = Model<GameStateModel>().CurrentStoryState;
    const std::string season = Model<ProgressModel>().CurrentSeasonTrn;
    const std::string storySeason = Model<GameStateModel>().StorySeasonTRN;
    if (!storySeason.empty()) co_return co_await Compile(storySeason, token);
    // Saves of older builds have no StorySeasonTRN. The state may belong to the story of the season before: a season's
    // first line is a step that begins there.
    const std::string before = SeasonBefore(season);
    if (!state.empty() && !before.empty() && RootOf(before) != RootOf(season)) {
        const auto scene = co_await Compile(before, token);
        if (token.IsCancelled()) co_return nullptr;
        if (KnowsPlaceOf(*scene, state)) {
            Model<GameStateModel>().StorySeasonTRN = before;
            co_await Locator::Get<IDependenciesManager>()->LearnSeason(token);
            co_return scene;
        }
    }
    co_return co_await Compile(state.empty() || season.empty() ? FirstSeason() : season, token);
}

std::string SeasonStory::SeasonOf(const RuntimeScene& scene) {
    if (!scene.SeasonTRN) return {};
    const std::string season = Model<ProgressModel>().CurrentSeasonTrn;
    return !season.empty() && RootOf(season) == RootOf(*scene.SeasonTRN) ? season : *scene.SeasonTRN;
}

std::vector<std::string> SeasonStory::OthersThan(const RuntimeScene& scene) {
    std::vector<std::string> others;
    if (!scene.SeasonTRN) return others;
    std::set<std::string> known{RootOf(*scene.SeasonTRN)};
    for (const auto& [trn, season] : Locator::Get<IDataManager>()->GetByType<Season>()) {
        if (known.insert(RootOf(trn)).second) others.push_back(trn);
    }
    return others;
}

Task<std::shared_ptr<RuntimeScene>> SeasonStory::GetNext(std::shared_ptr<RuntimeScene> scene, CancellationToken token) {
    const std::string season = Model<ProgressModel>().CurrentSeasonTrn;
    if (!scene->SeasonTRN || RootOf(season) == RootOf(*scene->SeasonTRN)) co_return nullptr;
    co_await Locator::Get<IDependenciesManager>()->LearnSeason(token);
    if (token.IsCancelled()) co_return nullptr;
    const auto next = co_await Compile(season, token);
    if (token.IsCancelled() || next->IsFallback) co_return next;
    next->Story()->Follow(scene->CurrentState());
    // The model holds choices from the beginning of the story that is played.
    Model<GameStateModel>().SelectedChoices.clear();
    co_return next;
}

}  // namespace game
