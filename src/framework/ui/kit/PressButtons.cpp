/*
 * Each click flips the state, and both clicks and outside callers go through SetPressedState,
 * which stores it before the subclass shows it in its own way.
 */
#include "framework/ui/kit/PressButtons.h"

namespace game {

REGISTER_COMPONENT(PressButtonAnimation)
REGISTER_COMPONENT(PressButtonToggle)

void PressButton::OnCreate() {
    pressing_ = pressButton->Clicked.Subscribe([this] { SetPressedState(!pressed_); });
}

void PressButton::SetPressedState(bool state) {
    pressed_ = state;
    ShowPressed(state);
}

void PressButtonAnimation::ShowPressed(bool pressed) {
    pressButton->Object().Get<Animator>()->SetTrigger(pressed ? "Pressed" : "Normal");
}

}  // namespace game
