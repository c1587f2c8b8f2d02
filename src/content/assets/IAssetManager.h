#pragma once

#include <climits>

#include "content/assets/AnyAsset.h"
#include "content/assets/AssetData.h"
#include "engine/core/Event.h"
#include "engine/core/Task.h"

namespace game {

enum class LoadAssetFlags {
    None = 0,
    /** Has no effect: platform and settings decide whether a missing asset is downloaded. */
    TryToDownload = 1,
    /** Without it, only what is in memory is found. */
    TryToLoad = 2,
    /** Nothing is thrown: what fails, or is cancelled, gives the fallback or none. */
    Safe = 4,
    /** What is in memory is destroyed and read again. */
    ForceReload = 8,
    UseFallbacks = 16,
    /** Loaded because somebody needed it, not ahead of time. */
    LazyLoad = 32
};
constexpr LoadAssetFlags operator|(LoadAssetFlags a, LoadAssetFlags b) {
    return static_cast<LoadAssetFlags>(static_cast<int>(a) | static_cast<int>(b));
}
constexpr bool HasFlag(LoadAssetFlags flags, LoadAssetFlags flag) {
    return (static_cast<int>(flags) & static_cast<int>(flag)) != 0;
}

/** An asset in memory. Times are real seconds since the process started. */
struct LoadedAssetData {
    std::string TRN;
    AnyAsset Asset;
    std::shared_ptr<const game::AssetData> AssetData;
    bool WasLazyLoaded = false;
    /** Asked for, before any download, and ready. */
    float StartToLoadTimeSinceStartup = 0, FinishToLoadTimeSinceStartup = 0;

    float TimeToLoad() const { return FinishToLoadTimeSinceStartup - StartToLoadTimeSinceStartup; }
};

/**
 * All content, by TRN: pictures, sounds, texts, records. It comes from memory, the device or the content network,
 * whatever is nearest.
 *
 *     const Ref<Texture> heart = co_await assets->GetAsset<Texture>("trn:game:1:asset:icons:heart", token);
 *     const auto seasons = co_await assets->GetAsset<Records<Season>>(assets->GetAssetDataTRNByPath(path), token);
 *     if (!seasons) ...
 *
 * Everybody who wants the same asset waits for the same load, and gets the same object; it ends early when nobody waits
 * any more. Waiting for a download holds up nobody else. Main thread only, events too.
 */
class IAssetManager : public std::enable_shared_from_this<IAssetManager> {
  public:
    using Entry = std::shared_ptr<const AssetData>;

    static constexpr LoadAssetFlags DEFAULT_PRELOAD_ASSET_FLAGS =
        LoadAssetFlags::TryToDownload | LoadAssetFlags::TryToLoad | LoadAssetFlags::Safe | LoadAssetFlags::UseFallbacks;
    static constexpr LoadAssetFlags DEFAULT_GET_ASSET_FLAGS = DEFAULT_PRELOAD_ASSET_FLAGS | LoadAssetFlags::LazyLoad;

    virtual ~IAssetManager() = default;

    /** Came into memory; true when it was loaded lazily. */
    Event<const LoadedAssetData&, bool> OnAssetLoaded;
    /** Left memory. What the engine owned of it is destroyed already. */
    Event<const LoadedAssetData&> OnAssetUnloaded;
    Event<const Entry&> OnAssetDownloaded;
    Event<const DownloadRequest&> OnAssetDownloadFailed;
    /** Raised for an asset that is wanted now, and not on the device. */
    Event<const Entry&> OnAssetLookupMiss;

    // ---- Loading

    /** With the default flags it never fails: see LoadAssetFlags. */
    template <class T>
    Task<Loaded<T>> GetAsset(const std::string& trn, CancellationToken token = {},
                             LoadAssetFlags flags = DEFAULT_GET_ASSET_FLAGS);
    Task<AnyAsset> GetAsset(AssetType type, const std::string& trn, CancellationToken token = {},
                            LoadAssetFlags flags = DEFAULT_GET_ASSET_FLAGS);
    template <class T>
    Task<Loaded<T>> PreloadAsset(const std::string& trn, CancellationToken token = {},
                                 LoadAssetFlags flags = DEFAULT_PRELOAD_ASSET_FLAGS) {
        return GetAsset<T>(trn, std::move(token), flags);
    }
    /** Loads in groups of at most so many: each begins when the one before is through, unless it is cancelled. */
    template <class T>
    Task<> LoadAssets(std::vector<std::string> trns, CancellationToken token = {},
                      LoadAssetFlags flags = DEFAULT_GET_ASSET_FLAGS, int maxAmountOfParallelTasks = INT_MAX);
    /** Never loads. The fallback, or none, when it is not in memory. */
    template <class T>
    Loaded<T> GetLoadedAssetFromCache(const std::string& trn, LoadAssetFlags flags = DEFAULT_GET_ASSET_FLAGS);
    /** Sets what makes a stand-in, out of the reason, for a T that cannot be had. */
    template <class T>
    void SetFallback(std::function<Loaded<T>(const std::string& error)> fallback) {
        StoreFallback(typeid(T), std::move(fallback));
    }

    /** Whether anybody waits for an asset. */
    virtual bool IsLoading() const = 0;
    virtual const OrderedMap<std::string, LoadedAssetData>& GetLoadedAssetsInMemory() const = 0;
    virtual bool AssetIsLoadedInMemory(const std::string& trn) const = 0;
    /** Adds an asset that was made here and not loaded. Replaces an older one. */
    virtual void RegisterLoadedAsset(LoadedAssetData loadedAssetData, bool wasLazyLoaded) = 0;
    /** Takes it out of memory without destroying it. */
    virtual void UnregisterLoadedAsset(LoadedAssetData loadedAssetData) = 0;
    /** False when it is not in memory. */
    virtual bool UnloadAsset(const std::string& trn) = 0;
    /** Whatever the engine owns and nobody refers to. */
    virtual void UnloadUnusedAssets() = 0;

    // ---- The catalogue: the manifest's assets and those that others register

    /** The first one with its TRN counts. One whose path leaves the content folder is refused. */
    virtual void RegisterAssetData(Entry assetData) = 0;
    virtual void UnregisterAssetData(const std::string& trn) = 0;
    virtual void RegisterExistingAsset(Entry assetData, bool isInPersistentData, bool wasDownloaded) = 0;

    /** None, with an error in the log, when it is not in the catalogue. */
    virtual Entry GetAssetData(const std::string& trn) const = 0;
    /** Empty, with an error in the log, when no asset has this path. */
    virtual std::string GetAssetDataTRNByPath(const std::string& path) const = 0;
    virtual bool ContainsAssetData(const std::string& trn) const = 0;
    virtual bool ContainsAssetDataWithPath(const std::string& path) const = 0;
    virtual std::vector<Entry> GetAssetsData() const = 0;
    /** The assets whose TRN contains the segment and whose path ends with the extension. */
    virtual OrderedMap<std::string, Entry> GetAssetsDataWithTRNSegment(const std::string& trnSegment,
                                                                       const std::string& fileExtension = {}) const = 0;

    /** Without a manifest, as after a failed start, nothing is part of it. */
    virtual bool IsPartOfTheManifest(const std::string& trn) const = 0;
    virtual std::vector<Entry> GetAssetsDataInManifest() const = 0;
    /** A later one is a newer content. */
    virtual int64_t ManifestTimestamp() const = 0;

    // ---- The device

    virtual bool AssetExists(const std::string& trn) const = 0;
    virtual std::vector<ExistingAssetData> GetExistingAssetsData() const = 0;
    /**
     * To be called when an asset's content makes no sense: until the next start, the one that the game came with
     * serves. False when it is that one, or there is none.
     */
    virtual bool TakeOlderAsset(const std::string& trn) = 0;
    /** Downloads, in the background and in this order, those that are part of the manifest and not on the device. */
    virtual void StartDownloadOfAssets(const std::vector<Entry>& assets) = 0;
    /** The last failure of each asset that is still missing. */
    virtual std::vector<DownloadRequest> GetFailedDownloadRequests() const = 0;

  protected:
    using Fallback = std::function<AnyAsset(const std::string& error)>;

    virtual Task<AnyAsset> Load(AssetType type, std::string trn, CancellationToken token, LoadAssetFlags flags) = 0;
    /** For an asset that is not in memory. */
    virtual AnyAsset GetFallbackAsset(std::type_index type, const std::string& trn) = 0;
    virtual void StoreFallback(std::type_index type, Fallback fallback) = 0;

  private:
    template <class T>
    Loaded<T> FindLoaded(const std::string& trn) const {
        const LoadedAssetData* const loaded = GetLoadedAssetsInMemory().Find(trn);
        return loaded ? loaded->Asset.template As<T>() : Loaded<T>();
    }
};

// ---------------------------------------------------------------------------------------------------------------------

template <class T>
Task<Loaded<T>> IAssetManager::GetAsset(const std::string& trn, CancellationToken token, LoadAssetFlags flags) {
    return [](Task<AnyAsset> loading) -> Task<Loaded<T>> {
        const AnyAsset asset = co_await loading;
        co_return asset.As<T>();
    }(GetAsset(AssetType::Of<T>(), trn, std::move(token), flags));
}

template <class T>
Task<> IAssetManager::LoadAssets(std::vector<std::string> trns, CancellationToken token, LoadAssetFlags flags,
                                 int maxAmountOfParallelTasks) {
    std::vector<Task<Loaded<T>>> tasks;
    for (const auto& trn : trns) {
        if (token.IsCancelled()) break;
        tasks.push_back(GetAsset<T>(trn, token, flags));
        if (static_cast<int>(tasks.size()) >= maxAmountOfParallelTasks) co_await AwaitAll(std::exchange(tasks, {}));
    }
    co_await AwaitAll(std::move(tasks));
}

template <class T>
Loaded<T> IAssetManager::GetLoadedAssetFromCache(const std::string& trn, LoadAssetFlags flags) {
    if (Loaded<T> loaded = FindLoaded<T>(trn)) return loaded;
    if (!HasFlag(flags, LoadAssetFlags::UseFallbacks)) return {};
    return GetFallbackAsset(typeid(T), trn).template As<T>();
}

}  // namespace game
