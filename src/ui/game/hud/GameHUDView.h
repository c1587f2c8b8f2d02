#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Selectable.h"
#include "framework/ui/ScreenIds.h"
#include "framework/ui/navigation/NavigationService.h"
#include "stage/EntityDefinitions.h"
#include "ui/game/common/PlainScreen.h"
#include "ui/game/common/ScreenSound.h"

namespace game {

namespace SelectableIds {
inline constexpr auto MainMenuButton = "MainMenuButton";
}

/** Keys and controllers get from what a chapter asks up to the way home, and back. Other ways out of it are closed. */
void LinkToHome(INavItem& content);

class GameHUDPresenter;

/** What lies over a chapter all the time: the way home, and news of what the player learned about somebody. */
class GameHUDView : public PlainScreen {
  public:
    Ref<Button> homeButton;
    Ref<CanvasGroup> transitionCanvasGroup;
    /** Seconds for fading to black and back. */
    float sceneTransitionDuration = 3;
    Ref<Label> toasterText, traitText;
    Ref<Image> flagImage;
    Ref<Sprite> interestSprite, valueSprite;
    float toasterDelay = 2;
    /** Covers the screen while somebody walks. */
    Ref<Button> finishCharacterAnimationButton;
    Ref<ScreenSound> toasterTriggerAudio;
    bool replaceTextWithFlagDescription = false;

    Event<> OnHomeButtonClick, OnFinishCharacterAnimationClick;

    std::string Name() const override { return ScreenId::GAME; }
    Task<> FadeToBlack(CancellationToken token) { return FadeTransitionCanvas(0, 1, token); }
    Task<> FadeToWhite(CancellationToken token);
    /** Stays until it is over, or another one takes its place. */
    Task<> ShowToasterWithText(std::string text, std::shared_ptr<const FlagDefinition> flag, CancellationToken token);
    void ToggleFinishCharacterTweenButton(bool active) { finishCharacterAnimationButton->Object().SetActive(active); }

    void OnCreate() override;
    void OnDestroy() override;

  private:
    Task<> FadeTransitionCanvas(float startAlpha, float endAlpha, CancellationToken token);

    std::shared_ptr<NavigationService<>> navigationService_;
    std::shared_ptr<GameHUDPresenter> presenter_;
    Connections connections_;
};
BOOST_DESCRIBE_STRUCT(GameHUDView, (PlainScreen),
                      (homeButton, transitionCanvasGroup, sceneTransitionDuration, toasterText, traitText, flagImage,
                       interestSprite, valueSprite, toasterDelay, finishCharacterAnimationButton, toasterTriggerAudio,
                       replaceTextWithFlagDescription))

class GameHUDPresenter : public IPresenter<GameHUDView>, public std::enable_shared_from_this<GameHUDPresenter> {
  public:
    void Init(GameHUDView& view) override;
    void Shutdown() override;

  private:
    Task<> OnFlagModified(std::string flagTrn);

    Ref<GameHUDView> view_;
    CancellationSource cancellationTokenSource_;
    Connections connections_;
};

}  // namespace game
