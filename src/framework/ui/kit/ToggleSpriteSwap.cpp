/*
 * Finds the toggle and the image that belongs to it, then changes the image's sprite with the
 * toggle's value.
 */
#include "framework/ui/kit/ToggleSpriteSwap.h"

#include "framework/Debug.h"

namespace game {

REGISTER_COMPONENT(ToggleSpriteSwap)

void ToggleSpriteSwap::OnCreate() {
    if (!toggle) toggle = Object().Get<Toggle>();
    if (!toggle) {
        Debug::LogError("Failed to use ToggleSpriteSwap, there is no toggle set up on " + Object().Name, "Menu",
                        &Object());
        return;
    }
    targetImage_ = (toggle->Target ? toggle->Target->Object() : toggle->Object()).Get<Image>();
    changing_ = toggle->ValueChanged.Subscribe([this](bool isOn) { Show(isOn); });
    // Without this the image would keep its sprite until the toggle's first change.
    Show(toggle->IsOn);
}

}  // namespace game
