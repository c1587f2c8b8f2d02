#include "framework/ui/kit/LayoutTweener.h"

#include "engine/motion/TweenPlayer.h"

namespace game {

REGISTER_COMPONENT(LayoutTweener)

void LayoutTweener::OnCreate() {
    if (!triggerOnStart) return;
    HideCanvasGroup();
    TriggerLayoutTweener();
}

void LayoutTweener::HideCanvasGroup() {
    if (canvasGroup) canvasGroup->Alpha = 0;
}

Task<> LayoutTweener::TriggerLayoutTweener(CancellationToken token, bool inversed) {
    token = CancellationSource::Linked(token, cancellationTokenSource_.Renew(), Lifetime()).Token();
    co_await WaitFrame(token);
    if (token.IsCancelled()) co_return;
    if (layoutGroup) layoutGroup->SetEnabled(false);
    PlaceChildren(inversed);
    if (canvasGroup) canvasGroup->Alpha = 1;

    std::vector<Task<>> slides;
    for (size_t i = 0; i < children_.size(); ++i) {
        auto& [child, rest, to, motion] = children_[i];
        if (!child) continue;
        motion = TweenTo(*child, "Position", {to.X, to.Y, to.Z}, animationTime, {.Ease = animationCurve});
        slides.push_back(motion.End(token));
        if (!token.IsCancelled()) co_await WaitDelay(itemDelaySeconds, token);
    }
    co_await AwaitAll(slides);
    if (token.IsCancelled()) co_return;
    children_.clear();
    if (inversed) HideCanvasGroup();
    if (layoutGroup) layoutGroup->SetEnabled(true);
}

void LayoutTweener::PlaceChildren(bool inversed) {
    for (auto& [child, rest, to, motion] : std::exchange(children_, {})) {
        motion.Kill();
        if (child) child->SetLocalPosition(rest);
    }
    static constexpr Vec2 directions[] = {{0, -1}, {0, 1}, {1, 0}, {-1, 0}};
    const Vec3 offset = directions[static_cast<int>(animationType)] * startOffset;
    const bool isStacked = animationType == AnimationType::SlideUp || animationType == AnimationType::SlideDown;
    for (const auto& child : Object().Children()) {
        const Vec3 rest = child->LocalPosition();
        children_.push_back({child.get(), rest, inversed ? rest + offset : rest, {}});
        if (inversed) continue;
        // Up and down, all come from where the first one waits.
        const Vec3 from = isStacked ? children_.front().Child->LocalPosition() : rest;
        child->SetLocalPosition(from + offset);
    }
}

}  // namespace game
