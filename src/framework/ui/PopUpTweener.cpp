#include "framework/ui/PopUpTweener.h"

namespace game {

REGISTER_COMPONENT(PopUpTweener)

Task<> PopUpTweener::Appear(CancellationToken token) {
    modalPanel->Offset = {0, yPositionOffset};
    const Ref<CanvasGroup> group = modalCanvasGroup;
    group->IsArriving = true;
    co_await Play(0, 1, fadeInDuration, 0, moveInDuration, token);
    if (group) group->IsArriving = false;
}

Task<> PopUpTweener::Leave(CancellationToken token) {
    return Play(1, 0, fadeOutDuration, yPositionOffset, moveOutDuration, token);
}

Task<> PopUpTweener::Play(float fromAlpha, float toAlpha, double fadeDuration, float toY, double moveDuration,
                          CancellationToken token) {
    modalCanvasGroup->Alpha = fromAlpha;
    const Tween fade =
        TweenValue(fromAlpha, toAlpha, fadeDuration, [group = modalCanvasGroup](float alpha) { group->Alpha = alpha; },
                   {.Ease = modalEase, .Target = modalCanvasGroup});
    const Tween move = TweenValue(modalPanel->Offset->Y, toY, moveDuration,
                                  [panel = modalPanel](float y) {
                                      panel->Offset = {0, y};
                                  },
                                  {.Ease = modalEase, .Target = modalPanel});
    co_await fade.End(token);
    co_await move.End(token);
}

}  // namespace game
