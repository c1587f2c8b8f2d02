#include "ui/menu/settings/SettingsPopup.h"

#include "framework/ui/ModalService.h"
#include "ui/menu/settings/SettingsTabView.h"

namespace game {

REGISTER_COMPONENT(SettingsPopupView)
REGISTER_COMPONENT(OpenSettingsButton)
REGISTER_COMPONENT(OpenProfileButton)

Task<> SettingsPresenter::Start(ISettingsPopupView& view, CancellationToken token) {
    // Not awaited yet, so that the player can leave before everything has appeared.
    const Task<> showing = screenManager_->ShowScreen(ScreenId::SETTINGS_TAB, view.TabsParent(), token);
    connections_ +=
        view.OnClickBackButton.Subscribe([screens = screenManager_] { screens->Leave(ScreenId::SETTINGS_POPUP); });
    co_await showing;
}

void SettingsPresenter::Shutdown() {
    cancellationTokenSource_.Cancel();
    connections_.Clear();
}

void SettingsPopupView::OnCreate() {
    selectedBefore_ = Selectable::Current();
    presenter_->Init(*this);
    if (backButton) pressing_ = backButton->Clicked.Subscribe([this] { OnClickBackButton.Notify(); });
}

void SettingsPopupView::OnDestroy() {
    presenter_->Shutdown();
    if (selectedBefore_) selectedBefore_->Select();
}

Task<> SettingsPopupView::Close(CancellationToken token) {
    const auto screenManager = Locator::Get<IScreenManager>();
    std::vector<Task<>> closing;
    if (screenManager->IsScreenOpened(ScreenId::SETTINGS_TAB))
        closing.push_back(screenManager->CloseScreen(ScreenId::SETTINGS_TAB, token));
    closing.push_back(fader->FadeOut(token));
    return AwaitAll(std::move(closing));
}

void OpenSettingsButton::OnCreate() {
    pressing_ = Object().Need<Button>().Clicked.Subscribe([] {
        const auto screenManager = Locator::Get<IScreenManager>();
        if (!screenManager->IsScreenOpened(ScreenId::SETTINGS_POPUP))
            screenManager->ShowScreen(ScreenId::SETTINGS_POPUP).Forget();
    });
}

void OpenSettingsButton::OnDestroy() { Locator::Get<IScreenManager>()->Leave(ScreenId::SETTINGS_POPUP); }

void OpenProfileButton::OnCreate() {
    pressing_ = Object().Need<Button>().Clicked.Subscribe(
        [] { Locator::Get<IModalService>()->ShowNotification("Profile", "NotImplementedFeatureText", "Ok"); });
}

}  // namespace game
