#include "flow/loading/LoadingScreen.h"
#include "flow/restart/GameSceneStateController.h"
#include "flow/restart/SavedRecords.h"
#include "framework/models/Store.h"
#include "framework/services/ActionRouter.h"
#include "framework/ui/ModalService.h"
#include "platform/IUserAuthenticationService.h"
#include "state/files/ISavePoints.h"
#include "state/flow/GameSceneConfig.h"
#include "state/flow/GameStates.h"
#include "state/flow/IGameSceneService.h"
#include "state/flow/IReplayChapterService.h"
#include "state/models/ProgressSnapshotsModel.h"

namespace game {

class ReplayChapterService : public IReplayChapterService, public std::enable_shared_from_this<ReplayChapterService> {
  public:
    bool CanReplayChapter(const Chapter& chapter) const override {
        return Model<ProgressSnapshotsModel>().Snapshots.Contains(chapter.TRN);
    }
    Task<> ReplayChapter(Chapter chapter, CancellationToken token) override;

  private:
    /** Does nothing when somebody else than `player` has signed in: the game is theirs. */
    static Task<> Restore(ProgressSnapshot snapshot, std::string player);
};

Task<> ReplayChapterService::ReplayChapter(Chapter chapter, CancellationToken token) {
    if (!CanReplayChapter(chapter)) co_return;
    const auto users = Locator::Get<IUserAuthenticationService>();
    const std::string player = users->ProfileID();
    const ProgressSnapshot snapshot = Model<ProgressSnapshotsModel>().Snapshots.At(chapter.TRN);
    co_await LoadingScreen::Show(token);
    if (token.IsCancelled() || users->ProfileID() != player) co_return;
    const auto game = IGameSceneService::Running();
    if (game) {
        // The story that runs must not save into the chapter's game.
        game->Abandon();
        GameSceneStateController::ExitGameState();
    }
    // Not cancelled once it has begun: half a restored game is none.
    const Task<> restoring = Restore(snapshot, player);
    co_await restoring.End();
    // Another player has signed in, and the loading screen belongs to their game.
    if (users->ProfileID() != player) co_return;
    try {
        restoring.Result();
        Locator::Get<GameSceneConfig>()->SetSceneText({});
        Locator::Get<GameSceneConfig>()->SetGameSceneType(GameSceneType::Normal);
        Locator::Get<IActionRouter>()->Invoke("ReplayChapter", chapter);
        Locator::Get<IGameFSM>()->SetTrigger(game ? GameTriggers::Restart : GameTriggers::Play);
        co_return;
    } catch (const std::exception& e) {
        Debug::LogException(e, DebugChannels::APP_LIFE_CYCLE);
        Locator::Get<IModalService>()->ShowNotification("ErrorHandlerTitle", "ErrorHandlerDescription", "Ok");
    }
    if (game) co_return Locator::Get<IGameFSM>()->SetTrigger(GameTriggers::GoToMenu);
    co_await LoadingScreen::Close({});
}

Task<> ReplayChapterService::Restore(ProgressSnapshot snapshot, std::string player) {
    const auto users = Locator::Get<IUserAuthenticationService>();
    if (users->ProfileID() != player) co_return;
    snapshot = co_await ProgressSnapshot::Read(snapshot);
    co_await SavedRecords::ReloadContent({});
    if (users->ProfileID() != player) co_return;
    snapshot.Restore();
    SavedRecords::Put();
    co_await Locator::Get<ISavePoints>()->Save();
    co_await SavedRecords::TakePictures({});
}

using ReplayChapterServiceInitializer = ServiceModule<IReplayChapterService, ReplayChapterService>;
REGISTER_COMPONENT(ReplayChapterServiceInitializer)

}  // namespace game
