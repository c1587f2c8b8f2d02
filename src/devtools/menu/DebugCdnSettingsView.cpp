#include "devtools/menu/DebugCdnSettingsView.h"

#include <cstdlib>

#include "engine/core/Files.h"
#include "engine/device/Preferences.h"
#include "engine/scene/Engine.h"
#include "framework/ParseInteger.h"
#include "state/flow/IRestartService.h"

namespace game {

REGISTER_COMPONENT(DebugCdnSettingsView)

static constexpr auto DEBUG_CDN_TOGGLE_TEXT = "Use Debug CDN", PREFERENCES = "preferences.json";

void DebugCdnSettingsView::OnCreate() {
    confirmationPopupOverlay->SetActive(false);
    const bool isSupported = Device().Platform != Platform::WebGLPlayer;
    notSupportedOverlay->SetActive(!isSupported);
    if (!isSupported) return;
    gameIdField->SetQuietly(std::to_string(debugCdnSettings_->GameId));
    useDebugCdnToggle->Setup(DEBUG_CDN_TOGGLE_TEXT, debugCdnSettings_->UseDebugCdn);
    connections_ += gameIdField->Changed.Subscribe([this](const std::string& text) {
        if (const auto id = ParseInteger(text)) debugCdnSettings_->GameId = *id;
    });
    connections_ += useDebugCdnToggle->OnValueChanged.Subscribe(
        [this](auto&, bool isOn) { debugCdnSettings_->UseDebugCdn = isOn; });
    connections_ += applyButton->Clicked.Subscribe([this] {
        dialogView->SetActive(true);
        loadingView->SetActive(false);
        confirmationPopupOverlay->SetActive(true);
    });
    connections_ += cancelButton->Clicked.Subscribe([this] { confirmationPopupOverlay->SetActive(false); });
    connections_ += confirmButton->Clicked.Subscribe([this] {
        if (!std::exchange(isLoading_, true)) ClearAllDataAndRestart().Forget();
    });
}

Task<> DebugCdnSettingsView::ClearAllDataAndRestart() {
    const auto settings = debugCdnSettings_;
    dialogView->SetActive(false);
    loadingView->SetActive(true);
    const Task<> restart = Locator::Get<IRestartService>()->Restart({}, false, true);
    co_await restart.End();
    try {
        restart.Result();
    } catch (const std::exception& error) {
        LogError(std::string("The game was not reset before its data was deleted: ") + error.what());
    }
    settings->Save();
    Preferences::Get().Flush();
    DeleteLocalContent(GetDirectories().Persistent);
    Engine::Quit();
}

void DebugCdnSettingsView::DeleteLocalContent(const std::filesystem::path& folder) {
    namespace fs = std::filesystem;
    std::error_code error;
    const fs::path place = fs::canonical(folder, error);
    const char* const home = std::getenv("HOME");
    // A folder that holds the player's home was named by mistake.
    const bool holdsHome = home && *home && (fs::path(home) / "").string().starts_with((place / "").string());
    if (error || place == place.root_path() || holdsHome || !fs::exists(place / PREFERENCES, error)) {
        return LogError("This is no folder of the game's own, and stays as it is: " + folder.string());
    }
    std::vector<fs::path> entries;
    for (fs::directory_iterator entry(place, error), end; !error && entry != end; entry.increment(error)) {
        if (entry->path().filename() != PREFERENCES) entries.push_back(entry->path());
    }
    for (const auto& entry : entries) {
        const bool isFolder = fs::is_directory(fs::symlink_status(entry, error));
        fs::remove_all(entry, error);
        if (!error) continue;
        LogError(
            Format("Failed to delete {0} {1}: {2}", isFolder ? "directory" : "file", entry.string(), error.message()));
    }
    LogInfo("Deleted all the persistent data in " + place.string());
}

}  // namespace game
