#pragma once

#include "engine/ui/Image.h"
#include "ui/menu/achievements/AchievementsTabView.h"
#include "ui/menu/main/MenuPresenter.h"
#include "ui/menu/main/TabRow.h"
#include "ui/menu/rewards/ItemsTabView.h"

namespace game {

/** What both forms of the menu have. Which tabs there are, and in which order, the template says. */
class MenuFrame : public Component, public IScreen, public IMenuView {
  public:
    bool showChapterImage = false;
    RewardBadgeType rewardBadgeVisibility = RewardBadgeType::NewItemUnlocked;
    std::string startingTab = ScreenId::HOME_TAB;
    /** All active OpenTabButtons below it are tabs. */
    Ref<SceneObject> tabButtonsParent;
    Ref<SceneObject> tabsParent;
    Ref<Image> chapterImage;
    Ref<CanvasGroup> canvasGroup;

    std::string Name() const override { return ScreenId::MAIN_MENU; }
    bool ShowChapterImage() const override { return showChapterImage; }
    RewardBadgeType RewardBadgeVisibility() const override { return rewardBadgeVisibility; }
    void SetCanvasInteractions(bool active) override { canvasGroup->BlocksPointer = active; }
    void ToggleRewardBadge(bool active) override { ShowBadge(ScreenId::REWARDS_TAB, active); }
    void ToggleAchievementBadge(bool active) override { ShowBadge(ScreenId::ACHIEVEMENTS_TAB, active); }
    void SetChapterImage(Ref<Sprite> thumbnail) override;
    void ForceStartingTabButtonSelected() override;
    void MarkTab(const std::string& tab) override;

    Task<> Show(CancellationToken token) override;
    Task<> Close(CancellationToken) override { return {}; }
    void OnCreate() override;
    void OnDestroy() override;

  protected:
    virtual void Choose(OpenTabButton& button);
    /** -1 for a tab without a button. */
    int OrderOf(const std::string& tab) const;

    const std::shared_ptr<MenuPresenter> presenter_ = std::make_shared<MenuPresenter>();
    std::vector<Ref<OpenTabButton>> openTabButtons_;
    Connections connections_;

  private:
    void ShowBadge(const std::string& tab, bool active);
};
BOOST_DESCRIBE_STRUCT(MenuFrame, (Component),
                      (showChapterImage, rewardBadgeVisibility, startingTab, tabButtonsParent, tabsParent, chapterImage,
                       canvasGroup))

/** Upright: the tabs slide, and the picture behind them drifts along. */
class MenuView : public MenuFrame {
  public:
    bool useSwapAnimationsForTabs = false;
    /** Where every second tab is made, for the slide. It stands on a page of its own, which begins out of sight. */
    Ref<SceneObject> tabsSecondParent;
    float backgroundParallaxSpeed = 1;
    /** Glides over the open tab. */
    Ref<SceneObject> hill;

    Ref<SceneObject> GetTabsParent() override;
    Task<> TriggerTabTransitionAnimation(std::string tabToOpen, CancellationToken token) override;
    void MarkTab(const std::string& tab) override;
    void OnUpdate() override;
    void OnLateUpdate() override;

  protected:
    void Choose(OpenTabButton& button) override;

  private:
    /** Shows this tab's button as open, and disables it. */
    void ShowOpen(const std::string& tab);
    bool ShouldAnimateTabTransitions() const { return useSwapAnimationsForTabs && tabsSecondParent; }
    void MoveHill(OpenTabButton& button);

    std::string openTab_;
    Ref<OpenTabButton> tabUnderHill_;
    float hillDistance_ = 0;
};
BOOST_DESCRIBE_STRUCT(MenuView, (MenuFrame),
                      (useSwapAnimationsForTabs, tabsSecondParent, backgroundParallaxSpeed, hill))

/** Sideways: a tab opens as soon as keys or a controller select its button. */
class LandscapeMenuView : public MenuFrame {
  public:
    Ref<SceneObject> homeTabButton;

    Ref<SceneObject> GetTabsParent() override { return tabsParent; }
    Task<> TriggerTabTransitionAnimation(std::string, CancellationToken) override { return {}; }
    void MarkTab(const std::string& tab) override;

    void OnCreate() override;
    void OnDestroy() override;

  protected:
    void Choose(OpenTabButton& button) override;

  private:
    std::shared_ptr<GroupNavItem> row_;
};
BOOST_DESCRIBE_STRUCT(LandscapeMenuView, (MenuFrame), (homeTabButton))

}  // namespace game
