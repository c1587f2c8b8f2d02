#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/Canvas.h"
#include "framework/Game.h"

namespace game {

class IFader {
  public:
    virtual ~IFader() = default;
    /** Fades in from nothing. Like all motions here, it runs on to its end when the token is cancelled. */
    virtual Task<> FadeIn(CancellationToken token) = 0;
    virtual Task<> FadeOut(CancellationToken token) = 0;
};

/** Fades a canvas group. A new fade ends the wait for the one before. */
class CanvasFader : public Component, public IFader {
  public:
    float fadeDuration = 0.05f;
    Ease fadeEasing = Ease::OutQuad;
    Ref<CanvasGroup> canvasGroupToFade;

    bool IsFadingIn() const { return fading_ == Fading::In; }
    bool IsFadingOut() const { return fading_ == Fading::Out; }

    Task<> FadeIn(CancellationToken token) override { return Fade(Fading::In, 0, 1, token); }
    Task<> FadeOut(CancellationToken token) override { return Fade(Fading::Out, 1, 0, token); }
    void SetAlpha(float alpha) { canvasGroupToFade->Alpha = alpha; }
    void CancelFade();

    void OnDestroy() override { CancelFade(); }

  private:
    enum class Fading { None, In, Out };
    Task<> Fade(Fading fading, float from, float to, CancellationToken externalToken);

    Fading fading_ = Fading::None;
    CancellationSource cancellationTokenSource_;
};
BOOST_DESCRIBE_STRUCT(CanvasFader, (Component), (fadeDuration, fadeEasing, canvasGroupToFade))

}  // namespace game
