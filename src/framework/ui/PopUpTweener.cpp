#include "framework/ui/PopUpTweener.h"

namespace game {

REGISTER_COMPONENT(PopUpTweener)

Task<> PopUpTweener::Appear(CancellationToken token) {
    initialYPosition_ = modalPanel->Position->Y;
    modalPanel->Position = {modalPanel->Position->X, initialYPosition_ + yPositionOffset};
    return Play(0, 1, fadeInDuration, initialYPosition_, moveInDuration, token);
}

Task<> PopUpTweener::Leave(CancellationToken token) {
    return Play(1, 0, fadeOutDuration, initialYPosition_ + yPositionOffset, moveOutDuration, token);
}

Task<> PopUpTweener::Play(float fromAlpha, float toAlpha, double fadeDuration, float toY, double moveDuration,
                          CancellationToken token) {
    modalCanvasGroup->Alpha = fromAlpha;
    const Tween fade =
        TweenValue(fromAlpha, toAlpha, fadeDuration, [group = modalCanvasGroup](float alpha) { group->Alpha = alpha; },
                   {.Ease = modalEase, .Target = modalCanvasGroup});
    const Tween move = TweenValue(modalPanel->Position->Y, toY, moveDuration,
                                  [panel = modalPanel](float y) {
                                      panel->Position = {panel->Position->X, y};
                                  },
                                  {.Ease = modalEase, .Target = modalPanel});
    co_await fade.End(token);
    co_await move.End(token);
}

}  // namespace game
