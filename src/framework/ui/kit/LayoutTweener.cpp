/*
 * Slides children by tweening their offsets from their resting places, with a delay between the
 * starts. Each run cancels the one before, waits a frame, and lets PlaceChildren record the
 * children in `children_` before the tweens start. A run that is cancelled after that leaves its
 * slides there, and the next one uses them to stop the old tweens and put the children back. The
 * layout group is off while things slide and comes on again when a run gets to its end.
 */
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
    // Kept apart from the linked token, to tell a newer run from a cancel by the caller or the end
    // of this object.
    const CancellationToken latest = cancellationTokenSource_.Renew();
    token = CancellationSource::Linked(token, latest, Lifetime()).Token();
    // Children that slide in are hidden until they have left their goals.
    const bool hides = !inversed && children_.empty();
    if (hides && !canvasGroup) canvasGroup = Object().Get<CanvasGroup>();
    if (hides && !canvasGroup) canvasGroup = Object().Add<CanvasGroup>();
    if (hides) HideCanvasGroup();
    co_await WaitFrame(token);
    if (token.IsCancelled()) {
        // No newer run has taken over, so nobody else would show the children that were hidden
        // above. Otherwise the alpha is left to the newer run.
        if (hides && !latest.IsCancelled() && canvasGroup) canvasGroup->Alpha = 1;
        co_return;
    }
    // The group places the children itself and would work against the slides.
    if (layoutGroup) layoutGroup->SetEnabled(false);
    PlaceChildren(inversed);
    if (canvasGroup) canvasGroup->Alpha = 1;

    std::vector<Task<>> slides;
    for (size_t i = 0; i < children_.size(); ++i) {
        Slide& slide = children_[i];
        if (!slide.Child) continue;
        // The tween gets its own copy of the slide, because `children_` can be emptied or filled
        // anew while it plays.
        slide.Motion =
            TweenValue(slide.Offset(), slide.To, animationTime, [slide](Vec2 offset) { slide.Place(offset); },
                       {.Ease = animationCurve, .Target = slide.Child});
        slides.push_back(slide.Motion.End(token));
        if (!token.IsCancelled()) co_await WaitDelay(itemDelaySeconds, token);
    }
    co_await AwaitAll(slides);
    if (token.IsCancelled()) co_return;
    // Emptied at the end of a full run, so that the next one does not take these for slides that
    // were broken off, and hides the children again before it slides them in.
    const auto moved = std::exchange(children_, {});
    if (inversed) HideCanvasGroup();
    if (!layoutGroup) co_return;
    for (const Slide& slide : moved) slide.Place({});
    layoutGroup->SetEnabled(true);
}

void LayoutTweener::Slide::Place(Vec2 offset) const {
    if (!Child) return;
    if (Element* const element = Element::On(*Child)) {
        element->Offset = offset;
    } else {
        Child->SetLocalPosition(Rest + Vec3(offset));
    }
}

// The reverse of Place: how far the child is from its rest now, which is where its tween starts.
// The child has to exist.
Vec2 LayoutTweener::Slide::Offset() const {
    const Element* const element = Element::On(*Child);
    return element ? element->Offset.Get() : (Child->LocalPosition() - Rest).XY();
}

void LayoutTweener::PlaceChildren(bool inversed) {
    for (const Slide& slide : std::exchange(children_, {})) {
        // Stopped before the children are put back, or the old tweens would move them again. The
        // loop below needs them at rest, since it reads their places as the new resting places.
        Tween(slide.Motion).Kill();
        slide.Place({});
    }
    static constexpr Vec2 directions[] = {{0, -1}, {0, 1}, {1, 0}, {-1, 0}};
    // The table follows the order of AnimationType and names the side that children come from:
    // with a `startOffset` of 50, SlideUp gives {0, -50} and SlideLeft {50, 0}.
    const Vec2 offset = directions[static_cast<int>(animationType)] * startOffset;
    const bool isStacked = animationType == AnimationType::SlideUp || animationType == AnimationType::SlideDown;
    for (const auto& child : Object().Children()) {
        const Vec3 rest = child->LocalPosition();
        const Slide& slide = children_.emplace_back(Slide{child.get(), rest, inversed ? offset : Vec2(), {}});
        if (inversed) continue;
        // Children that slide up or down all start from the first one's place.
        const Vec3 from = isStacked ? children_.front().Child->LocalPosition() : rest;
        slide.Place((from - rest).XY() + offset);
    }
}

}  // namespace game
