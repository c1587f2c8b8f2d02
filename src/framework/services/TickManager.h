#pragma once

#include "framework/services/Modules.h"

namespace game {

/** Something that is no component and wants a call in every frame. */
class ITickable {
  public:
    virtual ~ITickable() = default;
    /** Game time in seconds, the same for all in a frame. */
    virtual void Tick(float deltaTime) = 0;
};

class ITickManager {
  public:
    virtual ~ITickManager() = default;
    /** Keeps no tickable alive; a second registration is ignored. */
    virtual void Register(const std::shared_ptr<ITickable>& tickable) = 0;
    virtual void Unregister(const ITickable* tickable) = 0;
};

/**
 * Ticks in the order of registration, by a live list: who comes during a frame is ticked in it, and when one leaves
 * during its own tick, the next one is passed over until the next frame.
 */
class TickManager : public Component, public ITickManager, public IInitializable, public IShutdowneable {
  public:
    void Init() override { Locator::Register<ITickManager>(this); }
    void Shutdown() override { Locator::Unregister<ITickManager>(); }
    void Register(const std::shared_ptr<ITickable>& tickable) override;
    void Unregister(const ITickable* tickable) override;
    void OnUpdate() override;

  private:
    struct Entry {
        const ITickable* Identity;
        std::weak_ptr<ITickable> Tickable;
    };
    std::vector<Entry> tickables_;
};

}  // namespace game
