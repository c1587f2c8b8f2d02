#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/Canvas.h"
#include "framework/Game.h"

namespace game {

class IPopupTweener {
  public:
    virtual ~IPopupTweener() = default;
    virtual Task<> Appear(CancellationToken token) = 0;
    virtual Task<> Leave(CancellationToken token) = 0;
};

/**
 * Slides a panel to its place from `yPositionOffset` above, and back there, while the group fades. Until it has arrived
 * nothing on it can be pressed: a fast second press was meant for what it came over.
 */
class PopUpTweener : public Component, public IPopupTweener {
  public:
    Ref<Element> modalPanel;
    Ref<CanvasGroup> modalCanvasGroup;
    Ease modalEase = Ease::OutQuad;
    float yPositionOffset = 0;
    float moveInDuration = 0, fadeInDuration = 0, moveOutDuration = 0, fadeOutDuration = 0;

    Task<> Appear(CancellationToken token) override;
    Task<> Leave(CancellationToken token) override;

  private:
    Task<> Play(float fromAlpha, float toAlpha, double fadeDuration, float toY, double moveDuration,
                CancellationToken token);
};
BOOST_DESCRIBE_STRUCT(PopUpTweener, (Component),
                      (modalPanel, modalCanvasGroup, modalEase, yPositionOffset, moveInDuration, fadeInDuration,
                       moveOutDuration, fadeOutDuration))

}  // namespace game
