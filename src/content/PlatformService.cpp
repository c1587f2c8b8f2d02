#include "content/PlatformService.h"

#include "engine/core/Files.h"
#include "engine/core/Format.h"
#include "engine/device/Preferences.h"
#include "framework/services/ServiceModule.h"

namespace game {

REGISTER_COMPONENT(PlatformServiceInitializer)

namespace {

constexpr auto IsEnabledPrefsKey = "IsEnabledPrefsKey", GameIdPrefsKey = "GameIdPrefsKey";
constexpr auto URL_FORMAT = "https://{0}.debug-content.example.com/";

bool IsOn(Platform platform) { return Device().Platform == platform; }

}  // namespace

std::string DebugCdnSettings::CDNURL() const { return Format(URL_FORMAT, GameId); }

void DebugCdnSettings::Load() {
    UseDebugCdn = Preferences::Get().Integer(IsEnabledPrefsKey) == 1;
    GameId = Preferences::Get().Integer(GameIdPrefsKey, 337);
}

void DebugCdnSettings::Save() const {
    Preferences::Get().Set(IsEnabledPrefsKey, UseDebugCdn ? 1 : 0);
    Preferences::Get().Set(GameIdPrefsKey, GameId);
}

std::string PlatformService::GetStorageLocalPath() const {
    const bool isReadOnly = IsOn(Platform::WebGLPlayer) || IsOn(Platform::LinuxPlayer);
    return isReadOnly ? GetDirectories().Streaming : GetDirectories().Persistent;
}

std::string PlatformService::GetProtocol(ContentKind kind, bool useStreamingAssets) const {
    const char* place = "local";
    if (IsOn(Platform::Android) && useStreamingAssets) place = "android";
    // On a web page, stories are read like those of a package.
    if (IsOn(Platform::WebGLPlayer)) place = kind == ContentKind::Ink ? "android" : "web";
    return place + EnumName(kind) + "://";
}

std::string PlatformService::GetSavesProtocol() const {
    const bool hasCloud = IsOnMobilePlatform() || IsOn(Platform::LinuxPlayer);
    return hasCloud && settings_->IsSaveInDatabaseEnabled ? "cloudStorageData://" : "memoryJson://";
}

std::string PlatformService::GetJsonHttpProtocol() const {
    if (IsOn(Platform::WebGLPlayer)) return "webJson://";
    return settings_->DownloadFromCdn && !IsOn(Platform::LinuxPlayer) ? "httpsJson://" : "localJson://";
}

std::string PlatformService::GetCdnUrl() const {
    const bool isDebug = debugCdnSettings_->UseDebugCdn && !IsOn(Platform::WebGLPlayer);
    return isDebug ? debugCdnSettings_->CDNURL() : settings_->CDNURL;
}

int PlatformService::GetMaxAmountOfParallelTasks() const {
    const int processors = Device().Processors;
    return IsOnMobilePlatform() ? std::min(4, processors) : 2 * processors;
}

bool PlatformService::IsOnMobilePlatform() const { return IsOn(Platform::Android) || IsOn(Platform::IPhonePlayer); }

TextureFormat PlatformService::GetPlatformTextureFormat() const {
    if (const auto* const format = settings_->PlatformTextureFormats.Find(Device().Platform)) return *format;
    LogError(Format("Could not get texture format for platform {0}. Returning fallback: {1}",
                    EnumName(Device().Platform), EnumName(settings_->FallbackTextureFormat)));
    return settings_->FallbackTextureFormat;
}

void PlatformServiceInitializer::Init() {
    LogLifeCycle(*this, "Init");
    const auto debugCdnSettings = std::make_shared<DebugCdnSettings>();
    if (Locator::Get<ApplicationSettings>()->AreDebugMenusEnabled) debugCdnSettings->Load();
    Locator::Register<IPlatformService>(
        std::make_shared<PlatformService>(Locator::Get<ApplicationSettings>(), debugCdnSettings));
    Locator::Register(debugCdnSettings);
}

void PlatformServiceInitializer::Shutdown() {
    LogLifeCycle(*this, "Shutdown");
    Locator::Unregister<DebugCdnSettings>();
    Locator::Unregister<IPlatformService>();
}

}  // namespace game
