/*
 * Signs the player in and keeps ID, handle and language in step with the platform. Init registers
 * the services and then waits for Authenticate, which repeats its request until it succeeds or is
 * cancelled. Meanwhile OnPlayerAccessChanged signs in again when nobody has access, or takes over
 * a new player and raises the events around the change. CheckIsInitialProfile compares the current
 * ID with that of the first sign-in and raises OnUserChange if they differ.
 */
#include "platform/UserAuthenticationService.h"

#include "framework/services/ServiceModule.h"
#include "framework/ui/ScreenIds.h"
#include "framework/ui/ScreenManager.h"
#include "platform/ProfileManager.h"

namespace game {

REGISTER_COMPONENT(UserAuthenticationInitializer)

namespace {

constexpr auto CHANNEL = "Authentication";
constexpr double VARNET_TOASTER_TIME = 5, retryTime = 0.5;

std::string IdOf(const std::optional<varnet::PlayerAccessInfo>& player) { return player ? player->PlayerId : ""; }

/** A coroutine, so that the task fails where the phone's own call throws at once. */
VarnetTask<varnet::PlayerAccessInfo> RequestAccess() {
    co_return co_await VarnetGamesSdk::Instance().AccessApi->RequestPlayerAccess();
}

}  // namespace

VarnetUserAuthenticationService::VarnetUserAuthenticationService(std::shared_ptr<IProfileManager> profileManager)
    : profileManager_(std::move(profileManager)) {
    listening_ = VarnetGamesSdk::Instance().AccessApi->OnPlayerAccessChanged.Subscribe(
        [this](const varnet::PlayerAccessEvent& event) { OnPlayerAccessChanged(event); });
}

void VarnetUserAuthenticationService::Shutdown() {
    // Disconnected first: a late event could otherwise start a new sign-in after the cancellation.
    listening_.Disconnect();
    authenticating_.Cancel();
}

Task<bool> VarnetUserAuthenticationService::Authenticate(CancellationToken token) {
    while (!token.IsCancelled()) {
        Debug::Log("Authenticating in Varnet", CHANNEL);
        const auto access = RequestAccess();
        co_await access.End();
        if (token.IsCancelled()) break;
        try {
            // The result is read inside the try, so a failed request leads to the retry below,
            // just like an error in the answer.
            if (const auto& error = access.Result().Error) {
                throw std::runtime_error("Failed to login with error: " + error->ToText());
            }
            // Not awaited, so the sign-in need not last until the button is hidden again.
            ShowLoginToaster(token).Forget();
            ReadProfile();
            Debug::Log("Profile authenticated: " + profileID_, CHANNEL);
            // Only the first sign-in counts; a later one leaves this ID alone, so that
            // CheckIsInitialProfile can see a difference.
            if (initialProfileID_ == "NoUser") initialProfileID_ = profileID_;
            co_return true;
        } catch (const std::exception& error) {
            Debug::LogException("Failed to authenticate in Varnet. Retrying...", CHANNEL, error);
        }
        // C++ allows no co_await in a catch block, so the wait comes after it.
        co_await WaitDelay(retryTime, token);
    }
    co_return false;
}

void VarnetUserAuthenticationService::ReadProfile() {
    // A player who prefers no language does not get that of the player before.
    Device().Language = deviceLanguage_;
    const auto profile = VarnetGamesSdk::Instance().ProfilesApi->GetCurrentProfile().Data;
    profileID_ = profile.PlayerID;
    profileHandle_ = profile.Handle;
    const bool hasLanguage =
        !profile.PreferredLanguage.empty() && profile.PreferredLanguage != varnet::ProfilesApi::NO_LANGUAGE;
    if (hasLanguage) Device().Language = profile.PreferredLanguage;
}

Task<> VarnetUserAuthenticationService::ShowLoginToaster(CancellationToken token) {
    profileManager_->ShowProfileButton();
    co_await WaitDelay(VARNET_TOASTER_TIME, token);
    if (token.IsCancelled()) co_return;
    const auto screens = Locator::Find<IScreenManager>();
    // On the home tab the button stays.
    if (!screens || !screens->IsScreenOpened(ScreenId::HOME_TAB)) profileManager_->HideProfileButton();
}

void VarnetUserAuthenticationService::OnPlayerAccessChanged(const varnet::PlayerAccessEvent& event) {
    const std::string previous = IdOf(event.Previous), current = IdOf(event.Current);
    Debug::Log("The player with access changed from \"" + previous + "\" to \"" + current + "\"", CHANNEL);
    if (!event.Current) {
        // Runs on authenticating_, not on the token given to Init, so that Shutdown can cancel it.
        Authenticate(authenticating_.Renew()).Forget();
    } else if (!current.empty() && current != previous) {
        // Comes before ReadProfile, so that listeners still find the former player's ID in
        // ProfileID().
        OnUserLeaving.Notify();
        Debug::Log("OnUserChange event triggered", CHANNEL);
        try {
            ReadProfile();
        } catch (const std::exception& error) {
            // The new player counts, profile or not.
            Debug::LogException("The new player has no profile yet", CHANNEL, error);
            profileHandle_.clear();
        }
        // The event's ID has the last word over the one in the profile.
        profileID_ = current;
        // A player who comes back during the start has to be loaded again, too.
        initialProfileID_.clear();
        OnUserChange.Notify();
    }
}

Task<> VarnetUserAuthenticationService::CheckIsInitialProfile(CancellationToken token) {
    // After a change from A to B and back to A, the initial ID is empty and differs from A, so the
    // event is raised.
    if (initialProfileID_ == profileID_) co_return;
    OnUserChange.Notify();
    co_await WaitFrame(token);
}

Task<> UserAuthenticationInitializer::Init(CancellationToken token) {
    LogLifeCycle(*this, "Init");
    const auto profileManager =
        std::make_shared<VarnetProfileManager>(Locator::Get<ITickManager>(), Locator::Get<ConnectionService>());
    Locator::Register<IProfileManager>(profileManager);
    userAuthenticationService_ = std::make_shared<VarnetUserAuthenticationService>(profileManager);
    Locator::Register<IUserAuthenticationService>(userAuthenticationService_);
    // The services are registered before this wait, so others can find them while the sign-in goes
    // on.
    const bool isSignedIn = co_await userAuthenticationService_->Authenticate(token);
    if (!isSignedIn) Debug::Log("Authentication cancelled", CHANNEL);
}

void UserAuthenticationInitializer::Shutdown() {
    LogLifeCycle(*this, "Shutdown");
    userAuthenticationService_->Shutdown();
    Locator::Unregister<IProfileManager>();
    Locator::Unregister<IUserAuthenticationService>();
}

}  // namespace game
