#include "flow/restart/RestartBehindDialog.h"

#include "framework/Debug.h"
#include "framework/ui/ModalModel.h"
#include "framework/ui/ModalService.h"
#include "framework/ui/ScreenManager.h"
#include "state/flow/IRestartService.h"

namespace game {

Task<bool> RestartBehindDialog(std::string titleKey, std::string descriptionKey, bool fullReset) {
    const auto modal = Locator::Get<IModalService>();
    modal->ShowLoading(titleKey, descriptionKey);
    const Task<> restart = Locator::Get<IRestartService>()->Restart({}, false, fullReset);
    co_await restart.End();
    // If another player has signed in, the dialog may be asking them something.
    const bool isOurs = Locator::Get<ModalModel>()->Type == ModalType::Loading;
    if (isOurs && Locator::Get<IScreenManager>()->IsScreenOpened(UIConstants::MODAL_SCREEN_ID)) co_await modal->Close();
    try {
        restart.Result();
        co_return true;
    } catch (const OperationCancelled&) {
    } catch (const std::exception& error) {
        Debug::LogException("The story cannot begin again", DebugChannels::APP_LIFE_CYCLE, error);
        modal->ShowNotification("ErrorHandlerTitle", "ErrorHandlerDescription", "Ok");
    }
    co_return false;
}

}  // namespace game
