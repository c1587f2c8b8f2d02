#include "stage/effects/Effects.h"

#include "framework/Debug.h"

namespace game {

REGISTER_COMPONENT(EffectAnimation)
REGISTER_COMPONENT(EffectParticles)

void Effect::Log(const char* what) const { Debug::Log(what + Id(), "Effects"); }

void EffectAnimation::StartEffect() {
    Log("Start effect animation: ");
    Animator->SetTrigger(triggerToStart);
    if (!Ends.empty()) Locator::Get<IEffectsService>()->StopAllEffectsWithId(Ends);
}

void EffectAnimation::StopEffect() {
    Log("Stop effect animation: ");
    OnFinish.Notify(*this);
}

void EffectParticles::StartEffect() {
    Log("Start effect particles: ");
    Particles->Play();
    isPlaying_ = true;
}

void EffectParticles::StopEffect() {
    Log("Stop effect particles: ");
    Particles->Stop();
    isPlaying_ = false;
    OnFinish.Notify(*this);
}

void EffectParticles::OnUpdate() {
    if (isPlaying_ && !Particles->IsAlive()) StopEffect();
}

}  // namespace game
