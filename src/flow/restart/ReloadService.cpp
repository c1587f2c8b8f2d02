#include "content/localization/Localization.h"
#include "content/settings/SettingsModel.h"
#include "engine/core/Loop.h"
#include "flow/loading/LoadingScreen.h"
#include "flow/restart/GameSceneStateController.h"
#include "flow/restart/SavedRecords.h"
#include "framework/models/Store.h"
#include "framework/services/ServiceModule.h"
#include "framework/ui/ModalModel.h"
#include "framework/ui/ModalService.h"
#include "framework/ui/ScreenIds.h"
#include "platform/IProfileManager.h"
#include "platform/IUserAuthenticationService.h"
#include "stage/entities/EntitiesModel.h"
#include "state/files/ISavePoints.h"
#include "state/flow/IDependenciesManager.h"
#include "state/flow/IGameSceneService.h"
#include "state/flow/IReloadService.h"
#include "state/flow/LoadingModel.h"
#include "state/models/UserModel.h"

namespace game {

class ReloadService : public IReloadService, public std::enable_shared_from_this<ReloadService> {
  public:
    Task<> Reload(CancellationToken token) override;
    Task<> Finish(CancellationToken token) override;

    /** Id of the player whose game is loaded; empty when loading failed. */
    std::string Player;

  private:
    static void CloseEverything();
    static Task<> ReplaceGame(CancellationToken token);

    bool isReloading_ = false;
    CancellationSource latest_;
};

Task<> ReloadService::Reload(CancellationToken token) {
    Debug::Log("ReloadService.Reload", DebugChannels::APP_LIFE_CYCLE);
    latest_.Cancel();
    latest_ = CancellationSource::Linked(token);
    token = latest_.Token();
    isReloading_ = true;
    Player = Locator::Get<IUserAuthenticationService>()->ProfileID();
    CloseEverything();
    const Task<> replacing = ReplaceGame(token);
    co_await replacing.End();
    // A later reload has cancelled this one, and does the rest.
    if (token.IsCancelled()) co_return;
    isReloading_ = false;
    try {
        replacing.Result();
        Debug::Log("ReloadService.Reload Ends", DebugChannels::APP_LIFE_CYCLE);
    } catch (const std::exception& e) {
        Player.clear();
        Debug::LogException("Failed to reload game.", DebugChannels::APP_LIFE_CYCLE, e);
        Locator::Get<IModalService>()->ShowNotification("ErrorHandlerTitle", "ErrorHandlerDescription", "Ok");
    }
    // During the start there is no menu yet that would close the loading screen.
    if (!Locator::Find<IGameFSM>()) co_await LoadingScreen::Close(token);
}

Task<> ReloadService::Finish(CancellationToken token) {
    if (!isReloading_) return {};
    return WaitUntil([self = shared_from_this()] { return !self->isReloading_; }, token);
}

/** Ends the story and closes all screens, so that nothing that the other player has begun ends in this one's game. */
void ReloadService::CloseEverything() {
    if (const auto game = IGameSceneService::Running()) game->Abandon();
    GameSceneStateController::Forget();
    const auto fsm = Locator::Find<IGameFSM>();
    if (!fsm) return;
    Locator::Get<ModalModel>()->Asking.Renew();
    fsm->SetState(GameStates::MainMenu);
    const auto screens = Locator::Get<IScreenManager>();
    for (const std::string& id : screens->OpenedScreens()) {
        const bool isAnybodys = id == ScreenId::LOADING_SCREEN_ID || id == ScreenId::PERFORMANCE_TRACKER;
        if (!isAnybodys && screens->IsScreenOpened(id)) screens->CloseScreenImmediately(id);
    }
}

Task<> ReloadService::ReplaceGame(CancellationToken token) {
    Locator::Get<IProfileManager>()->HideProfileButton();
    co_await LoadingScreen::Show(token);
    token.ThrowIfCancelled();
    auto& progress = Model<LoadingModel>().LoadingPercentage;
    progress = 0;
    const auto savePoints = Locator::Get<ISavePoints>();
    co_await savePoints->Load(token);
    token.ThrowIfCancelled();
    progress = 0.2f;

    co_await SavedRecords::ReloadContent(token);
    auto& entities = Model<EntitiesModel>();
    const bool isNewProfile = entities.Entities.IsEmpty();
    if (isNewProfile) {
        // The model holds records that were replaced by newly loaded ones.
        Model<UserModel>().Reset();
        EntitiesModelExtensions::CreateEntitiesBasedOnDefinitions(entities);
    }
    SavedRecords::Put();
    SavedRecords::PutEconomy();
    progress = 0.4f;

    auto& language = Model<SettingsModel>().Language;
    language.ForceValueChange(static_cast<int64_t>(
        LocalizationUtilities::GetLanguage(isNewProfile ? SettingsModel::DEFAULT_LANGUAGE_VALUE : language.Value())));
    co_await SavedRecords::TakePictures(token);
    token.ThrowIfCancelled();
    progress = 0.6f;
    co_await savePoints->Save();
    token.ThrowIfCancelled();
    progress = 0.8f;
    const auto dependencies = Locator::Get<IDependenciesManager>();
    co_await dependencies->LearnSeason(token);
    token.ThrowIfCancelled();
    dependencies->ChangeCurrentContext(dependencies->CurrentContextName(), true, token);
}

/** Reloads whenever somebody else plays, also when that happened during the start. */
class ReloadServiceInitializer : public Component, public IInitializableAsync, public IShutdowneable {
  public:
    Task<> Init(CancellationToken token) override {
        LogLifeCycle(*this, "Init");
        service_ = std::make_shared<ReloadService>();
        Locator::Register<IReloadService>(service_);
        const auto users = Locator::Get<IUserAuthenticationService>();
        listening_ = users->OnUserChange.Subscribe([this, users = users.get()] {
            // Who signs in again goes on where they are.
            if (users->ProfileID() != service_->Player) service_->Reload(running_.Token()).Forget();
        });
        co_await users->CheckIsInitialProfile(token);
        // The first state is chosen by the game that is loaded.
        co_await service_->Finish(token);
        service_->Player = users->ProfileID();
    }
    void Shutdown() override {
        LogLifeCycle(*this, "Shutdown");
        running_.Cancel();
        listening_.Disconnect();
        Locator::Unregister<IReloadService>();
    }

  private:
    std::shared_ptr<ReloadService> service_;
    Connection listening_;
    CancellationSource running_;
};
REGISTER_COMPONENT(ReloadServiceInitializer)

}  // namespace game
