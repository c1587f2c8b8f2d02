#include "flow/restart/GameSceneStateController.h"

#include "avatar/IAvatarManager.h"
#include "content/assets/IAssetManager.h"
#include "content/data/DataManager.h"
#include "content/data/GameManifest.h"
#include "content/records/InteractiveFictionConfig.h"
#include "content/records/Season.h"
#include "engine/core/Loop.h"
#include "engine/core/Time.h"
#include "flow/restart/SavedRecords.h"
#include "framework/IsBlank.h"
#include "framework/models/Store.h"
#include "platform/ConnectionService.h"
#include "stage/Location.h"
#include "stage/places/SoftPicture.h"
#include "state/database/IDbService.h"
#include "state/economy/IAchievementsService.h"
#include "state/files/ISavePoints.h"
#include "state/flow/GameSceneConfig.h"
#include "state/flow/IDependenciesManager.h"
#include "state/flow/LoadingModel.h"
#include "state/flow/LoadingScreenConfig.h"
#include "state/models/DbModel.h"
#include "state/models/GameStateModel.h"
#include "state/models/GameTransitionModel.h"
#include "state/models/ProgressModel.h"
#include "state/models/ProgressSnapshotsModel.h"
#include "story/models/DialogueModel.h"
#include "story/playing/InkUtils.h"
#include "story/playing/SeasonStory.h"

namespace game {
namespace {

/** The player's game while a scene is played that is forgotten afterwards. */
struct GameBeforeScene {
    struct Content {
        IDbService::State Database;
        ProgressSnapshot Models;
        /** Snapshots of the chapters' beginnings, which `Models` does not have. */
        OrderedMap<std::string, ProgressSnapshot> Beginnings;
        /** The avatars of the catalogue, in the clothes that they wore. */
        Records<Avatar> People;
        std::shared_ptr<void> Hold;
    };
    std::optional<Content> Value;
};

/**
 * Ends when loading ahead has taken long enough: without a connection only what is on the device comes, and that comes
 * soon.
 */
Wait LosePatience(CancellationToken token) {
    return WaitUntil(
        [began = Time::Now(), connection = Locator::Get<ConnectionService>(),
         longest = static_cast<double>(Locator::Get<LoadingScreenConfig>()->MaxLoadingTime)] {
            constexpr double longestAlone = 4;
            return Time::Now() - began > (connection->IsConnected() ? longest : std::min(longest, longestAlone));
        },
        std::move(token));
}

/**
 * Begins to load the picture that the stage will wait for: of the saved place, or for a new story of the default one.
 */
void AskForPlace(const std::string& saved, const CancellationToken& token) {
    const std::string& place = saved.empty() ? Locator::Get<InteractiveFictionConfig>()->DefaultLocationTRN : saved;
    const auto location = Locator::Get<IDataManager>()->GetByTRN<Location>(place);
    if (location) SoftPicture(location->BackgroundTRN, token).Forget();
}

/** On the loading screen, which leaves the rest of its bar to the scene. */
Task<> ShowProgress(Task<size_t> loading, CancellationToken token) {
    constexpr float MOST = 0.8f;
    co_await WaitUntil(
        [&] {
            Model<LoadingModel>().LoadingPercentage = MOST * Locator::Get<IDependenciesManager>()->LoadedPart();
            return loading.IsDone();
        },
        token);
}

/**
 * Begins to make the avatars of all who stand on the saved stage, at the same time: the stage waits for one after the
 * other. False when nobody stands there.
 */
bool DressThoseOnStage(const GameStateModel& state, const CancellationToken& token) {
    const auto avatars = Locator::Get<IAvatarManager>();
    const auto data = Locator::Get<IDataManager>();
    bool isAnybodyThere = false;
    for (const auto& person : state.DisplayedCharacters) {
        const auto character = person.IsOffscreen ? nullptr : data->GetByTRN<Character>(person.CharacterTRN);
        if (!character || !character->HasAvatar()) continue;
        isAnybodyThere = true;
        const auto avatar = avatars->GetAvatar(character->AvatarTRN);
        if (avatar && !avatar->IsDeactivated()) continue;
        avatars->PreloadAvatar(character->AvatarTRN, token, false, false).Forget();
    }
    return isAnybodyThere;
}

}  // namespace

bool GameSceneStateController::NeedsUpdate() {
    const auto& state = Model<GameStateModel>();
    if (state.ContentTimestamp <= Locator::Get<IAssetManager>()->ManifestTimestamp()) return false;
    const auto data = Locator::Get<IDataManager>();
    const auto& progress = Model<ProgressModel>();
    const std::string chapter = progress.CurrentChapterTRN, season = progress.CurrentSeasonTrn,
                      stitch = state.CurrentStitch;
    return !(chapter.empty() || data->ContainsTRN<Chapter>(chapter)) ||
           !(season.empty() || data->ContainsTRN<Season>(season)) ||
           !(stitch.empty() || Locator::Get<IDependenciesManager>()->Knows(stitch));
}

Task<> GameSceneStateController::EnterGameState(std::string globalSceneParam, CancellationToken token) {
    const auto config = Locator::Get<GameSceneConfig>();
    const bool isOneShot = config->GameSceneType() == GameSceneType::OneShotNoSave;
    std::string sceneText = config->SceneText();
    Locator::Get<IAchievementsService>()->SetTracking(!isOneShot);

    Task<size_t> loadingAhead = size_t(0);
    auto& state = Model<GameStateModel>();
    if (isOneShot) {
        Model<GameBeforeScene>().Value = {Locator::Get<IDbService>()->GetDbState(), ProgressSnapshot::Take(),
                                          Model<ProgressSnapshotsModel>().Snapshots,
                                          Locator::Get<IDataManager>()->GetByType<Avatar>(),
                                          Locator::Get<ISavePoints>()->HoldProgress()};
        Model<DialogueConversationsModel>().Inside().Reset();
        state.Reset();
        Model<GameTransitionModel>().Reset();
    } else if (!IsBlank(globalSceneParam)) {
        sceneText = std::move(globalSceneParam);
        const std::string include = "INCLUDE " + Locator::Get<GameManifest>()->InkHeaderTRN;
        if (sceneText.find(include) == std::string::npos) {
            Debug::LogError("Nobody can speak in a story that does not begin with " + include, "Ink");
        }
        config->SetGameSceneType(GameSceneType::Halvard);
    } else {
        state.ReturnFromEnd();
        // An update may have renamed the place. Until the story's next one it is the default one.
        if (!Locator::Get<IDataManager>()->ContainsTRN<Location>(state.CurrentLocationTRN))
            state.CurrentLocationTRN = "";
        AskForPlace(state.CurrentLocationTRN, token);
        if (state.CurrentStitch.Value().empty()) {
            state.CurrentStitch = Locator::Get<InteractiveFictionConfig>()->InitialStitch;
        }
        const bool isGoingOn = DressThoseOnStage(state, token);
        const auto dependencies = Locator::Get<IDependenciesManager>();
        co_await dependencies->LearnSeason(token);
        if (token.IsCancelled()) co_return;
        std::vector<Task<>> either;
        either.push_back(LosePatience(token));
        // Where an update has removed the stitch, too, its pictures come one by one.
        const bool isThere = dependencies->Knows(state.CurrentStitch);
        either.push_back(isThere ? dependencies->ChangeCurrentContextAsync(state.CurrentStitch, true, token)
                                 : Task<>());
        const Task<size_t> loading = AwaitAny(std::move(either));
        // If somebody is on stage already, the others get dressed while these talk.
        if (!isGoingOn) {
            loadingAhead = loading;
            ShowProgress(loading, token).Forget();
        }
        config->SetGameSceneType(GameSceneType::Normal);
    }
    if (token.IsCancelled()) co_return;

    std::shared_ptr<RuntimeScene> scene;
    if (IsBlank(sceneText)) {
        scene = co_await SeasonStory::Get(token);
    } else {
        config->SetSceneText(sceneText);
        co_await InkUtils::LoadGlobalSceneDependencies(sceneText, token);
        if (token.IsCancelled()) co_return;
        scene = co_await InkUtils::GetGlobalScene(token, sceneText);
    }
    co_await loadingAhead.End();
    if (!token.IsCancelled()) config->Scene = scene;
}

void GameSceneStateController::ExitGameState() {
    // The state can be left before anything was put aside.
    const auto before = std::exchange(Model<GameBeforeScene>().Value, std::nullopt);
    if (!before) return;
    Locator::Get<IDbService>()->SetDbState(before->Database);
    Model<DbModel>().Database = before->Database;
    before->Models.Restore();
    Model<ProgressSnapshotsModel>().Snapshots = before->Beginnings;
    Locator::Get<IDataManager>()->UpdateData<Avatar>(before->People);
    SavedRecords::Put();
}

void GameSceneStateController::Forget() { Model<GameBeforeScene>().Value.reset(); }

}  // namespace game
