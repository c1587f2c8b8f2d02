#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Layout.h"
#include "framework/Game.h"

namespace game {

/** The way in which things slide. */
enum class AnimationType { SlideUp, SlideDown, SlideLeft, SlideRight };
BOOST_DESCRIBE_ENUM(AnimationType, SlideUp, SlideDown, SlideLeft, SlideRight)

/**
 * Slides the children of its object into their places, one after the other, or inversed out of them. A new run takes
 * over from the one before. After a run that was cancelled, the layout group stays switched off.
 */
class LayoutTweener : public Component {
  public:
    AnimationType animationType = AnimationType::SlideRight;
    EaseCurve animationCurve;
    /** Places the children when nothing slides. */
    Ref<LayoutGroup> layoutGroup;
    /** Hidden until a run begins, and after an inversed one. */
    Ref<CanvasGroup> canvasGroup;
    bool triggerOnStart = true;
    /** Seconds for one child, and between the starts of two. */
    float animationTime = 0, itemDelaySeconds = 0;
    float startOffset = 0;

    void TriggerLayoutTweener() { TriggerLayoutTweener({}, false).Forget(); }
    void InvertedLayoutTweener() { TriggerLayoutTweener({}, true).Forget(); }
    Task<> TriggerLayoutTweener(CancellationToken token, bool inversed);
    void HideCanvasGroup();

    void OnCreate() override;

  private:
    struct Slide {
        Ref<SceneObject> Child;
        Vec3 Rest;
        /** The offset from `Rest` to which the child slides. */
        Vec2 To;
        Tween Motion;
        /** Shows the child so far from its resting place. Elements stay where their container places them. */
        void Place(Vec2 offset) const;
        Vec2 Offset() const;
    };
    void PlaceChildren(bool inversed);

    /** The children that are sliding. */
    std::vector<Slide> children_;
    CancellationSource cancellationTokenSource_;
};
BOOST_DESCRIBE_STRUCT(LayoutTweener, (Component),
                      (animationType, animationCurve, layoutGroup, canvasGroup, triggerOnStart, animationTime,
                       itemDelaySeconds, startOffset, (void())TriggerLayoutTweener, InvertedLayoutTweener,
                       HideCanvasGroup))

}  // namespace game
