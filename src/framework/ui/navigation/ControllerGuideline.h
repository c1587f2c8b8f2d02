/*
 * Asks for the number of controllers on each tick and switches the object only when the answer
 * differs from the remembered one. OnCreate has to run first: it fetches both services and
 * registers for the ticks, which OnDestroy ends.
 */
#pragma once

#include "framework/services/TickManager.h"
#include "framework/ui/navigation/ControllerInputService.h"

namespace game {

/** Its object is there only while a controller is connected. */
class ControllerGuideline : public Component, public ITickable {
  public:
    void OnCreate() override;
    void OnDestroy() override { tickManager_->Unregister(this); }
    void Tick(float deltaTime) override;

  private:
    bool HasControllersConnected() const { return controllerInputService_->ControllersCount() > 0; }

    std::shared_ptr<ITickManager> tickManager_;
    std::shared_ptr<IControllerInputService> controllerInputService_;
    bool hadControllersConnected_ = false;
};

}  // namespace game
