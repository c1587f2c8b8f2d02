#include "ui/game/choices/GridChoicesView.h"

#include "avatar/photos/IAvatarScreenshotService.h"
#include "engine/core/Loop.h"
#include "engine/core/Screen.h"
#include "framework/IsBlank.h"
#include "framework/ui/kit/EngineExtensions.h"
#include "stage/characters/CharacterUtils.h"
#include "story/playing/RuntimeSceneService.h"
#include "ui/game/choices/GridChoicesPresenter.h"
#include "ui/game/common/CharacterPicture.h"
#include "ui/game/hud/GameHUDView.h"

namespace game {

REGISTER_COMPONENT(GridChoicesView)
REGISTER_COMPONENT(GridChoicesTab)
REGISTER_COMPONENT(GridChoicesViewNavigationHandler)

// ---- GridChoicesTab

void GridChoicesTab::OnCreate() {
    going_ = nextButton->Clicked.Subscribe([this] { Next().Forget(); });
    turning_ = Screen::Changed().Subscribe([this] { FollowScreen(Lifetime()).Forget(); });
}

Task<> GridChoicesTab::FollowScreen(CancellationToken token) {
    co_await WaitFrame(token);
    if (!token.IsCancelled() && !currentButtonChoices_.empty()) ForceRebuildLayoutGroup();
}

Ref<ChoiceButton> GridChoicesTab::DisplayChoice(SceneChoice choice, const Ref<Sprite>& sprite,
                                                const std::string& characterName, int index,
                                                CancellationToken cancellationToken) {
    const Ref<ChoiceButton> button = Instantiate<ChoiceButton>(choiceButtonTemplate, &choicesPanel->Object());
    if (sprite) {
        button->Setup(std::move(choice), sprite, cancellationToken);
    } else if (IsBlank(characterName)) {
        button->Setup(std::move(choice), index, cancellationToken);
    } else {
        SetCharacterGridButton(button, std::move(choice), characterName, index, cancellationToken).Forget();
    }
    choosing_ += button->OnSelectChoice.Subscribe([this](ChoiceButton& chosen) { Select(&chosen).Forget(); });
    currentButtonChoices_.push_back(button);
    if (currentButtonChoices_.size() == 1) button->Select();
    return button;
}

Task<> GridChoicesTab::SetCharacterGridButton(Ref<ChoiceButton> button, SceneChoice choice, std::string characterName,
                                              int index, CancellationToken cancellationToken) {
    const std::string trn = Locator::Get<RuntimeSceneService>()->GetTRNFromInkHelper("CHARACTER", characterName);
    const auto avatar = CharacterUtils::GetAvatarOfCharacter(trn);
    if (!avatar) co_return button->Setup(std::move(choice), index, cancellationToken);
    // The name is there at once, the picture may have to be taken first.
    button->Setup(choice, Ref<Sprite>(), cancellationToken);
    const Ref<Texture> texture = co_await Locator::Get<IAvatarScreenshotService>()->GetScreenshotTexture(
        *avatar, CameraType::FaceCloseUp, CharacterUtils::GetCharacterCurrentOutfit(trn), cancellationToken, true);
    if (cancellationToken.IsCancelled() || !button || !texture) co_return;
    button->Setup(choice, ConvertToSprite(texture), cancellationToken);
    const Ref<Sprite> happy = co_await LoadEmotePicture(trn, "happy", cancellationToken);
    if (cancellationToken.IsCancelled() || !button || !happy) co_return;
    button->Setup(std::move(choice), CutOutFace(happy), cancellationToken);
}

Task<> GridChoicesTab::Select(Ref<ChoiceButton> button) {
    const SceneChoice choice = button->CurrentChoice();
    OnSelect();
    SetChoicesInteraction(false);
    button->SetPressedStateOff();
    for (const auto& other : currentButtonChoices_) {
        other->SetEnabled(false);
        other->Show(other == button ? "Taken" : "Left");
    }
    const CancellationToken token = cancellationTokenSource_.Token();
    co_await WaitDelay(finishDelay, token);
    if (!token.IsCancelled()) OnChoiceSelected.Notify(choice);
}

Task<> GridChoicesTab::Next() {
    OnSelect();
    const CancellationToken token = cancellationTokenSource_.Token();
    co_await WaitDelay(finishDelay, token);
    if (!token.IsCancelled()) OnNextButtonClick.Notify();
}

void GridChoicesTab::ClearChoices() {
    choosing_.Clear();
    for (const auto& button : currentButtonChoices_) {
        if (button) button->Object().Destroy();
    }
    currentButtonChoices_.clear();
}

void GridChoicesTab::ForceRebuildLayoutGroup() {
    Element& place = *Element::On(verticalLayoutGroup->Object());
    above->PreferredSize = {0, 0};
    // The first layout finds out how much room the question leaves.
    Layout::RebuildNow(*Element::On(Object()));
    if (const Ref<Grid> grid = verticalLayoutGroup->Object().Get<Grid>()) {
        FitInto(place, *grid);
        above->PreferredSize = {0, std::max(0.0f, place.Height() - grid->PreferredHeight()) / 2};
        Layout::RebuildNow(*Element::On(Object()));
    }
    Layout::RebuildNow(place);
}

/** As many columns as make the pictures largest while all of them can be seen. */
void GridChoicesTab::FitInto(const Element& place, Grid& grid) {
    if (const Cells now{*grid.CellSize, *grid.Columns}; now != fitted_) cells_ = now;
    const int count = static_cast<int>(currentButtonChoices_.size());
    float largest = 0;
    for (int columns = cells_->Columns; columns <= std::max(count, cells_->Columns); ++columns) {
        const int rows = std::max(1, (count + columns - 1) / columns);
        const Vec2 gaps = *grid.Spacing * Vec2(columns - 1, rows - 1);
        const float scale = std::min({1.0f, (place.Width() - gaps.X) / (cells_->Size.X * columns),
                                      (place.Height() - gaps.Y) / (cells_->Size.Y * rows)});
        if (scale <= largest) continue;
        largest = scale;
        grid.Columns = columns;
        grid.CellSize = cells_->Size * scale;
    }
    fitted_ = {*grid.CellSize, *grid.Columns};
}

// ---- GridChoicesView

void GridChoicesView::OnCreate() {
    selectedTab_ = defaultTab;
    EnableMainCanvasGroup(false);
    for (const auto& [name, tab] : gridChoiceTabs) {
        connections_ += tab->OnNextButtonClick.Subscribe([this] { OnNextButtonClick.Notify(); });
        connections_ +=
            tab->OnChoiceSelected.Subscribe([this](const SceneChoice& choice) { OnChoiceSelected.Notify(choice); });
    }
    presenter_ = std::make_shared<GridChoicesPresenter>();
    presenter_->Init(*this);
}

void GridChoicesView::OnDestroy() {
    presenter_->Shutdown();
    connections_.Clear();
}

void GridChoicesView::SetChoiceTab(const std::string& name) {
    const Ref<GridChoicesTab>* const named = gridChoiceTabs.Find(name);
    selectedTab_ = named ? *named : defaultTab;
    for (const auto& [other, tab] : gridChoiceTabs) tab->Object().SetActive(tab == selectedTab_);
    selectedTab_->Object().SetActive(true);
}

void GridChoicesView::EnableMainCanvasGroup(bool enable) {
    mainCanvasGroup->Alpha = enable ? 1 : 0;
    mainCanvasGroup->Interactable = enable;
    mainCanvasGroup->BlocksPointer = enable;
}

Task<> GridChoicesView::FadeMainCanvasGroup(float start, float end, CancellationToken token) {
    if (fading_) co_return;
    fading_ = true;
    currentTween_.Kill();
    mainCanvasGroup->Alpha = start;
    currentTween_ =
        TweenValue(start, end, dialogueFadeDuration, [group = mainCanvasGroup](float alpha) { group->Alpha = alpha; },
                   {.Ease = dialogueFadeEase, .Target = mainCanvasGroup});
    co_await currentTween_.End(token);
    fading_ = false;
    if (!token.IsCancelled() || !mainCanvasGroup) co_return;
    currentTween_.Kill();
    mainCanvasGroup->Alpha = 1;
}

Task<> GridChoicesView::FadeIn(CancellationToken token) {
    selectedTab_->OnStart();
    co_await FadeMainCanvasGroup(0, 1, token);
    if (mainCanvasGroup) EnableMainCanvasGroup(!token.IsCancelled());
}

Task<> GridChoicesView::FadeOut(CancellationToken token) {
    co_await FadeMainCanvasGroup(1, 0, token);
    if (mainCanvasGroup) EnableMainCanvasGroup(token.IsCancelled());
}

void GridChoicesView::RefreshNavigation(std::vector<INavItem::Control> selectables) {
    auto* const handler = selectedTab_->Object().Get<GridChoicesViewNavigationHandler>();
    if (handler && !selectables.empty()) handler->OnGridChoicesInstantiated(std::move(selectables));
}

void GridChoicesViewNavigationHandler::OnGridChoicesInstantiated(std::vector<INavItem::Control> selectables) {
    grid_ = std::make_shared<GridNavItem>(std::move(selectables), layoutGroup, 0);
    LinkToHome(*grid_);
    grid_->Select();
}

}  // namespace game
