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

Task<std::shared_ptr<RuntimeScene>> Compile(std::string seasonTRN, CancellationToken token) {
    const std::string text = co_await InkUtils::LoadRootText(RootOf(seasonTRN), token);
    if (token.IsCancelled()) co_return nullptr;
    co_await InkUtils::LoadGlobalSceneDependencies(text, token);
    const auto scene = co_await InkUtils::GetGlobalScene(token, text);
    if (scene) scene->SeasonTRN = seasonTRN;
    co_return scene;
}

}  // namespace

Task<std::shared_ptr<RuntimeScene>> SeasonStory::Get(CancellationToken token) {
    const std::string season = Model<GameStateModel>().StorySeasonTRN;
    return Compile(season.empty() ? FirstSeason() : season, token);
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
