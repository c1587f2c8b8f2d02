#pragma once

#include "engine/motion/Tween.h"
#include "engine/scene/Template.h"
#include "framework/Game.h"

namespace game {

/** Moves something to a place, by itself or when told. A new start ends the one before, which then never completes. */
class PositionTweener : public Component {
  public:
    /** What moves. */
    Ref<SceneObject> tween;
    bool playOnAwake = false, playOnEnable = false;
    float duration = 0, delay = 0;
    EaseCurve animationCurve;
    int loop = 0;
    /** It moves to where this is; without it, to `vectorPosition`. */
    Ref<SceneObject> target;
    Vec3 vectorPosition;
    Calls onStart, onComplete;

    void TriggerTween() { TriggerTweenAsync({}).Forget(); }
    Task<> TriggerTweenAsync(CancellationToken token);

    void OnCreate() override;
    void OnEnable() override;

  protected:
    virtual Tween Move(TweenOptions options) = 0;

  private:
    CancellationSource cancellationTokenSource_;
};
BOOST_DESCRIBE_STRUCT(PositionTweener, (Component),
                      (tween, playOnAwake, playOnEnable, duration, delay, animationCurve, loop, target, vectorPosition,
                       onStart, onComplete, TriggerTween))

/** Moves an element on a canvas: places are measured from its anchors. */
class AnchorPositionTweener : public PositionTweener {
  protected:
    Tween Move(TweenOptions options) override;
};
BOOST_DESCRIBE_STRUCT(AnchorPositionTweener, (PositionTweener), ())

/** Moves an object to a place in the world, or one that is measured from its parent. */
class MoveTweener : public PositionTweener {
  public:
    bool localMove = false;

  protected:
    Tween Move(TweenOptions options) override;
};
BOOST_DESCRIBE_STRUCT(MoveTweener, (PositionTweener), (localMove))

}  // namespace game
