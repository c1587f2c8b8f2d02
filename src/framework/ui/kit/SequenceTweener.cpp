/*
 * Shrinks all children at once, then starts a tween to scale 1 for one after the other. It waits
 * between the starts, not for the tweens to end, so with the default times they overlap.
 */
#include "framework/ui/kit/SequenceTweener.h"

#include "engine/core/Time.h"
#include "engine/motion/TweenPlayer.h"

namespace game {

REGISTER_COMPONENT(SequenceTweener)

static constexpr float SCALE_DIVIDER = 1.1f;

Task<> SequenceTweener::GrowChildren() {
    const CancellationToken token = Lifetime();
    std::vector<Ref<SceneObject>> children;
    for (const auto& child : Object().Children()) {
        child->SetLocalScale(child->LocalScale() / SCALE_DIVIDER);
        children.push_back(child.get());
    }
    // Goes through the copied list, as the children may change during a wait. An empty reference
    // is skipped but still takes its delay.
    for (const auto& child : children) {
        if (child) TweenTo(*child, "Scale", {1, 1}, animationDuration);
        const double next = Time::Real() + delayBetweenChildren;
        co_await WaitUntil([next] { return Time::Real() >= next; }, token);
        if (token.IsCancelled()) co_return;
    }
}

}  // namespace game
