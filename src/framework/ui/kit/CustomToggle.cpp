/*
 * Passes the toggle's value to an animator, at creation when it is on and then with every change.
 */
#include "framework/ui/kit/CustomToggle.h"

namespace game {

REGISTER_COMPONENT(CustomToggle)

void CustomToggle::OnCreate() {
    const Ref<engine::Animator> animator = Object().Get<engine::Animator>();
    animating_ = ValueChanged.Subscribe([animator](bool isOn) { animator->SetBool("isOn", isOn); });
    Toggle::OnCreate();
    if (IsOn) animator->SetBool("isOn", true);
}

}  // namespace game
