#include "content/assets/IAssetManager.h"
#include "content/audio/AudioUtils.h"
#include "content/records/AudioConfig.h"
#include "engine/core/Until.h"
#include "framework/ScreenOrientation.h"
#include "framework/models/Store.h"
#include "framework/ui/ScreenIds.h"
#include "framework/ui/ScreenManager.h"
#include "platform/IProfileManager.h"
#include "state/files/DelayedSavingManager.h"
#include "ui/menu/main/MenuPresenter.h"

namespace game {

/** Opens the menu when no save is on its way to the cloud, or takes too long. */
class MenuInitializer : public Component, public IInitializableAsync, public IShutdowneable {
  public:
    Task<> Init(CancellationToken token) override;
    void Shutdown() override;

  private:
    Task<> BeginMusic(CancellationToken token);
    Task<> ShowAgain(CancellationToken token);

    std::shared_ptr<IScreenManager> screenManager_;
    Connection turning_;
    CancellationSource music_;
};

REGISTER_COMPONENT(MenuInitializer)

Task<> MenuInitializer::Init(CancellationToken token) {
    LogLifeCycle(*this, "Init");
    screenManager_ = Locator::Get<IScreenManager>();
    co_await Until(Locator::Get<DelayedSavingManager>()->WaitUntilFlush(token), token);
    const Task<> showing = screenManager_->ShowScreen(ScreenId::MAIN_MENU, token);
    Model<TurningMenu>() = {};
    co_await showing;
    if (token.IsCancelled()) {
        screenManager_ = nullptr;
        co_return;
    }
    turning_ = OnTurn([this] { ShowAgain(music_.Token()).Forget(); });
    BeginMusic(music_.Token()).Forget();
}

/** It is long, and the pictures that the player waits for come first. */
Task<> MenuInitializer::BeginMusic(CancellationToken token) {
    co_await Until([assets = Locator::Get<IAssetManager>()] { return !assets->IsLoading(); }, token);
    co_await AudioUtils::PlayMusic(Locator::Get<AudioTRNConfig>()->MenuMusicTRN, token);
}

/** Each orientation has a menu of its own. */
Task<> MenuInitializer::ShowAgain(CancellationToken token) {
    if (!screenManager_->IsScreenOpened(ScreenId::MAIN_MENU)) co_return;
    Model<TurningMenu>() = {.IsTurning = true};
    screenManager_->CloseScreenImmediately(ScreenId::MAIN_MENU);
    // The menu's tab is destroyed with it, at the end of the coming frame.
    co_await WaitFrame(token);
    co_await WaitFrame(token);
    if (token.IsCancelled()) co_return;
    const Task<> showing = screenManager_->ShowScreen(ScreenId::MAIN_MENU, token);
    Model<TurningMenu>() = {};
    co_await showing;
}

void MenuInitializer::Shutdown() {
    LogLifeCycle(*this, "Shutdown");
    music_.Cancel();
    turning_.Disconnect();
    Locator::Get<IProfileManager>()->HideProfileButton();
    if (screenManager_ && screenManager_->IsScreenOpened(ScreenId::MAIN_MENU))
        screenManager_->CloseScreenImmediately(ScreenId::MAIN_MENU);
    screenManager_ = nullptr;
}

}  // namespace game
