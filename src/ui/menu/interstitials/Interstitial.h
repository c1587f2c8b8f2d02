#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Selectable.h"
#include "framework/ui/PopUpTweener.h"
#include "framework/ui/ScreenIds.h"
#include "framework/ui/ScreenManager.h"

namespace game {

namespace ScreenId {
inline constexpr auto END_INTERSTITIAL = "EndInterstitial";
}

/**
 * A picture over the menu that waits until the loading screen is gone, and closes by its button or the back key. The
 * menu does not wait for its motions.
 */
class Interstitial : public Component, public IScreen, public IView {
  public:
    Ref<Button> closeButton;
    Ref<Image> image;
    /** May be missing. */
    Ref<PopUpTweener> popUpTweener;
    /** Heard when it appears. */
    std::string sound;

    Task<> Show(CancellationToken token) override;
    Task<> Close(CancellationToken token) override;

    void OnCreate() override;
    void OnDestroy() override;

  protected:
    void CloseScreen();
    Connections connections_;

  private:
    Task<> Appear(CancellationToken token);
};
BOOST_DESCRIBE_STRUCT(Interstitial, (Component), (closeButton, image, popUpTweener, sound))

/** Shows the news that WelcomeInterstitialModel holds, once: it counts as seen as soon as it is there. */
class WelcomeInterstitialView : public Interstitial {
  public:
    Ref<Label> textInfo;

    std::string Name() const override { return ScreenId::WELCOME_INTERSTITIAL; }
    void OnCreate() override;
};
BOOST_DESCRIBE_STRUCT(WelcomeInterstitialView, (Interstitial), (textInfo))

/** The story is over; it can begin anew. */
class EndInterstitialView : public Interstitial {
  public:
    Ref<Button> replayButton;

    std::string Name() const override { return ScreenId::END_INTERSTITIAL; }
    void OnCreate() override;

  private:
    static Task<> ReplayStory(Ref<Button> button);
};
BOOST_DESCRIBE_STRUCT(EndInterstitialView, (Interstitial), (replayButton))

}  // namespace game
