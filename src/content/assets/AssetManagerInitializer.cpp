/*
 * Builds the asset manager from the platform's and the settings' values, and offers it to the rest
 * of the game as IAssetManager. The file manager, platform service and application settings are
 * looked up in the Locator, so they have to be registered before Init runs. The service becomes
 * visible only after the manager's own Init is through.
 */
#include "content/assets/AssetManagerInitializer.h"

#include "engine/draw/Texture.h"
#include "engine/sound/AudioClip.h"
#include "framework/services/ServiceModule.h"

namespace game {

REGISTER_COMPONENT(AssetManagerInitializer)

Task<> AssetManagerInitializer::Init(CancellationToken token) {
    LogLifeCycle(*this, "Init");
    const auto platformService = Locator::Get<IPlatformService>();
    const AssetDownloader::Config config{
        .BaseUrl = platformService->GetCdnUrl(),
        .LocalStoragePath = GetDirectories().Persistent / platformService->GetContentDirectoryPath(),
        .ThreadsCount = platformService->GetMaxAmountOfParallelTasks()};
    assetManager_ = std::make_shared<AssetManager>(Locator::Get<IFileManager>(), platformService,
                                                   std::make_shared<AssetDownloader>(config),
                                                   Locator::Get<ApplicationSettings>()->DownloadFromCdn);
    IAssetManager& assets = *assetManager_;
    assets.SetFallback<Texture>([name = FallbackTexture](auto&) { return Assets::Find<Texture>(name); });
    assets.SetFallback<AudioClip>([name = FallbackAudioClip](auto&) { return Assets::Find<AudioClip>(name); });
    co_await assetManager_->Init(token);
    // A cancelled start leaves the service unregistered.
    if (!token.IsCancelled()) Locator::Register<IAssetManager>(assetManager_);
}

void AssetManagerInitializer::Shutdown() {
    LogLifeCycle(*this, "Shutdown");
    assetManager_->Shutdown();
    assetManager_ = nullptr;
    Locator::Unregister<IAssetManager>();
}

}  // namespace game
