#include "ui/game/small/UserIDView.h"

#include "framework/services/Locator.h"
#include "platform/IUserAuthenticationService.h"

namespace game {

REGISTER_COMPONENT(UserIDView)

static constexpr auto USER_ID_HEADER = "UserID: ";

void UserIDView::OnStart() {
    // An error may have come before anybody could sign in.
    const auto authentication = Locator::Find<IUserAuthenticationService>();
    userIDText->Text = authentication ? USER_ID_HEADER + authentication->ProfileID() : "";
}

}  // namespace game
