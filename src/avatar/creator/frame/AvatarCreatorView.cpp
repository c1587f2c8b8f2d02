#include "avatar/creator/frame/AvatarCreatorView.h"

#include "avatar/creator/AvatarCreatorRandomizerService.h"
#include "avatar/creator/AvatarCreatorService.h"
#include "avatar/model/AvatarCreatorConfigurationModel.h"
#include "engine/core/Random.h"
#include "engine/core/Until.h"
#include "framework/models/Store.h"
#include "framework/ui/ScreenManager.h"

namespace game {

REGISTER_COMPONENT(PortraitAvatarCreatorView)

// ---- Presenter

void AvatarCreatorPresenter::Init(IAvatarCreatorView& view) {
    service_ = Locator::Get<IAvatarCreatorService>();
    const auto& configuration = Model<AvatarCreatorConfigurationModel>();
    view.ToggleHomeButton(configuration.IsHomeButtonEnabled);
    view.ToggleOutfitCreatorButton(configuration.IsOutfitCreatorEnabled);
    connections_ +=
        view.OnSelectExpand.Subscribe([&view] { view.IsShowingPanels() ? view.HidePanels() : view.ShowPanels(); });
    connections_ += view.OnHomeButton.Subscribe([this] { service_->ConfirmGoToMenu(action_.Renew()); });
    connections_ +=
        view.OnInfoPanelButtonClick.Subscribe([this] { service_->OpenInfoPanelScreen(action_.Renew()).Forget(); });
    view.ShowPanels();
    view.ToggleInfoPanelButton(configuration.IsInfoPanelAvailable);
    if (Model<AvatarCreatorModel>().AutoPlaySettings.IsAutoPlayEnabled) PlayByItself(open_.Token()).Forget();
}

void AvatarCreatorPresenter::Shutdown() {
    action_.Cancel();
    open_.Cancel();
    connections_.Clear();
    service_ = nullptr;
}

Task<> AvatarCreatorPresenter::PlayByItself(CancellationToken token) {
    const auto& model = Model<AvatarCreatorModel>();
    const auto screens = Locator::Get<IScreenManager>();
    const auto isFree = [&model, screens] {
        return model.ReadyToShow && !screens->IsScreenOpened(AvatarCreatorConstants::AVATAR_NAME_CREATOR_SCREEN_ID) &&
               !screens->IsScreenOpened(UIConstants::LOADING_SCREEN_ID);
    };
    co_await Until(isFree, token);
    const auto& delay = model.AutoPlaySettings.DefaultInputDelay;
    co_await Until(WaitDelay(Random::Between(delay.Min, delay.Max), token), token);
    co_await Until(Locator::Get<AvatarCreatorRandomizerService>()->Randomize(token), token);
    service_->ConfirmAvatarCreation(token, true);
}

// ---- View

void PortraitAvatarCreatorView::OnCreate() {
    const auto relay = [this](const Ref<Button>& button, Event<>& event) {
        if (button) connections_ += button->Clicked.Subscribe([&event] { event.Notify(); });
    };
    relay(expandButton, OnSelectExpand);
    relay(outfitCreatorButton, OnSelectOutfitCreator);
    relay(homeButton, OnHomeButton);
    relay(infoPanelButton, OnInfoPanelButtonClick);
    presenter_->Init(*this);
}

void PortraitAvatarCreatorView::OnDestroy() {
    connections_.Clear();
    presenter_->Shutdown();
}

Task<> PortraitAvatarCreatorView::Show(CancellationToken) {
    Object().SetActive(true);
    return {};
}

void PortraitAvatarCreatorView::ToggleOptional(const Ref<Button>& button, bool& isEnabled, bool isActive) {
    isEnabled = isActive;
    if (button) button->Object().SetActive(isActive);
    if (optionalTopPanel) optionalTopPanel->SetActive(isOutfitButtonEnabled_ || isInfoButtonEnabled_);
}
void PortraitAvatarCreatorView::ToggleOutfitCreatorButton(bool isActive) {
    ToggleOptional(outfitCreatorButton, isOutfitButtonEnabled_, isActive);
}
void PortraitAvatarCreatorView::ToggleInfoPanelButton(bool isActive) {
    ToggleOptional(infoPanelButton, isInfoButtonEnabled_, isActive);
}

void PortraitAvatarCreatorView::TogglePanels(bool isActive) {
    isShowingPanels_ = isActive;
    for (const auto& panel : panelsToToggleOnExpansion) panel->SetActive(isActive);
}

}  // namespace game
