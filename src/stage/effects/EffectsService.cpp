#include "stage/effects/EffectsService.h"

#include "framework/services/ServiceModule.h"

namespace game {

REGISTER_COMPONENT(EffectsServiceInitializer)

static constexpr auto EFFECTS = "Effects";

Ref<IEffect> EffectsService::PlayEffect(const std::string& id, Vec3 position) {
    const auto* const found = templates_.Find(id);
    if (!found) {
        Debug::LogError("There is no effect template with the id " + id, EFFECTS);
        return {};
    }
    auto* const effect = Instantiate<IEffect>(*found, container_.Get());
    auto& playing = playing_[id];
    if (effect->OnlySingleInstance() && !playing.empty()) {
        Debug::LogError("Try to execute an OnlySingleInstance effect that is already created: " + id, EFFECTS);
        effect->EffectObject().Destroy();
        return {};
    }
    effect->EffectObject().SetPosition(position);
    playing.push_back({effect, effect->OnFinish.Subscribe([this](const IEffect& ended) { OnFinish(ended); })});
    effect->Setup(id);
    effect->StartEffect();
    return effect;
}

void EffectsService::StopAllEffectsWithId(const std::string& id) {
    if (const auto* const playing = playing_.Find(id)) return StopAll(*playing);
    Debug::LogWarning("Could not find any active effects with the id " + id, EFFECTS);
}

void EffectsService::StopAll(const std::vector<Playing>& playing) {
    std::vector<Ref<IEffect>> effects;
    for (const auto& one : playing) effects.push_back(one.Effect);
    for (auto effect = effects.rbegin(); effect != effects.rend(); ++effect) {
        if (*effect) (*effect)->StopEffect();
    }
}

void EffectsService::OnFinish(const IEffect& effect) {
    auto* const playing = playing_.Find(effect.Id());
    if (!playing) return Debug::LogWarning("Could not find any active effects with the id " + effect.Id(), EFFECTS);
    if (std::erase_if(*playing, [&](const Playing& one) { return one.Effect == &effect; }) == 0) return;
    effect.EffectObject().Destroy();
    Debug::Log("Destroy effect: " + effect.Id(), EFFECTS);
}

void EffectsService::Shutdown() {
    for (size_t i = playing_.Count(); i-- > 0;) StopAll(playing_.EntryAt(i).second);
}

void EffectsServiceInitializer::Init() {
    LogLifeCycle(*this, "Init");
    service_ = std::make_shared<EffectsService>(effectTemplates, effectsContainer);
    Locator::Register<IEffectsService>(service_);
}

void EffectsServiceInitializer::Shutdown() {
    LogLifeCycle(*this, "Shutdown");
    service_->Shutdown();
    Locator::Unregister<IEffectsService>();
}

}  // namespace game
