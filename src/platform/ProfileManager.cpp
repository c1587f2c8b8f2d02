/*
 * Shows or hides the platform's profile button as the game wishes, and displays the player's name
 * or ID on a screen. Show and hide record the wish in isWanted_; Refresh compares it with isShown_
 * and tells the platform of a difference. While the loading screen is open, Refresh registers for
 * ticks instead, and Tick calls it again after a delay until the screen is gone.
 */
#include "platform/ProfileManager.h"

#include "engine/ui/Label.h"
#include "framework/localization/LocalizationManager.h"
#include "framework/ui/ScreenIds.h"
#include "framework/ui/ScreenManager.h"
#include "platform/sdk/VarnetGamesSdk.h"

namespace game {
namespace {

constexpr float LOADING_SCREEN_DELAY_SECONDS = 1;

varnet::AccessApi& Access() { return *VarnetGamesSdk::Instance().AccessApi; }

/** Empty, with an error in the log, when there is no profile. */
varnet::CurrentProfile ReadProfile(const char* what) {
    const auto log = [what](const std::string& why) {
        LogError(std::string("Failed getting profile ") + what + ": " + why);
    };
    try {
        const auto profile = VarnetGamesSdk::Instance().ProfilesApi->GetCurrentProfile();
        // An answer with an error is logged, and its data is returned all the same.
        if (profile.Error) log(profile.Error->ToText());
        return profile.Data;
    } catch (const std::exception& error) {
        log(error.what());
        return {};
    }
}

}  // namespace

VarnetProfileManager::VarnetProfileManager(std::shared_ptr<ITickManager> tickManager,
                                           std::shared_ptr<ConnectionService> connectionService)
    : tickManager_(std::move(tickManager)), connectionService_(std::move(connectionService)) {
    const auto hideOffline = [this](bool isConnected) {
        if (!isConnected) HideProfileButton();
    };
    listening_ += connectionService_->OnConnectionStatusChanged.Subscribe(hideOffline);
    listening_ += Access().OnVarnetUIShown.Subscribe([this] { OnProfileUIShown.Notify(); });
    listening_ += Access().OnVarnetUIHidden.Subscribe([this] { OnProfileUIHidden.Notify(); });
    hideOffline(connectionService_->IsConnected());
}

VarnetProfileManager::~VarnetProfileManager() {
    if (isTickRegistered_) tickManager_->Unregister(this);
}

std::string VarnetProfileManager::GetCurrentProfileDisplayName() const { return ReadProfile("display name").Handle; }
std::string VarnetProfileManager::GetCurrentProfileVarnetID() const { return ReadProfile("Varnet ID").PlayerID; }

void VarnetProfileManager::ShowProfileButton() {
    // An unset optional equals neither true nor false, so the first wish of either kind gets
    // through.
    if (isWanted_ == true || !connectionService_->IsConnected()) return;
    isWanted_ = true;
    Refresh();
}

void VarnetProfileManager::HideProfileButton() {
    // No check of the connection here, as losing it is itself a reason to hide.
    if (isWanted_ == false) return;
    isWanted_ = false;
    Refresh();
}

void VarnetProfileManager::Refresh() {
    const auto screens = Locator::Find<IScreenManager>();
    if (screens && screens->IsScreenOpened(ScreenId::LOADING_SCREEN_ID)) {
        // Each call during loading starts the wait anew, but registers only once. Wishes made
        // meanwhile overwrite each other, and the platform hears of the last one at most.
        waitTimeSeconds_ = LOADING_SCREEN_DELAY_SECONDS;
        if (!std::exchange(isTickRegistered_, true)) tickManager_->Register(shared_from_this());
        return;
    }
    // isShown_ starts unset, which differs from false, so a first hide is passed on as well.
    if (isShown_ == isWanted_) return;
    isShown_ = isWanted_;
    *isShown_ ? Access().ShowVarnetAccessButton() : Access().HideVarnetAccessButton();
}

void VarnetProfileManager::Tick(float deltaTime) {
    waitTimeSeconds_ -= deltaTime;
    // With a wait of 1 and frames of 0.25, the fourth tick reaches 0 and still returns; the fifth
    // acts.
    if (waitTimeSeconds_ >= 0) return;
    tickManager_->Unregister(this);
    // Cleared before Refresh, which registers again if loading still goes on.
    isTickRegistered_ = false;
    Refresh();
}

/** Shows "Profile: " or "Varnet ID: ", and what the platform knows. Switched off when that is nothing. */
class CurrentProfileView : public Component {
  public:
    Ref<Label> text;
    /** Shows the Varnet ID in place of the name that others see. */
    bool showVarnetID = false;

    void OnCreate() override {
        const auto profiles = Locator::Find<IProfileManager>();
        if (!profiles) LogError("Could not load profile manager");
        const std::string value = !profiles      ? ""
                                  : showVarnetID ? profiles->GetCurrentProfileVarnetID()
                                                 : profiles->GetCurrentProfileDisplayName();
        const char* const nobody = showVarnetID ? varnet::ProfilesApi::NO_ID : varnet::ProfilesApi::NO_HANDLE;
        // The platform has its own placeholders for a missing name or ID, and they count as
        // nothing, too.
        if (value.empty() || value == nobody) return Object().SetActive(false);
        if (const auto localization = Locator::Find<ILocalizationManager>()) {
            // The value is captured as read above; a change of language rewrites only the header
            // before it.
            languageChanging_ = localization->OnLanguageChanged.Subscribe([this, value](auto) { Show(value); });
        }
        Show(value);
    }

  private:
    void Show(const std::string& value) {
        const auto localization = Locator::Find<ILocalizationManager>();
        const char* const key = showVarnetID ? "ProfileVarnetIDHeader" : "ProfileHandleHeader";
        // Without a manager or a text for the key, the English header is used.
        const auto header = localization ? localization->TryGetLocalizedText(key) : std::nullopt;
        text->Text = header.value_or(showVarnetID ? "Varnet ID: " : "Profile: ") + value;
    }

    Connection languageChanging_;
};
BOOST_DESCRIBE_STRUCT(CurrentProfileView, (Component), (text, showVarnetID))
REGISTER_COMPONENT(CurrentProfileView)

}  // namespace game
