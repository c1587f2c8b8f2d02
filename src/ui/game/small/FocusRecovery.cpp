/*
 * Looks at each update whether anything is selected and, when nothing is, selects the first listed
 * control that is active.
 */
#include "ui/game/small/FocusRecovery.h"

namespace game {

REGISTER_COMPONENT(FocusRecovery)

void FocusRecovery::OnCreate() {
    navService_ = Locator::Get<NavigationService<>>();
    controllerInputService_ = Locator::Get<IControllerInputService>();
}

void FocusRecovery::OnUpdate() {
    if (Selectable::Current() || !(Selectable::UsesKeys() || controllerInputService_->GetAButtonDown())) return;
    for (const std::string& id : selectableIds) {
        const auto item = navService_->GetNavItem(id);
        // An id without a nav item gives an empty control, so the loop goes on to the next.
        const auto control = item ? item->Selectable() : INavItem::Control();
        if (control && control->Object().IsActive()) return item->Select();
    }
}

}  // namespace game
