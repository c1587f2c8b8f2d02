#include "content/settings/SettingsModel.h"
#include "content/settings/SettingsServices.h"
#include "engine/core/AtMost.h"
#include "engine/scene/Engine.h"
#include "framework/services/ActionRouter.h"
#include "framework/ui/ScreenIds.h"
#include "state/files/DelayedSavingManager.h"
#include "state/files/SavePoints.h"
#include "state/flow/InitialStartupDialog.h"
#include "state/flow/LoadingScreenConfig.h"
#include "state/models/LoginModel.h"

namespace game {
namespace {

/** Stops sending when another device was started last: this one must not write over its saves. */
Task<> CheckPlayingFromAnotherDevice() {
    const auto logins = Locator::Get<IModelFileHandler<LoginModel>>();
    logins->Clear();
    co_await logins->LoadModel();
    if (!Model<LoginModel>().IsLastLoginFromDifferentDevice) co_return;
    Locator::Get<DelayedSavingManager>()->StopFlush();
    Locator::Get<IModalService>()->ShowNotification(
        "PlayingFromAnotherDeviceTitle", "PlayingFromAnotherDeviceDescription", "Quit", [] { Engine::Quit(); });
}

/** Waits until no other dialog needs an answer. */
Task<> TellThatSavingFailed(SaveFailure failure) {
    const auto screens = Locator::Get<IScreenManager>();
    co_await WaitUntil([=] { return !screens->IsScreenOpened(UIConstants::MODAL_SCREEN_ID); });
    const char* const description = failure == SaveFailure::AnotherGameRuns ? "SaveFailedAnotherGame"
                                    : failure == SaveFailure::CannotRead    ? "SaveFailedUnreadable"
                                                                            : "SaveFailedDescription";
    Locator::Get<IModalService>()->ShowNotification("SaveFailedTitle", description, "Ok");
}

}  // namespace

/** Brings the player's saved game, and keeps it from then on. */
class ModelsInitializer : public Component, public IInitializableAsync, public IShutdowneable {
  public:
    Task<> Init(CancellationToken token) override {
        LogLifeCycle(*this, "Init");
        const auto screens = Locator::Get<IScreenManager>();
        const auto localization = Locator::Get<ILocalizationManager>();
        const auto savePoints = std::make_shared<SavePoints>(
            std::make_shared<DataConflictResolver>(screens, Locator::Get<IModalService>(), localization));
        listening_ += savePoints->OnSaveFailed.Subscribe(
            [](SaveFailure failure, const std::string&) { TellThatSavingFailed(failure).Forget(); });
        co_await savePoints->Load(token);
        if (token.IsCancelled()) co_return;

        savePoints_ = savePoints;
        savePoints_->RegisterHandlers(true);
        Locator::Register<ISavePoints>(savePoints_);
        auto& settings = Model<SettingsModel>();
        ApplySettings(settings, listening_);
        listening_ += Locator::Get<IActionRouter>()->Subscribe(
            "ResumeGameEvent", [](const std::any&) { CheckPlayingFromAnotherDevice().Forget(); });
        const Task<> saving = savePoints_->Save(token);

        // The localization loads the player's language by itself.
        co_await WaitUntil([&] { return static_cast<int64_t>(localization->CurrentLanguage()) == settings.Language; },
                           token);
        // The loading screen comes with its logo, unless that takes long.
        const std::string logo = Locator::Get<LoadingScreenConfig>()->LogoTRN();
        if (!logo.empty()) {
            co_await AtMost(0.1, Locator::Get<IAssetManager>()->LoadAssets<Texture>({logo}, token), token);
        }
        co_await saving;
        co_await screens->ShowScreen(ScreenId::LOADING_SCREEN_ID, token);
        for (const auto& dialog : Locator::GetAll<InitialStartupDialog>()) dialog->Close();
    }
    void Shutdown() override {
        LogLifeCycle(*this, "Shutdown");
        listening_.Clear();
        if (!savePoints_) return;
        savePoints_->RegisterHandlers(false);
        Locator::Unregister<ISavePoints>();
    }

  private:
    std::shared_ptr<SavePoints> savePoints_;
    Connections listening_;
};
REGISTER_COMPONENT(ModelsInitializer)

}  // namespace game
