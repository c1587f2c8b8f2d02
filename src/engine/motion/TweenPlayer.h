#pragma once

#include <array>

#include "engine/motion/Tween.h"
#include "engine/scene/Template.h"

namespace engine {

/**
 * Something of a scene object that can move, by name: up to four numbers. Parts of the engine add theirs with a static
 * object: Position, WorldPosition, Rotation, Scale; Color, Alpha and so on where those are defined.
 */
struct TweenProperty {
    using Value = std::array<float, 4>;
    TweenProperty(const char* name, int size, bool (*get)(SceneObject&, Value&),
                  void (*set)(SceneObject&, const Value&));
    /** Null when there is none. */
    static const TweenProperty* Find(std::string_view name);

    const char* Name;
    int Size;
    /** False when the object has nothing of the kind. */
    bool (*Get)(SceneObject&, Value&);
    void (*Set)(SceneObject&, const Value&);
};

/** Moves a property of the object from where it is to `to`. Rotation takes the shortest way. */
Tween TweenTo(SceneObject& object, std::string_view property, TweenProperty::Value to, double seconds,
              TweenOptions options = {});

/** One motion, as templates describe it. */
struct Motion {
    /** By default the object that it stands on. */
    Ref<SceneObject> Target;
    std::string Property = "Position";
    /**
     * A color, one number or several. Without From it begins where the property is when it begins to move; with it, it
     * also waits there for its delay to pass.
     */
    json::value From, To;
    /** From and To are differences to where the property was at first. */
    bool Relative = false;
    double Seconds = 0.3, Delay = 0;
    EaseCurve Ease = engine::Ease::OutQuad;
    int Loops = 1;
    bool PingPong = false, Unscaled = false;

    /** Target, property, seconds and so on come from here, the rest from `options`. Throws when they do not fit. */
    Tween Start(SceneObject& owner, TweenOptions options = {}) const;
};
BOOST_DESCRIBE_STRUCT(Motion, (),
                      (Target, Property, From, To, Relative, Seconds, Delay, Ease, Loops, PingPong, Unscaled))

/** Plays a motion that a template describes, by itself or when Tweens::Restart asks for its id. */
class TweenPlayer : public Component, public Motion {
  public:
    std::string Id;
    /** Plays each time it is enabled. */
    bool AutoPlay = true;
    Calls OnComplete;

    void OnCreate() override;
    void OnEnable() override;
    void OnDestroy() override;
    void Play();

  private:
    Tween tween_;
};
BOOST_DESCRIBE_STRUCT(TweenPlayer, (Component, Motion), (Id, AutoPlay, OnComplete, Play))

/**
 * Switches between named clips. A clip is a list of motions that start together, with calls at their times. When a clip
 * is interrupted, the calls that are still to come arrive at once.
 */
struct ClipEvent {
    double Time = 0;
    Calls Call;
};
BOOST_DESCRIBE_STRUCT(ClipEvent, (), (Time, Call))
struct Clip {
    std::vector<Motion> Motions;
    std::vector<ClipEvent> Events;
};
BOOST_DESCRIBE_STRUCT(Clip, (), (Motions, Events))

class Animator : public Component {
  public:
    OrderedMap<std::string, Clip> Clips;
    /** Which clips the two states of a parameter play: {"isOn": ["Off", "On"]}. */
    OrderedMap<std::string, std::vector<std::string>> Bools;
    /** Which clip a trigger plays; a trigger that is not listed plays the clip of its own name. */
    OrderedMap<std::string, std::string> Triggers;
    /** Played when it is first enabled. */
    std::string Initial;

    void SetBool(const std::string& name, bool value);
    void SetTrigger(const std::string& name);
    /** Interrupts the clip that is playing; its motions end where they are. */
    void Play(const std::string& clip);
    const std::string& Playing() const { return playing_; }
    /** Part of the clip that has passed, 1 at its end. */
    float NormalizedTime() const;

    void OnEnable() override;
    void OnStart() override;
    void OnUpdate() override;
    void OnDisable() override;

  private:
    void Interrupt();

    OrderedMap<std::string, bool> bools_;
    std::string playing_;
    /** The clip with endless motions that was playing when this was switched off. */
    std::string endless_;
    std::vector<Tween> tweens_;
    std::vector<ClipEvent> due_;
    double started_ = 0, length_ = 0;
};
BOOST_DESCRIBE_STRUCT(Animator, (Component), (Clips, Bools, Triggers, Initial))

}  // namespace engine
