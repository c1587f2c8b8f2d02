#include "ui/menu/interstitials/Interstitial.h"

#include "content/assets/ContentPicture.h"
#include "content/records/InteractiveFictionConfig.h"
#include "flow/WelcomeInterstitialService.h"
#include "flow/restart/RestartBehindDialog.h"
#include "framework/localization/ToLocalized.h"
#include "framework/models/Store.h"
#include "framework/services/ActionRouter.h"
#include "framework/ui/navigation/NavigationService.h"
#include "stage/places/SoftPicture.h"
#include "state/flow/GameSceneConfig.h"
#include "state/flow/GameStates.h"
#include "ui/game/common/ScreenSound.h"
#include "ui/menu/home/CharacterCastPanel.h"
#include "ui/menu/main/TabRow.h"

namespace game {

REGISTER_COMPONENT(WelcomeInterstitialView)
REGISTER_COMPONENT(EndInterstitialView)

// ---- Interstitial

void Interstitial::OnCreate() {
    connections_ += closeButton->Clicked.Subscribe([this] {
        CloseScreen();
        const auto service = Locator::Get<NavigationService<>>();
        for (const auto id : {SelectableIds::HomeTabMainButton, SelectableIds::MainMenuNavBar}) {
            const auto item = service->GetNavItem(id);
            if (item && item->Selectable() && item->Selectable()->IsUsable()) return item->Select();
        }
    });
}

void Interstitial::OnDestroy() { connections_.Clear(); }

void Interstitial::CloseScreen() { Locator::Get<IScreenManager>()->Leave(Name()); }

Task<> Interstitial::Show(CancellationToken token) {
    closeButton->Select();
    if (popUpTweener) Appear(token).Forget();
    return {};
}

Task<> Interstitial::Appear(CancellationToken token) {
    const auto screens = Locator::Get<IScreenManager>();
    const CancellationToken lifetime = Lifetime();
    // Invisible until the loading screen is gone.
    if (auto* const group = Object().Get<CanvasGroup>()) group->Alpha = 0;
    co_await WaitUntil([=] { return !screens->IsScreenOpened(UIConstants::LOADING_SCREEN_ID); }, lifetime);
    if (lifetime.IsCancelled()) co_return;
    ScreenSound::Play(sound);
    co_await popUpTweener->Appear(token);
}

Task<> Interstitial::Close(CancellationToken token) {
    LetGo(image);
    if (popUpTweener) co_await popUpTweener->Leave(token);
}

// ---- WelcomeInterstitialView

void WelcomeInterstitialView::OnCreate() {
    Interstitial::OnCreate();
    const auto data = Model<WelcomeInterstitialModel>().Data;
    if (!data) return CloseScreen();
    textInfo->Text = ToLocalized(data->Content);
    ShowPicture(image, data->ImageTRN).Forget();
    Locator::Get<WelcomeInterstitialService>()->MarkAsSeen(*data).Forget();
}

// ---- EndInterstitialView

void EndInterstitialView::OnCreate() {
    Interstitial::OnCreate();
    ShowPicture(image, Locator::Get<InteractiveFictionConfig>()->EndInterstitialImageTRN).Forget();
    connections_ += replayButton->Clicked.Subscribe([this] {
        replayButton->Interactable = false;
        ReplayStory(replayButton).Forget();
    });
}

Task<> EndInterstitialView::ReplayStory(Ref<Button> button) {
    // Told before the restart, so that listeners still see the story that is over.
    Locator::Get<IActionRouter>()->Invoke("ReplayStoryEOG");
    const bool isAtBeginning = co_await RestartBehindDialog("ReplayStoryTitle", "ReplayStoryContent");
    if (!isAtBeginning) {
        if (button) button->Interactable = true;
        co_return;
    }
    const auto config = Locator::Get<GameSceneConfig>();
    config->SetSceneText({});
    config->SetGameSceneType(GameSceneType::Normal);
    Locator::Get<IGameFSM>()->SetTrigger(GameTriggers::Play);
}

}  // namespace game
