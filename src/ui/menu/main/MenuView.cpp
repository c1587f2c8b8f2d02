#include "ui/menu/main/MenuView.h"

#include "framework/models/Store.h"

namespace game {

REGISTER_COMPONENT(OpenTabButton)
REGISTER_COMPONENT(MenuView)
REGISTER_COMPONENT(LandscapeMenuView)
REGISTER_COMPONENT(MenuNavigationHandler)

// ---- MenuFrame

void MenuFrame::ToggleRewardBadge(bool active) {
    if (rewardBadge) rewardBadge->SetActive(active);
}

void MenuFrame::ToggleAchievementBadge(bool active) {
    if (achievementBadge) achievementBadge->SetActive(active);
}

void MenuFrame::SetChapterImage(Ref<Sprite> thumbnail) {
    if (thumbnail && chapterImage) chapterImage->Sprite = thumbnail;
}

void MenuFrame::OnDestroy() {
    connections_.Clear();
    presenter_->Shutdown();
}

// ---- OpenTabButton

void OpenTabButton::SetOpen(bool open) {
    isOpen_ = open;
    tabButton->Interactable = !open;
    Show(open);
}

void OpenTabButton::Show(bool highlighted) {
    defaultIcon->SetActive(!highlighted);
    highlightedIcon->SetActive(highlighted);
}

// ---- MenuView

void MenuView::OnCreate() {
    presenter_->Init(*this);
    for (OpenTabButton* const button : tabButtonsParent->GetAllInChildren<OpenTabButton>()) {
        openTabButtons_.push_back(button);
        connections_ += button->tabButton->Clicked.Subscribe([this, button] { Choose(*button); });
    }
}

Task<> MenuView::Show(CancellationToken) {
    OnShow.Notify();
    const int order = OrderOf(Model<TurningMenu>().Tab);
    Choose(order < 0 ? *startingTabButton : *openTabButtons_[order]);
    return {};
}

void MenuView::Choose(OpenTabButton& button) {
    if (presenter_->IsTabChangeActive()) return;
    const std::string tab = button.tabToOpen;
    for (const auto& other : openTabButtons_) other->SetOpen(other->tabToOpen == tab);
    if (hill) MoveHill(&button, openTab_.empty() ? 0 : 0.3).Forget();
    OnTabButtonClicked.Notify(tab);
}

Task<> MenuView::MoveHill(Ref<OpenTabButton> button, double seconds) {
    // At first nothing has its place yet.
    if (seconds == 0) co_await WaitFrame(Lifetime());
    if (!hill || !button) co_return;
    TweenValue<float>(hill->Position().X, button->Object().Position().X, seconds,
                      [hill = hill](float x) {
                          hill->SetPosition({x, hill->Position().Y, hill->Position().Z});
                      },
                      {.Target = hill});
}

void MenuView::MarkTab(const std::string& tab) {
    openTab_ = tab;
    for (const auto& button : openTabButtons_) button->SetOpen(button->tabToOpen == tab);
}

int MenuView::OrderOf(const std::string& tab) const {
    const auto found = std::find_if(openTabButtons_.begin(), openTabButtons_.end(),
                                    [&](const auto& button) { return button->tabToOpen == tab; });
    return found == openTabButtons_.end() ? -1 : static_cast<int>(found - openTabButtons_.begin());
}

Ref<SceneObject> MenuView::GetTabsParent() {
    if (std::exchange(isFirstParentGet_, false) || !ShouldAnimateTabTransitions()) return tabsParent;
    return tabsSecondParent;
}

Task<> MenuView::TriggerTabTransitionAnimation(std::string tabToOpen, CancellationToken token) {
    if (!ShouldAnimateTabTransitions()) co_return;
    const int steps = OrderOf(openTab_) - OrderOf(tabToOpen);
    const float direction = steps < 0 ? 1 : -1;
    Element* const leaving = Element::On(*tabsParent);
    Element* const coming = Element::On(*tabsSecondParent);
    const Vec2 place = leaving->Position;
    const float width = leaving->Width();
    const auto slide = [](Element* element, Vec2 from, Vec2 to) {
        return TweenValue<Vec2>(from, to, 0.3, [element](Vec2 position) { element->Position = position; },
                                {.Target = element});
    };
    coming->Position = place + Vec2{direction * width, 0};
    std::vector<Tween> moves{slide(leaving, place, place - Vec2{direction * width, 0}),
                             slide(coming, coming->Position, place)};
    if (chapterImage) {
        Element* const picture = Element::On(chapterImage->Object());
        const float drift = backgroundParallaxSpeed * width * 0.5f / static_cast<float>(openTabButtons_.size());
        moves.push_back(
            slide(picture, picture->Position, picture->Position.Get() + Vec2{drift * static_cast<float>(steps), 0}));
    }
    for (const Tween& move : moves) co_await move.End(token);
    if (!token.IsCancelled()) std::swap(tabsParent, tabsSecondParent);
}

// ---- LandscapeMenuView

void LandscapeMenuView::OnCreate() {
    for (const auto& [tab, button] : {std::pair{ScreenId::SCENES_TAB, seasonsTabButton},
                                      {ScreenId::HOME_TAB, homeTabButton},
                                      {ScreenId::ACHIEVEMENTS_TAB, achievementsTabButton},
                                      {ScreenId::REWARDS_TAB, rewardsTabButton},
                                      {ScreenId::SETTINGS_TAB, settingsTabButton}}) {
        if (!button) continue;
        navButtonsMap_.Set(tab, button);
        connections_ += button->ValueChanged.Subscribe([this, tab = std::string(tab)](bool isOn) {
            if (isOn) OnTabButtonClicked.Notify(tab);
        });
    }
    presenter_->Init(*this);
}

Task<> LandscapeMenuView::Show(CancellationToken) {
    const std::string& tab = Model<TurningMenu>().Tab;
    Open(navButtonsMap_.Contains(tab) ? tab : startingTab);
    OnShow.Notify();
    return {};
}

void LandscapeMenuView::Open(const std::string& tab) {
    const Ref<Toggle>& button = navButtonsMap_[tab];
    button->Select();
    button->IsOn = true;
}

void LandscapeMenuView::MarkTab(const std::string& tab) {
    for (const auto& [id, button] : navButtonsMap_) button->SetQuietly(id == tab);
}

// ---- MenuNavigationHandler

void MenuNavigationHandler::OnCreate() {
    navigationService_ = Locator::Get<NavigationService<SelectableIds>>();
    navigationService_->RegisterNavItem(SelectableIds::MainMenuNavBar,
                                        std::make_shared<HorizontalGroupNavItem>(selectables, 0));
}

void MenuNavigationHandler::OnDestroy() { navigationService_->UnregisterNavItem(SelectableIds::MainMenuNavBar); }

}  // namespace game
