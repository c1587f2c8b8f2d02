#pragma once

#include "engine/core/Event.h"
#include "engine/scene/SceneObject.h"
#include "framework/Game.h"

namespace game {

/** Something short to look at. A component of its template's root. */
class IEffect {
  public:
    virtual ~IEffect() = default;
    Event<IEffect&> OnFinish;

    virtual const std::string& Id() const = 0;
    virtual bool OnlySingleInstance() const = 0;
    virtual SceneObject& EffectObject() const = 0;
    virtual void Setup(const std::string& id) = 0;
    virtual void StartEffect() = 0;
    virtual void StopEffect() = 0;
};

/** Plays effects by id: "SwipeStart", "SwipeEnd", "Overlay", "Flash" and whatever else the scene has templates for. */
class IEffectsService {
  public:
    virtual ~IEffectsService() = default;
    /** None, with an error in the log, when there is no such effect, or it plays already and may do so only once. */
    virtual Ref<IEffect> PlayEffect(const std::string& id, Vec3 position = {}) = 0;
    virtual void StopAllEffectsWithId(const std::string& id) = 0;
};

}  // namespace game
