/*
 * Holds the platform's feature switches and answers whether one is on. The initializer reads the
 * defaults for the current platform, the service lays values kept in Preferences over them, and an
 * environment variable can turn on the automatic switches for this run. The set of names is fixed
 * in the constructor; setters change values and tell listeners, but add nothing. The locator must
 * already hold the screen manager, the application settings and the environment variables.
 */
#include "content/data/FeatureToggles.h"

#include <algorithm>
#include <array>

#include "content/ApplicationSettings.h"
#include "content/EnvironmentVars.h"
#include "content/data/ContentModule.h"
#include "engine/device/Preferences.h"
#include "framework/files/SafeJson.h"
#include "framework/ui/ScreenManager.h"

namespace game {

REGISTER_COMPONENT(FeatureTogglesServiceInitializer)

/** Switches that let the game play by itself. */
static constexpr std::array AUTOMATIC_TOGGLES{ProjectConstants::FEATURE_TOGGLE_AUTO_TAP,
                                              ProjectConstants::FEATURE_TOGGLE_AUTO_SELECT,
                                              ProjectConstants::FEATURE_TOGGLE_AUTO_SKIP_AC};

FeatureTogglesService::FeatureTogglesService(const FeatureToggles& toggles, std::function<bool()> isPaused,
                                             bool areKept)
    : isPaused_(std::move(isPaused)) {
    for (const auto& [name, enabled] : toggles.Defaults) {
        // A kept value wins over the default: with a default of true and a kept 0, the switch
        // starts off. Without `areKept` the Preferences are not read at all.
        features_.Set(name, areKept ? Preferences::Get().Integer(name, enabled ? 1 : 0) == 1 : enabled);
    }
}

void FeatureTogglesService::SetFeature(const std::string& name, bool enabled) {
    // Only known names are written, so a misspelt one leaves no entry behind. The call below logs
    // it.
    if (features_.Contains(name)) Preferences::Get().Set(name, enabled ? 1 : 0);
    SetFeatureForNow(name, enabled);
}

void FeatureTogglesService::SetFeatureForNow(const std::string& name, bool enabled) {
    bool* const feature = features_.Find(name);
    if (!feature) {
        return Debug::LogError("Feature " + name + " not found, ignoring.", DebugChannels::APP_LIFE_CYCLE);
    }
    // The new value is in place before listeners hear of it, so one that asks back sees it.
    // Setting the value a switch already has tells nobody.
    const bool changed = std::exchange(*feature, enabled) != enabled;
    if (changed) OnFeatureToggleValueChanged.Notify(name, enabled);
}

bool FeatureTogglesService::IsFeatureEnabled(const std::string& name) const {
    const bool* const feature = features_.Find(name);
    if (!feature) {
        // Reported once only, for screens ask in every frame.
        if (reported_.insert(name).second) {
            Debug::LogError("Feature " + name + " not found.", DebugChannels::APP_LIFE_CYCLE);
        }
        return false;
    }
    // The pause masks the answer and leaves the stored value alone: with "Auto Tap" on and the
    // development screen open, this returns false while Features() still says true. Opening or
    // closing that screen therefore raises no change event.
    const bool isAutomatic =
        std::find(AUTOMATIC_TOGGLES.begin(), AUTOMATIC_TOGGLES.end(), name) != AUTOMATIC_TOGGLES.end();
    return *feature && !(isAutomatic && isPaused_());
}

Task<> FeatureTogglesServiceInitializer::Init(CancellationToken token) {
    LogLifeCycle(*this, "Init");
    using Platforms = KnownKeys<Platform, FeatureToggles>;
    const auto loading = LoadDataFile<Platforms, "FeatureTogglesFilePath">(token);
    co_await loading.End();
    if (token.IsCancelled()) co_return;
    const Platform platform = Device().Platform;
    // A file that failed to load is treated like one without an entry for this platform. The
    // service then starts without switches, so each name it is asked for counts as off and setting
    // one does nothing but log.
    const FeatureToggles* const toggles = loading.Failed() ? nullptr : loading.Result()->Find(platform);
    if (!toggles) {
        Debug::LogError("Could not find a feature toggles configuration for the platform: " + EnumName(platform),
                        DebugChannels::APP_LIFE_CYCLE);
    }
    // The service gets a function instead of the screen manager, and asks it anew each time an
    // automatic switch is on.
    const auto service = std::make_shared<FeatureTogglesService>(
        toggles ? *toggles : FeatureToggles(),
        [screens = Locator::Get<IScreenManager>()] { return screens->IsScreenOpened("Development"); },
        Locator::Get<ApplicationSettings>()->AreDebugMenusEnabled);
    Locator::Register<IFeatureTogglesService>(service);

    if (!Locator::Get<EnvironmentVarsService>()->GetVar(EnvironmentVars::VARNET_AUTO_PLAY_VAR_KEY, false)) co_return;
    Debug::Log("Auto-play environment var was enabled. Starting game with auto-play flags", "EnvironmentVars");
    // Set for now only, so that a run with auto-play leaves the kept values untouched. A switch
    // that the platform's defaults do not name is logged and stays unknown.
    for (const char* const name : AUTOMATIC_TOGGLES) service->SetFeatureForNow(name, true);
}

void FeatureTogglesServiceInitializer::Shutdown() {
    LogLifeCycle(*this, "Shutdown");
    Locator::Unregister<IFeatureTogglesService>();
}

}  // namespace game
