#include "ui/game/end/EndView.h"

#include "avatar/model/FindRecord.h"
#include "engine/core/Until.h"
#include "framework/Fsm.h"
#include "framework/models/Store.h"
#include "framework/ui/ModalService.h"
#include "framework/ui/ScreenManager.h"
#include "state/database/IDbService.h"
#include "state/flow/GameStates.h"
#include "state/flow/IRestartService.h"
#include "state/models/UserModel.h"

namespace game {

REGISTER_COMPONENT(EndView)
REGISTER_COMPONENT(LastPhoto)

// ---- EndPresenter

void EndPresenter::Init(IEndView& view) {
    connections_ += view.OnClickHomeButton.Subscribe([this] {
        if (!std::exchange(isLeaving_, true)) Locator::Get<IGameFSM>()->SetTrigger(GameTriggers::GoToMenu);
    });
    connections_ += view.OnClickRestartButton.Subscribe([this] {
        if (!std::exchange(isLeaving_, true)) ReplayStory(cancellationTokenSource_.Renew()).Forget();
    });
}

void EndPresenter::Shutdown() {
    cancellationTokenSource_.Cancel();
    connections_.Clear();
}

Task<> EndPresenter::ReplayStory(CancellationToken token) {
    try {
        const auto screenManager = Locator::Get<IScreenManager>();
        if (!screenManager->IsScreenOpened(ScreenId::LOADING_SCREEN_ID)) {
            co_await screenManager->ShowScreen(ScreenId::LOADING_SCREEN_ID, token);
        }
        if (token.IsCancelled()) co_return;
        co_await Locator::Get<IRestartService>()->Restart(token, false, false);
        if (!token.IsCancelled()) Locator::Get<IGameFSM>()->SetTrigger(GameTriggers::Restart);
        co_return;
    } catch (const OperationCancelled&) {
        // Somebody else has signed in, and this screen is gone.
        co_return;
    } catch (const std::exception& error) {
        Debug::LogException("The story cannot begin again", DebugChannels::APP_LIFE_CYCLE, error);
    }
    // This screen is behind the loading screen, so the player is taken to the menu.
    Locator::Get<IModalService>()->ShowNotification("ErrorHandlerTitle", "ErrorHandlerDescription", "Ok");
    Locator::Get<IGameFSM>()->SetTrigger(GameTriggers::GoToMenu);
}

// ---- LastPhoto

void LastPhoto::OnCreate() {
    const auto story = Locator::Get<IDbService>();
    const auto place = story->Load<std::string>(pictureKey), with = story->Load<std::string>(companionKey);
    if (place.empty()) return;
    standIn->SetActive(false);
    picture->Object().SetActive(true);
    picture->Show(place).Forget();
    player->Show(Model<UserModel>().PlayerCharacter->TRN).Forget();
    if (FindRecord<Character>(with)) companion->Show(with).Forget();
}

// ---- EndView

void EndView::OnCreate() {
    presenter_ = std::make_shared<EndPresenter>();
    presenter_->Init(*this);
    connections_ += homeButton->Clicked.Subscribe([this] { OnClickHomeButton.Notify(); });
    connections_ += restartButton->Clicked.Subscribe([this] { OnClickRestartButton.Notify(); });
    if (goStraightToHome || goStraightToRestart) GoStraight().Forget();
}

/** Waits for a frame, since a scene cannot be left from inside its own start. */
Task<> EndView::GoStraight() {
    co_await Until(WaitFrame(), Lifetime());
    goStraightToHome ? OnClickHomeButton.Notify() : OnClickRestartButton.Notify();
}

void EndView::OnDestroy() {
    connections_.Clear();
    presenter_->Shutdown();
}

Task<> EndView::Show(CancellationToken token) {
    canvasGroup->Alpha = 0;
    if (goStraightToHome || goStraightToRestart) co_return;
    Object().SetActive(true);
    restartButton->Select();
    co_await fader->FadeIn(token);
}

}  // namespace game
