#include "ui/game/small/UserIDView.h"

#include "framework/services/Locator.h"
#include "platform/IUserAuthenticationService.h"

namespace game {

REGISTER_COMPONENT(UserIDView)

static constexpr auto USER_ID_HEADER = "UserID: ";

void UserIDView::OnStart() {
    // An error may have come before anybody could sign in.
    const auto services = Locator::GetAll<IUserAuthenticationService>();
    userIDText->Text = services.empty() ? "" : USER_ID_HEADER + services.front()->ProfileID();
}

}  // namespace game
