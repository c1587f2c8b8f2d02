#include "framework/ui/navigation/ControllerGuideline.h"

#include "engine/scene/SceneObject.h"

namespace game {

REGISTER_COMPONENT(ControllerGuideline)

void ControllerGuideline::OnCreate() {
    tickManager_ = Locator::Get<ITickManager>();
    controllerInputService_ = Locator::Get<IControllerInputService>();
    hadControllersConnected_ = HasControllersConnected();
    Object().SetActive(hadControllersConnected_);
    // It also has to hear of controllers while it is switched off.
    tickManager_->Register(std::shared_ptr<ITickable>(shared_from_this(), this));
}

void ControllerGuideline::Tick(float) {
    const bool has = HasControllersConnected();
    if (std::exchange(hadControllersConnected_, has) != has) Object().SetActive(has);
}

}  // namespace game
