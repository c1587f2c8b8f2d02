#include "flow/loading/LoadingScreen.h"

#include "framework/models/Store.h"
#include "framework/ui/ScreenIds.h"
#include "framework/ui/ScreenManager.h"
#include "state/flow/LoadingModel.h"

namespace game {

bool LoadingScreen::IsOpen() { return Locator::Get<IScreenManager>()->IsScreenOpened(ScreenId::LOADING_SCREEN_ID); }

Task<> LoadingScreen::Show(CancellationToken token) {
    co_await WaitUntil([] { return !IsOpen() || !Model<LoadingModel>().IsClosing; }, token);
    if (token.IsCancelled() || IsOpen()) co_return;
    co_await Locator::Get<IScreenManager>()->ShowScreen(ScreenId::LOADING_SCREEN_ID, token);
}

Task<> LoadingScreen::Close(CancellationToken token) {
    if (IsOpen()) co_await Locator::Get<IScreenManager>()->CloseScreen(ScreenId::LOADING_SCREEN_ID, token);
}

}  // namespace game
