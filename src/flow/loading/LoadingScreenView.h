#pragma once
#include "engine/motion/Tween.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Selectable.h"
#include "framework/ui/Screens.h"
#include "state/flow/LoadingScreenConfig.h"

namespace game {

/**
 * Covers everything while something is prepared: a bar that follows LoadingModel and never goes back, and tips, each
 * once. Comes at once; fades when the bar has run to its end.
 */
class LoadingScreenView : public Component, public IScreen, public IView {
  public:
    Ref<Image> backgroundImage, logoImage;
    Ref<Slider> progressBarSlider;
    float progressBarTweenDuration = 0.5f;
    Ease progressBarEase = Ease::OutQuad;
    Ref<Label> tipText, copyrightText;
    float tipTextFadeDuration = 0.1f;
    Ease tipTextEase = Ease::OutQuad;
    /** Seconds for the picture to appear, and for the whole screen to disappear. */
    float fadeDuration = 0.2f;

    std::string Name() const override { return UIConstants::LOADING_SCREEN_ID; }
    Task<> Show(CancellationToken) override { return {}; }
    Task<> Close(CancellationToken token) override;

    void OnCreate() override;
    void OnDestroy() override;

  private:
    void UpdateProgressBar(float percentage);
    void ShowLook(const LoadingScreenConfig& config);
    Task<> ShowBackground(std::string trn, CancellationToken token);
    Task<> ShowTips(std::shared_ptr<const LoadingScreenConfig> config, CancellationToken token);
    Task<> FadeTip(float alpha, CancellationToken token);
    /** For a moment at most: without a fade, all would see how the screen behind gets its pictures one by one. */
    static Task<> WaitForPictures(CancellationToken token);

    Connections connections_;
    float currentPercentage_ = 0;
    Tween progress_;
};
BOOST_DESCRIBE_STRUCT(LoadingScreenView, (Component),
                      (backgroundImage, logoImage, progressBarSlider, progressBarTweenDuration, progressBarEase,
                       tipText, copyrightText, tipTextFadeDuration, tipTextEase, fadeDuration))

}  // namespace game
