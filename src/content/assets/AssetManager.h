#pragma once

#include <unordered_map>
#include <unordered_set>

#include "content/PlatformService.h"
#include "content/assets/AssetDownloader.h"
#include "content/assets/IAssetManager.h"
#include "framework/files/FileManager.h"

namespace game {

/** Made with std::make_shared. */
class AssetManager : public IAssetManager {
  public:
    /** `downloads` as the settings have it; without effect where all content is shipped. */
    AssetManager(std::shared_ptr<IFileManager> fileManager, std::shared_ptr<IPlatformService> platformService,
                 std::shared_ptr<AssetDownloader> assetDownloader, bool downloads);

    /** Finds out what content there is, and what of it is on the device. A failure is logged: then there is none. */
    Task<> Init(CancellationToken token);
    /** Whatever still loads is cancelled. */
    void Shutdown();

    bool IsLoading() const override { return !loads_.empty(); }
    const OrderedMap<std::string, LoadedAssetData>& GetLoadedAssetsInMemory() const override { return loadedAssets_; }
    bool AssetIsLoadedInMemory(const std::string& trn) const override { return loadedAssets_.Contains(trn); }
    void RegisterLoadedAsset(LoadedAssetData loadedAssetData, bool wasLazyLoaded) override;
    void UnregisterLoadedAsset(LoadedAssetData loadedAssetData) override;
    bool UnloadAsset(const std::string& trn) override;
    void UnloadUnusedAssets() override;

    void RegisterAssetData(Entry assetData) override;
    void UnregisterAssetData(const std::string& trn) override;
    void RegisterExistingAsset(Entry assetData, bool isInPersistentData, bool wasDownloaded) override;
    Entry GetAssetData(const std::string& trn) const override;
    std::string GetAssetDataTRNByPath(const std::string& path) const override;
    bool ContainsAssetData(const std::string& trn) const override { return assetsData_.Contains(trn); }
    bool ContainsAssetDataWithPath(const std::string& path) const override { return assetsDataPath_.contains(path); }
    std::vector<Entry> GetAssetsData() const override;
    OrderedMap<std::string, Entry> GetAssetsDataWithTRNSegment(const std::string& trnSegment,
                                                               const std::string& fileExtension) const override;
    bool IsPartOfTheManifest(const std::string& trn) const override;
    std::vector<Entry> GetAssetsDataInManifest() const override;
    int64_t ManifestTimestamp() const override { return assetManifest_ ? assetManifest_->Manifest.Timestamp : 0; }

    bool AssetExists(const std::string& trn) const override { return existingAssets_.Contains(trn); }
    std::vector<ExistingAssetData> GetExistingAssetsData() const override;
    bool TakeOlderAsset(const std::string& trn) override;
    void StartDownloadOfAssets(const std::vector<Entry>& assets) override;
    std::vector<DownloadRequest> GetFailedDownloadRequests() const override;

  protected:
    Task<AnyAsset> Load(AssetType type, std::string trn, CancellationToken token, LoadAssetFlags flags) override;
    AnyAsset GetFallbackAsset(std::type_index type, const std::string& trn) override;
    void StoreFallback(std::type_index type, Fallback fallback) override { fallbacks_[type] = std::move(fallback); }

  private:
    /** A load that everybody who wants the asset waits for. */
    struct SharedLoad {
        CancellationSource Source;
        Task<AnyAsset> Result{AnyAsset()};
        int Waiting = 0;
    };
    /** One who waits. The last one to leave ends the load. */
    class Waiter;

    Task<> RegisterManifest(CancellationToken token);
    /** Whether what the game ships with has the file, as the manifest means it. */
    bool IsShipped(const std::string& trn) const;
    std::filesystem::path PersistentPathOf(const AssetData& assetData) const;
    /** Throws when this type of asset cannot be read. */
    std::string UriOf(const AssetData& assetData, bool isInPersistentData) const;

    Task<AnyAsset> LoadShared(AssetType type, std::string trn, CancellationToken token, LoadAssetFlags flags);
    Task<AnyAsset> LoadOnce(AssetType type, Entry assetData, bool isLazy, CancellationToken token);
    /** Puts another file in the place of one that could not be read. False when there is none. */
    Task<bool> Replace(Entry assetData, CancellationToken token);
    Task<> DownloadOrTakeOlder(Entry assetData, CancellationToken token);
    /** Lets an older state of the asset's file serve. False when there is none. */
    bool RegisterOlderAsset(const Entry& assetData);
    /** Reads the asset's file, which is on the device. */
    Task<AnyAsset> Read(AssetType type, Entry assetData, CancellationToken token);
    Task<> Download(Entry assetData, CancellationToken token);
    /** Keeps a copy of a file from the package: from then on that is read. */
    Task<> CopyToPersistentData(Entry assetData, Bytes bytes);
    AnyAsset MakeFallback(std::type_index type, const std::string& error) const;

    const std::shared_ptr<IFileManager> fileManager_;
    const std::shared_ptr<IPlatformService> platformService_;
    const std::shared_ptr<AssetDownloader> assetDownloader_;
    /** Whether missing assets can be downloaded. */
    const bool downloads_;
    Connections connections_;
    CancellationSource lifetime_;

    std::shared_ptr<const AssetManifest> assetManifest_;
    std::unordered_set<std::string> streamingAssetsList_, outdatedAssetsInStreamingAssets_,
        outdatedAssetsInPersistentData_;
    OrderedMap<std::string, Entry> assetsData_;
    std::unordered_map<std::string, Entry> assetsDataPath_;
    OrderedMap<std::string, ExistingAssetData> existingAssets_;
    OrderedMap<std::string, DownloadRequest> failedToDownloadRequests_;

    OrderedMap<std::string, LoadedAssetData> loadedAssets_;
    std::unordered_map<std::string, std::shared_ptr<SharedLoad>> loads_;
    /** By TRN, why it last failed. */
    std::unordered_map<std::string, std::string> failedLoads_;
    std::unordered_map<std::type_index, Fallback> fallbacks_;
    Semaphore readingPlaces_;
    /** One less: sounds are long, and may come over a slow line, while somebody waits for something else. */
    Semaphore soundPlaces_;
};

}  // namespace game
