#pragma once

#include "engine/motion/TweenPlayer.h"
#include "engine/ui/Particles.h"
#include "stage/effects/IEffectsService.h"

namespace game {

class Effect : public Component, public IEffect {
  public:
    bool onlySingleInstance = false;

    const std::string& Id() const override { return id_; }
    bool OnlySingleInstance() const override { return onlySingleInstance; }
    SceneObject& EffectObject() const override { return Object(); }
    void Setup(const std::string& id) override { id_ = id; }

  protected:
    void Log(const char* what) const;

  private:
    std::string id_;
};
BOOST_DESCRIBE_STRUCT(Effect, (Component), (onlySingleInstance))

/** Goes on until it is stopped, which its own animation may do. */
class EffectAnimation : public Effect {
  public:
    Ref<engine::Animator> Animator;
    std::string triggerToStart = "Play";
    /** The id of effects that this one takes over from. */
    std::string Ends;

    EffectAnimation() { onlySingleInstance = true; }
    void StartEffect() override;
    void StopEffect() override;
};
BOOST_DESCRIBE_STRUCT(EffectAnimation, (Effect), (Animator, triggerToStart, Ends, StopEffect))

/** Stops when its last particle is gone. */
class EffectParticles : public Effect {
  public:
    Ref<engine::Particles> Particles;

    void StartEffect() override;
    void StopEffect() override;
    void OnUpdate() override;

  private:
    bool isPlaying_ = false;
};
BOOST_DESCRIBE_STRUCT(EffectParticles, (Effect), (Particles))

}  // namespace game
