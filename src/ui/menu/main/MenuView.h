#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Selectable.h"
#include "framework/ui/navigation/NavigationService.h"
#include "ui/menu/main/MenuPresenter.h"

namespace game {

/** What both forms of the menu have. */
class MenuFrame : public Component, public IScreen, public IMenuView {
  public:
    bool showChapterImage = false;
    RewardBadgeType rewardBadgeVisibility = RewardBadgeType::NewItemUnlocked;
    Ref<SceneObject> tabsParent;
    /** Either may be missing. */
    Ref<SceneObject> rewardBadge, achievementBadge;
    Ref<Image> chapterImage;
    Ref<CanvasGroup> canvasGroup;

    std::string Name() const override { return ScreenId::MAIN_MENU; }
    bool ShowChapterImage() const override { return showChapterImage; }
    RewardBadgeType RewardBadgeVisibility() const override { return rewardBadgeVisibility; }
    void SetCanvasInteractions(bool active) override { canvasGroup->BlocksPointer = active; }
    void ToggleRewardBadge(bool active) override;
    void ToggleAchievementBadge(bool active) override;
    void SetChapterImage(Ref<Sprite> thumbnail) override;

    void OnDestroy() override;

  protected:
    const std::shared_ptr<MenuPresenter> presenter_ = std::make_shared<MenuPresenter>();
    Connections connections_;
};
BOOST_DESCRIBE_STRUCT(MenuFrame, (Component),
                      (showChapterImage, rewardBadgeVisibility, tabsParent, rewardBadge, achievementBadge, chapterImage,
                       canvasGroup))

/** Opens the tab of this screen id. The tab that is open, or that the mouse is on, shows its bright icon. */
class OpenTabButton : public Component, public PointerHandler {
  public:
    std::string tabToOpen;
    Ref<Button> tabButton;
    /** Seen in turns. */
    Ref<SceneObject> defaultIcon, highlightedIcon;

    void SetOpen(bool open);
    void OnPointerEnter(const PointerEvent&) override { Show(true); }
    void OnPointerExit(const PointerEvent&) override { Show(isOpen_); }

  private:
    void Show(bool highlighted);
    bool isOpen_ = false;
};
BOOST_DESCRIBE_STRUCT(OpenTabButton, (Component), (tabToOpen, tabButton, defaultIcon, highlightedIcon))

/** Upright: the tabs slide, and the picture behind them drifts along. */
class MenuView : public MenuFrame {
  public:
    Ref<OpenTabButton> startingTabButton;
    /** All active buttons below it are tabs, in their order. */
    Ref<SceneObject> tabButtonsParent;
    bool useSwapAnimationsForTabs = false;
    /** Where every second tab is made, for the slide. */
    Ref<SceneObject> tabsSecondParent;
    float backgroundParallaxSpeed = 1;
    /** Glides over the open tab. */
    Ref<SceneObject> hill;

    Task<> Show(CancellationToken token) override;
    Task<> Close(CancellationToken) override { return {}; }
    Ref<SceneObject> GetTabsParent() override;
    Task<> TriggerTabTransitionAnimation(std::string tabToOpen, CancellationToken token) override;
    void ForceStartingTabButtonSelected() override { Choose(*startingTabButton); }
    void MarkTab(const std::string& tab) override;

    void OnCreate() override;

  private:
    bool ShouldAnimateTabTransitions() const { return useSwapAnimationsForTabs && tabsSecondParent; }
    void Choose(OpenTabButton& button);
    Task<> MoveHill(Ref<OpenTabButton> button, double seconds);
    /** -1 for a tab without a button. */
    int OrderOf(const std::string& tab) const;

    std::vector<Ref<OpenTabButton>> openTabButtons_;
    std::string openTab_;
    bool isFirstParentGet_ = true;
};
BOOST_DESCRIBE_STRUCT(MenuView, (MenuFrame),
                      (startingTabButton, tabButtonsParent, useSwapAnimationsForTabs, tabsSecondParent,
                       backgroundParallaxSpeed, hill))

/** Sideways: a row of toggles that turn on when they are selected. */
class LandscapeMenuView : public MenuFrame {
  public:
    std::string startingTab = ScreenId::HOME_TAB;
    Ref<Toggle> seasonsTabButton, homeTabButton, achievementsTabButton, rewardsTabButton, settingsTabButton;

    Task<> Show(CancellationToken token) override;
    Task<> Close(CancellationToken) override { return {}; }
    Ref<SceneObject> GetTabsParent() override { return tabsParent; }
    Task<> TriggerTabTransitionAnimation(std::string, CancellationToken) override { return {}; }
    void ForceStartingTabButtonSelected() override { Open(ScreenId::HOME_TAB); }
    void MarkTab(const std::string& tab) override;

    void OnCreate() override;

  private:
    void Open(const std::string& tab);
    /** Those that the template has. */
    OrderedMap<std::string, Ref<Toggle>> navButtonsMap_;
};
BOOST_DESCRIBE_STRUCT(LandscapeMenuView, (MenuFrame),
                      (startingTab, seasonsTabButton, homeTabButton, achievementsTabButton, rewardsTabButton,
                       settingsTabButton))

/** Lets the tabs link their controls to the row of tabs. */
class MenuNavigationHandler : public Component {
  public:
    /** In the order of the row. */
    std::vector<Ref<Selectable>> selectables;

    void OnCreate() override;
    void OnDestroy() override;

  private:
    std::shared_ptr<NavigationService<SelectableIds>> navigationService_;
};
BOOST_DESCRIBE_STRUCT(MenuNavigationHandler, (Component), (selectables))

}  // namespace game
