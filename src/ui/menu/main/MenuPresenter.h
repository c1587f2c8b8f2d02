#pragma once

#include "engine/draw/Sprite.h"
#include "framework/services/ActionRouter.h"
#include "framework/ui/ScreenIds.h"
#include "framework/ui/ScreenManager.h"

namespace game {

namespace ScreenId {
inline constexpr auto MAIN_MENU = "MainMenu";
}

class IAchievementsService;
class WelcomeInterstitialService;

/** The frame of the menu: a row of tabs and the place where the open one stands. Each tab is a screen of its own. */
class IMenuView : public IView {
  public:
    /** What the mark on the rewards means. */
    enum class RewardBadgeType { None = -1, ItemsToBuy = 0, NewItemUnlocked = 1 };
    BOOST_DESCRIBE_NESTED_ENUM(RewardBadgeType, None, ItemsToBuy, NewItemUnlocked)

    Event<> OnShow;
    /** With the tab's screen id. */
    Event<const std::string&> OnTabButtonClicked;

    virtual bool ShowChapterImage() const = 0;
    virtual RewardBadgeType RewardBadgeVisibility() const = 0;
    /** Whether the menu, tabs included, can be touched. */
    virtual void SetCanvasInteractions(bool active) = 0;
    virtual void ToggleRewardBadge(bool active) = 0;
    virtual void ToggleAchievementBadge(bool active) = 0;
    /** None keeps the picture that is there. */
    virtual void SetChapterImage(Ref<Sprite> thumbnail) = 0;
    /** Where the next tab is to be made. */
    virtual Ref<SceneObject> GetTabsParent() = 0;
    /** From the tab that is open to the one that was just made. */
    virtual Task<> TriggerTabTransitionAnimation(std::string tabToOpen, CancellationToken token) = 0;
    virtual void ForceStartingTabButtonSelected() = 0;
    /** The row shows this tab as the open one, whatever was pressed. */
    virtual void MarkTab(const std::string& tab) = 0;
};

/**
 * A menu that is made anew because the screen was turned goes on with the tab that was open. Whoever leaves the menu
 * for a moment can set the tab that it comes back with.
 */
struct TurningMenu {
    bool IsTurning = false;
    /** The tab to open; empty for the usual one. */
    std::string Tab;
    /** What is open inside each tab: see KeepOpenIn. */
    std::map<std::string, std::vector<int>> InTabs;

    /**
     * For a tab that closes: keeps what is open in it, by the tab's own numbers. Does nothing unless the menu is
     * turning.
     */
    void KeepOpenIn(const std::string& tab, std::vector<int> places) {
        if (IsTurning) InTabs[tab] = std::move(places);
    }
    /** For a tab that opens: what was open in it, or `otherwise`. */
    std::vector<int> WhatWasOpenIn(const std::string& tab, std::vector<int> otherwise) const {
        const auto kept = InTabs.find(tab);
        return kept == InTabs.end() ? std::move(otherwise) : kept->second;
    }
};

/** Switches between the tabs, one switch at a time, and keeps the marks on them right. */
class MenuPresenter : public IPresenter<IMenuView>, public std::enable_shared_from_this<MenuPresenter> {
  public:
    void Init(IMenuView& view) override;
    void Shutdown() override;
    /** Whether a tab is opening. Another choice has to wait for it. */
    bool IsTabChangeActive() const { return tabChangeActive_; }

  private:
    Task<> ShowInterstitials(CancellationToken token);
    Task<> ShowTab(std::string tabToOpen, CancellationToken token);
    Task<> SetChapterImage(CancellationToken token);
    void OnBackEvent();
    void RefreshRewardBadge();
    void RefreshAchievementBadge();

    /** `wishedTab_` was chosen while `openingTab_` was opening. */
    std::string currentTab_, openingTab_, wishedTab_;
    bool tabChangeActive_ = false;
    IMenuView* menuView_ = nullptr;
    std::shared_ptr<IScreenManager> screenManager_;
    std::shared_ptr<IAchievementsService> achievementService_;
    /** Both end with the menu, the second one also when the menu is shown again. */
    CancellationSource lifetime_, interstitials_;
    Connections connections_;
};

}  // namespace game
