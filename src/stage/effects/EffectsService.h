#pragma once

#include "engine/scene/Template.h"
#include "framework/services/Modules.h"
#include "stage/effects/IEffectsService.h"

namespace game {

using EffectTemplates = OrderedMap<std::string, Ref<Template>>;

class EffectsService : public IEffectsService {
  public:
    EffectsService(EffectTemplates templates, Ref<SceneObject> container)
        : templates_(std::move(templates)), container_(std::move(container)) {}

    Ref<IEffect> PlayEffect(const std::string& id, Vec3 position = {}) override;
    void StopAllEffectsWithId(const std::string& id) override;
    /** Stops all. */
    void Shutdown();

  private:
    struct Playing {
        Ref<IEffect> Effect;
        Connection Finish;
    };
    void StopAll(const std::vector<Playing>& playing);
    void OnFinish(const IEffect& effect);

    const EffectTemplates templates_;
    const Ref<SceneObject> container_;
    OrderedMap<std::string, std::vector<Playing>> playing_;
};

class EffectsServiceInitializer : public Component, public IInitializable, public IShutdowneable {
  public:
    /** Templates by the ids of their effects; each has an IEffect on its root. */
    EffectTemplates effectTemplates;
    Ref<SceneObject> effectsContainer;

    void Init() override;
    void Shutdown() override;

  private:
    std::shared_ptr<EffectsService> service_;
};
BOOST_DESCRIBE_STRUCT(EffectsServiceInitializer, (Component), (effectTemplates, effectsContainer))

}  // namespace game
