#include "avatar/IAvatarManager.h"
#include "flow/IReplayChapterService.h"
#include "flow/SavedRecords.h"
#include "flow/loading/LoadingScreen.h"
#include "framework/ActionRouter.h"
#include "framework/Store.h"
#include "framework/ui/ModalService.h"
#include "state/files/ISavePoints.h"
#include "state/flow/GameSceneConfig.h"
#include "state/flow/GameStates.h"
#include "state/models/ProgressSnapshotsModel.h"

namespace game {

class ReplayChapterService : public IReplayChapterService, public std::enable_shared_from_this<ReplayChapterService> {
  public:
    bool CanReplayChapter(const Chapter& chapter) const override {
        return Model<ProgressSnapshotsModel>().Snapshots.Contains(chapter.TRN);
    }
    Task<> ReplayChapter(Chapter chapter, CancellationToken token) override;

  private:
    static Task<> Restore(ProgressSnapshot snapshot);
};

Task<> ReplayChapterService::ReplayChapter(Chapter chapter, CancellationToken token) {
    if (!CanReplayChapter(chapter)) co_return;
    co_await LoadingScreen::Show(token);
    if (token.IsCancelled()) co_return;
    // What has begun is done to its end: half a game is none.
    const Task<> restoring = Restore(Model<ProgressSnapshotsModel>().Snapshots.At(chapter.TRN));
    co_await restoring.End();
    try {
        restoring.Result();
        Locator::Get<GameSceneConfig>()->SetSceneText({});
        Locator::Get<GameSceneConfig>()->SetGameSceneType(GameSceneType::Normal);
        Locator::Get<IActionRouter>()->Invoke("ReplayChapter", chapter);
        Locator::Get<IGameFSM>()->SetTrigger(GameTriggers::Play);
        co_return;
    } catch (const std::exception& e) {
        Debug::LogException(e, DebugChannels::APP_LIFE_CYCLE);
        Locator::Get<IModalService>()->ShowNotification("ErrorHandlerTitle", "ErrorHandlerDescription", "Ok");
    }
    co_await LoadingScreen::Close({});
}

Task<> ReplayChapterService::Restore(ProgressSnapshot snapshot) {
    co_await SavedRecords::ReloadContent({});
    Locator::Get<IAvatarManager>()->DestroyAllAvatars();
    snapshot.Restore();
    SavedRecords::Put();
    co_await Locator::Get<ISavePoints>()->Save();
    co_await SavedRecords::TakePictures({});
}

using ReplayChapterServiceInitializer = ServiceModule<IReplayChapterService, ReplayChapterService>;
REGISTER_COMPONENT(ReplayChapterServiceInitializer)

}  // namespace game
