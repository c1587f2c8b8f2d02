/*
 * Starts the game in a fixed order: content packs, settings file, logging, and last the project
 * context, which is made only when the settings list the active scene. StartApplication runs this
 * as a detached task and turns an exception into a log entry, a stored reason and an event.
 * RelaunchApplication takes the context down and runs the same start again once a new scene is
 * being created.
 */
#include "framework/services/Bootstrapper.h"

#include <algorithm>

#include "engine/core/Files.h"
#include "engine/core/Format.h"
#include "engine/scene/Scenes.h"
#include "framework/services/Context.h"

namespace game {
namespace {

std::string projectContextName;
// The default packs report themselves as downloaded, so without SetAssetPacks the download loop
// ends at once. The pointer is used without a check and must not be null.
std::shared_ptr<AssetPacks> assetPacks = std::make_shared<AssetPacks>();
constexpr int PACK_DOWNLOAD_ATTEMPTS = 3;
Connection relaunching;
std::string startFailure;

}  // namespace

Task<> ApplicationBootstrapper::SetupProjectContext(Settings settings) {
    projectContextName = settings.ProjectContextAssetName;
    const auto source = Assets::Find<Template>(projectContextName);
    if (!source) {
        Debug::LogError("Could not find ProjectContext.", DebugChannels::INIT);
        co_return;
    }
    Debug::Log("Instantiating ProjectContext", DebugChannels::INIT);
    const Ref<Context> instance = Instantiate<Context>(source);
    Scenes::Keep(instance->Object());
    Debug::Log("ProjectContext registered to the Locator under the tag: " + projectContextName, DebugChannels::INIT);
    // Registered before Init, so that modules can find the context by its tag while they
    // initialize.
    Locator::Register<Context>(instance.Get(), projectContextName);
    Debug::Log("Initializing ProjectContext", DebugChannels::INIT);
    co_await instance->Init();
}

Task<> ApplicationBootstrapper::DownloadAssetPacks() {
    for (int attempt = 0; !assetPacks->AreDownloaded(); ++attempt) {
        // The loop's condition is tested first, so success on the last try counts: attempts 0, 1
        // and 2 download, and attempt 3 throws only if the packs are still absent.
        if (attempt == PACK_DOWNLOAD_ATTEMPTS) throw std::runtime_error("The game's content could not be downloaded");
        LogInfo("Start download of AssetPacks...");
        co_await assetPacks->Download();
    }
    LogInfo("Finish download of asset packs");
}

Task<> ApplicationBootstrapper::Start() {
    LogInfo(Format("Checking AssetPacks. CoreAssetPacksDownloaded = {0}, Length = {1}", assetPacks->AreDownloaded(),
                   assetPacks->Count()));
    co_await DownloadAssetPacks();
    LogInfo("Initializating ApplicationBootstrapper");
    const auto file = GetDirectories().Assets / "settings" / "ZephrinSettings.json";
    const auto text = ReadFile(file);
    if (!text) {
        LogError("Failed to initialize application. Could not find settings object.");
        co_return;
    }
    const auto settings = FromJsonText<Settings>(*text, file.string());
    Debug::Configure(settings.logSettings);
    Debug::AddOutput(std::make_shared<PlatformLogOutput>());
    if (std::count(settings.scenes.begin(), settings.scenes.end(), Scenes::Active()) > 0) {
        co_await SetupProjectContext(settings);
    }
}

const std::string& ApplicationBootstrapper::ProjectContextName() { return projectContextName; }
void ApplicationBootstrapper::SetAssetPacks(std::shared_ptr<AssetPacks> packs) { assetPacks = std::move(packs); }
void ApplicationBootstrapper::StartApplication() {
    startFailure.clear();
    // The task is a parameter and not a capture, for the coroutine outlives the lambda object,
    // while parameters live in the coroutine's own frame. A cancelled start is neither logged nor
    // reported.
    [](Task<> starting) -> Task<> {
        try {
            co_await starting;
        } catch (const OperationCancelled&) {
        } catch (const std::exception& error) {
            LogException(std::current_exception());
            // Stored before the event, so a subscriber that asks StartFailure() gets the reason,
            // as does one that comes too late for the event.
            startFailure = error.what();
            StartFailed().Notify(startFailure);
        }
    }(Start())
                               .Forget();
}

const std::string& ApplicationBootstrapper::StartFailure() { return startFailure; }
Event<const std::string&>& ApplicationBootstrapper::StartFailed() {
    static Event<const std::string&> failed;
    return failed;
}

void ApplicationBootstrapper::RelaunchApplication() {
    Debug::Log("Relaunching application", DebugChannels::RELAUNCH);
    Debug::Log("Reloading scene 0", DebugChannels::RELAUNCH);
    Scenes::Load(0);
    try {
        const auto context = Locator::Get<Context>(projectContextName);
        Debug::Log("Shutting down project context", DebugChannels::RELAUNCH);
        Locator::Unregister<Context>(projectContextName);
        context->Object().Destroy();
        context->Shutdown();
    } catch (const std::exception& e) {
        Debug::LogException(e, DebugChannels::RELAUNCH);
    }
    Debug::Log("Cleaning up resources", DebugChannels::RELAUNCH);
    Assets::ReleaseUnused();
    // The start looks at the scene, and until the new one is created that is the old one.
    relaunching = Scenes::Creating().Subscribe([](const std::string&) {
        // Disconnects first, so that later scenes do not start the application again.
        relaunching.Disconnect();
        StartApplication();
        Debug::Log("Application relaunched", DebugChannels::RELAUNCH);
    });
}

}  // namespace game
