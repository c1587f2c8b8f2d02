/*
 * Counts the controllers as the pads whose name is not empty, so that a nameless entry counts as
 * none.
 */
#include "framework/ui/navigation/ControllerInputService.h"

#include <algorithm>

namespace game {

REGISTER_COMPONENT(ControllerInputManagerInitializer)

int GamepadInputService::ControllersCount() const {
    const auto& pads = Input::Pads();
    return static_cast<int>(std::count_if(pads.begin(), pads.end(), [](auto& name) { return !name.empty(); }));
}

}  // namespace game
