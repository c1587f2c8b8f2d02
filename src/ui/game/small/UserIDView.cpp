#include "ui/game/small/UserIDView.h"

#include "framework/services/Locator.h"
#include "platform/IUserAuthenticationService.h"
#include "platform/sdk/ProfilesApi.h"

namespace game {

REGISTER_COMPONENT(UserIDView)

static constexpr auto USER_ID_HEADER = "UserID: ";

void UserIDView::OnStart() {
    // An error may have come before anybody could sign in.
    const auto authentication = Locator::Find<IUserAuthenticationService>();
    const std::string id = authentication ? authentication->ProfileID() : "";
    userIDText->Text = id.empty() || id == varnet::ProfilesApi::NO_ID ? "" : USER_ID_HEADER + id;
}

}  // namespace game
