/*
 * Animates the scale of a button, from nothing up to its starting scale, and later down and back.
 */
#include "framework/ui/kit/ButtonTweener.h"

#include "engine/motion/TweenPlayer.h"

namespace game {

REGISTER_COMPONENT(ButtonTweener)

void ButtonTweener::OnStart() {
    // Has to be read before the animation sets the scale to zero, or the button would grow to
    // nothing.
    originalScale_ = Object().LocalScale();
    SpawnButtonAnimation(Lifetime()).Forget();
}

Task<> ButtonTweener::SpawnButtonAnimation(CancellationToken token) {
    Object().SetLocalScale({0, 0});
    const Tween growing = TweenTo(Object(), "Scale", {originalScale_.X, originalScale_.Y}, spawnAnimationDuration,
                                  {.Ease = Ease::OutBack});
    co_await growing.End(token);
}

Task<> ButtonTweener::FadeOutButtonAnimation(CancellationToken token) {
    // With the defaults it goes to 0.9 and back to 1, 0.15 seconds each way.
    for (const float scale : {fadeOutAnimationScaleDownSize, 1.0f}) {
        const Tween scaling =
            TweenTo(Object(), "Scale", {scale, scale}, fadeOutAnimationDuration, {.Ease = Ease::InOutSine});
        co_await scaling.End(token);
        if (token.IsCancelled()) co_return;
    }
}

}  // namespace game
