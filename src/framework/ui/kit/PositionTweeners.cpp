/*
 * Moves an object to a target or a fixed place, on creation, on enabling or on call.
 * TriggerTweenAsync does the waiting and the calls, while Move of the derived class builds the
 * tween, for an element's position or for an object's. A new run cancels the one before through
 * the shared token source. `onStart` comes before the delay, and `onComplete` is left out when the
 * run is cancelled.
 */
#include "framework/ui/kit/PositionTweeners.h"

#include "engine/motion/TweenPlayer.h"
#include "engine/ui/Element.h"

namespace game {

REGISTER_COMPONENT(AnchorPositionTweener)
REGISTER_COMPONENT(MoveTweener)

void PositionTweener::OnCreate() {
    if (playOnAwake) TriggerTween();
}
void PositionTweener::OnEnable() {
    if (playOnEnable) TriggerTween();
}

Task<> PositionTweener::TriggerTweenAsync(CancellationToken token) {
    token = CancellationSource::Linked(token, cancellationTokenSource_.Renew(), Lifetime()).Token();
    onStart();
    co_await WaitDelay(delay, token);
    if (token.IsCancelled()) co_return;
    // Move reads the start and the goal here, after the delay: a target that moved during the wait
    // is met at its new place, but one that moves later is not followed.
    const Tween moving = Move({.Ease = animationCurve, .Loops = loop, .Target = tween});
    co_await moving.End(token);
    if (!token.IsCancelled()) onComplete();
}

Tween AnchorPositionTweener::Move(TweenOptions options) {
    const Ref<Element> element = Element::On(*tween);
    const Vec2 to = target ? *Element::On(*target)->Position : vectorPosition.XY();
    return TweenValue(
        *element->Position, to, duration, [element](Vec2 place) { element->Position = place; }, std::move(options));
}

Tween MoveTweener::Move(TweenOptions options) {
    const Vec3 to = target ? target->Position() : vectorPosition;
    return TweenTo(*tween, localMove ? "Position" : "WorldPosition", {to.X, to.Y, to.Z}, duration, std::move(options));
}

}  // namespace game
