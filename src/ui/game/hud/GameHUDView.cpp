#include "ui/game/hud/GameHUDView.h"

#include "content/data/DataManager.h"
#include "framework/localization/ToLocalized.h"
#include "framework/models/Store.h"
#include "stage/characters/ISceneCharactersManager.h"
#include "stage/entities/Entity.h"
#include "state/flow/GameSceneModel.h"
#include "state/flow/IGameSceneService.h"
#include "story/playing/RuntimeSceneService.h"

namespace game {

REGISTER_COMPONENT(GameHUDView)

void LinkToHome(INavItem& content) {
    const auto home = Locator::Get<NavigationService<>>()->GetNavItem(SelectableIds::MainMenuButton);
    if (!home) return;
    content.SetNavigation(home->Selectable(), {}, home->Selectable(), {}, true);
    // Other controls may have found their place beside it.
    home->SetNavigation({}, content.Selectable(), {}, content.Selectable(), false);
}

void GameHUDView::OnCreate() {
    navigationService_ = Locator::Get<NavigationService<>>();
    navigationService_->RegisterNavItem(SelectableIds::MainMenuButton, std::make_shared<SelectableNavItem>(homeButton));
    presenter_ = std::make_shared<GameHUDPresenter>();
    presenter_->Init(*this);
    connections_ += homeButton->Clicked.Subscribe([this] { OnHomeButtonClick.Notify(); });
    connections_ +=
        finishCharacterAnimationButton->Clicked.Subscribe([this] { OnFinishCharacterAnimationClick.Notify(); });
}

void GameHUDView::OnDestroy() {
    navigationService_->UnregisterNavItem(SelectableIds::MainMenuButton);
    presenter_->Shutdown();
    connections_.Clear();
}

Task<> GameHUDView::FadeToWhite(CancellationToken token) {
    co_await FadeTransitionCanvas(1, 0, token);
    if (transitionCanvasGroup) transitionCanvasGroup->Object().SetActive(false);
}

Task<> GameHUDView::FadeTransitionCanvas(float startAlpha, float endAlpha, CancellationToken token) {
    if (!transitionCanvasGroup) co_return;
    transitionCanvasGroup->Alpha = startAlpha;
    transitionCanvasGroup->Object().SetActive(true);
    const Tween fading = TweenTo(transitionCanvasGroup->Object(), "Alpha", {endAlpha}, sceneTransitionDuration * 0.5f);
    co_await fading.End(token);
}

Task<> GameHUDView::ShowToasterWithText(std::string text, std::shared_ptr<const FlagDefinition> flag,
                                        CancellationToken token) {
    // A flag without metadata counts as a value.
    const auto metadata = CharacterBioFlagExtensions::GetBioMetadata(*flag);
    const bool isInterest = metadata && metadata->CharacterBioTraitType == CharacterBioTraitType::Interest;
    flagImage->Sprite = isInterest ? interestSprite : valueSprite;
    toasterText->Text = replaceTextWithFlagDescription ? ToLocalized(flag->DescriptionLocKey) : text;
    traitText->Text = ToLocalized(flag->NameLocKey);
    Tweens::Restart("ToasterShow");
    if (toasterTriggerAudio) toasterTriggerAudio->Play();
    co_await WaitDelay(toasterDelay, token);
    if (!token.IsCancelled()) Tweens::Restart("ToasterHide");
}

// ---- GameHUDPresenter

void GameHUDPresenter::Init(GameHUDView& view) {
    view_ = &view;
    const auto characters = Locator::Get<ISceneCharactersManager>();
    connections_ += view.OnHomeButtonClick.Subscribe([] {
        if (const auto service = IGameSceneService::Running()) service->Exit(GameTriggers::GoToMenu);
    });
    connections_ +=
        view.OnFinishCharacterAnimationClick.Subscribe([characters] { characters->FinishCurrentCharacterAnimation(); });
    connections_ +=
        characters->OnStartMovingCharacter.Subscribe([this] { view_->ToggleFinishCharacterTweenButton(true); });
    connections_ +=
        characters->OnFinishMovingCharacter.Subscribe([this] { view_->ToggleFinishCharacterTweenButton(false); });
    connections_ += Locator::Get<RuntimeSceneService>()->IsBusy.Subscribe(
        [this](bool isBusy) { view_->homeButton->Interactable = !isBusy; });
    connections_ += Model<GameSceneModel>().FlagModifiedTrn.Subscribe(
        [this](const std::string& flagTrn) { OnFlagModified(flagTrn).Forget(); });
    view.ToggleFinishCharacterTweenButton(false);
}

void GameHUDPresenter::Shutdown() {
    cancellationTokenSource_.Cancel();
    connections_.Clear();
    Model<GameSceneModel>().Reset();
    view_ = {};
}

Task<> GameHUDPresenter::OnFlagModified(std::string flagTrn) {
    const std::string text = Model<GameSceneModel>().ToasterText;
    if (flagTrn.empty() || text.empty()) co_return;
    const auto flag = Locator::Get<IDataManager>()->GetByTRN<FlagDefinition>(flagTrn);
    if (!flag) co_return;
    // Only other news end those that are shown.
    const CancellationToken token = cancellationTokenSource_.Renew();
    const auto room = Model<GameSceneModel>().TakeRoom(RoomAbove::News);
    try {
        co_await view_->ShowToasterWithText(text, flag, token);
    } catch (const std::exception& e) {
        Debug::LogException(e, "GameScreen");
    }
}

}  // namespace game
