/*
 * Fades by tweening the group's alpha, while a renewable token tells a running fade that another
 * has taken over.
 */
#include "framework/ui/CanvasFader.h"

namespace game {

REGISTER_COMPONENT(CanvasFader)

void CanvasFader::CancelFade() {
    cancellationTokenSource_.Cancel();
    fading_ = Fading::None;
}

Task<> CanvasFader::Fade(Fading fading, float from, float to, CancellationToken externalToken) {
    const CancellationToken token = cancellationTokenSource_.Renew();
    const auto either = CancellationSource::Linked(token, externalToken);
    fading_ = fading;
    SetAlpha(from);
    const Tween tween =
        TweenValue(from, to, fadeDuration, [group = canvasGroupToFade](float alpha) { group->Alpha = alpha; },
                   {.Ease = fadeEasing, .Target = canvasGroupToFade});
    co_await tween.End(either.Token());
    // A fade that was replaced must not clear the state, which by now belongs to its successor.
    if (!token.IsCancelled()) fading_ = Fading::None;
}

}  // namespace game
