#pragma once

#include "framework/services/Modules.h"

namespace game {

/** "NameOfTheModule.Init" and the like, as written by the module itself. */
void LogLifeCycle(const Component& module, const char* operation);

/**
 * The module of a service that needs nothing to be made: registers it under its interface, and takes it back.
 *
 *     using ActionRouterInitializer = ServiceModule<IActionRouter, ActionRouter>;
 *     REGISTER_COMPONENT(ActionRouterInitializer)
 */
template <class Interface, class Service>
class ServiceModule : public Component, public IInitializable, public IShutdowneable {
  public:
    void Init() override {
        LogLifeCycle(*this, "Init");
        Locator::Register<Interface, Service>();
    }
    void Shutdown() override {
        LogLifeCycle(*this, "Shutdown");
        Locator::Unregister<Interface>();
    }
};

}  // namespace game
