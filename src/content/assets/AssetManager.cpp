#include "content/assets/AssetManager.h"

#include <algorithm>

#include "content/assets/AwaitUnless.h"
#include "content/assets/ManifestReader.h"
#include "engine/core/Format.h"
#include "engine/core/Time.h"

namespace game {
namespace {

constexpr auto STREAMING_ASSETS_LIST = "Generated/StreamingAssetsList.json";

ContentKind KindOf(const std::string& type) {
    using Types = AssetManagerConstants;
    static const OrderedMap<std::string, ContentKind> kinds = {
        {Types::IMAGE_TYPE, ContentKind::Texture},
        {Types::UNCOMPRESSED_IMAGE_TYPE, ContentKind::UncompressedTexture},
        {Types::JSON_TYPE, ContentKind::Json},
        {Types::TXT_TYPE, ContentKind::String},
        {Types::TEXT_ASSET_TYPE, ContentKind::TextAsset},
        {Types::SFX_TYPE, ContentKind::SFX},
        {Types::MUSIC_TYPE, ContentKind::Music},
    };
    if (const auto* const kind = kinds.Find(type)) return *kind;
    throw std::out_of_range("There is no registered protocol for type " + type + ".");
}

/** The paths of the folder's files, relative to it. What is left of unfinished ones is deleted. */
std::unordered_set<std::string> ListFiles(const std::filesystem::path& folder) {
    std::unordered_set<std::string> files;
    try {
        MakeOwnFolder(GetDirectories().Persistent, folder);
    } catch (const FileError& error) {
        Debug::LogException("There is no place for content on this device", DebugChannels::FILES, error);
        return files;
    }
    std::error_code error;
    for (std::filesystem::recursive_directory_iterator file(folder, error), end; file != end; file.increment(error)) {
        if (!file->is_regular_file(error)) continue;
        if (!file->is_symlink(error) && IsUnfinished(file->path())) {
            std::filesystem::remove(file->path(), error);
        } else {
            files.insert(file->path().string().substr(folder.string().size() + 1));
        }
    }
    return files;
}

std::string NotLoaded(const std::string& trn) {
    return "Asset with TRN '" + trn + "' is not loaded in the asset database";
}

}  // namespace

AssetManager::AssetManager(std::shared_ptr<IFileManager> fileManager, std::shared_ptr<IPlatformService> platformService,
                           std::shared_ptr<AssetDownloader> assetDownloader, bool downloads)
    : fileManager_(std::move(fileManager)),
      platformService_(std::move(platformService)),
      assetDownloader_(std::move(assetDownloader)),
      downloads_(downloads && !IsAllContentShipped()),
      readingPlaces_(platformService_->GetMaxAmountOfParallelTasks()),
      soundPlaces_(std::max(1, platformService_->GetMaxAmountOfParallelTasks() - 1)) {
    connections_ += assetDownloader_->OnAssetDownloaded.Subscribe([this](const Entry& asset) {
        failedToDownloadRequests_.Remove(asset->TRN);
        RegisterExistingAsset(asset, true, true);
        OnAssetDownloaded.Notify(asset);
    });
    connections_ += assetDownloader_->OnAssetDownloadFailed.Subscribe([this](const DownloadRequest& request) {
        failedToDownloadRequests_.Set(request.AssetData->TRN, request);
        OnAssetDownloadFailed.Notify(request);
    });
}

// ---- Start and end

Task<> AssetManager::Init(CancellationToken token) {
    Debug::Log("Start Asset Manager initialization", DebugChannels::FILES);
    try {
        co_await RegisterManifest(token);
        Debug::Log("Finish Asset Manager initialization", DebugChannels::FILES);
    } catch (const std::exception& error) {
        Debug::LogException("Failed to initialize the asset manager", DebugChannels::FILES, error);
    }
}

Task<> AssetManager::RegisterManifest(CancellationToken token) {
    const auto reader = std::make_shared<ManifestReader>(fileManager_, platformService_, downloads_);
    // A manifest that the network sends too late is still read after this, until Shutdown.
    AgreedManifest agreed = co_await reader->Read(CancellationSource::Linked(token, lifetime_.Token()).Token());
    Debug::Log("Asset Manifest loaded. Start assets registration", DebugChannels::FILES);

    std::unordered_set<std::string> written;
    if (!IsAllContentShipped()) {
        const std::string list = platformService_->GetProtocol(ContentKind::Json, true) +
                                 (GetDirectories().Streaming / STREAMING_ASSETS_LIST).string();
        const bool exists = co_await fileManager_->Exists(list, token);
        if (exists) {
            const auto trns = co_await fileManager_->Read<std::vector<std::string>>(list, token);
            streamingAssetsList_.insert(trns.Data.begin(), trns.Data.end());
            Debug::Log(Format("Load StreamingAssetsList with {0} assets.", trns.Data.size()), DebugChannels::FILES);
        } else {
            Debug::LogWarning("StreamingAssetsList does not exist. StreamingAssets won't be used by the AssetManager",
                              DebugChannels::FILES);
        }
        const auto listing =
            RunOnPool([folder = GetDirectories().Persistent / platformService_->GetContentDirectoryPath()] {
                return ListFiles(folder);
            });
        written = co_await listing;
    }
    token.ThrowIfCancelled();

    outdatedAssetsInStreamingAssets_ = std::move(agreed.OutdatedAssetsInStreamingAssets);
    outdatedAssetsInPersistentData_ = std::move(agreed.OutdatedAssetsInPersistentData);
    for (const auto& [trn, entry] : agreed.Manifest->Assets) {
        RegisterAssetData(entry);
        const bool isWritten = written.contains(entry->Path) && !outdatedAssetsInPersistentData_.contains(trn);
        if (isWritten || IsShipped(trn)) RegisterExistingAsset(entry, isWritten, false);
    }
    assetManifest_ = std::move(agreed.Manifest);
}

void AssetManager::Shutdown() {
    lifetime_.Cancel();
    connections_.Clear();
    assetDownloader_->Shutdown();
    loadedAssets_.Clear();
}

// ---- Loading

class AssetManager::Waiter {
  public:
    Waiter(AssetManager& manager, std::string trn, std::shared_ptr<SharedLoad> load)
        : manager_(manager), trn_(std::move(trn)), load_(std::move(load)) {
        ++load_->Waiting;
    }
    Waiter(const Waiter&) = delete;
    ~Waiter() {
        if (--load_->Waiting > 0) return;
        load_->Source.Cancel();
        const auto current = manager_.loads_.find(trn_);
        if (current != manager_.loads_.end() && current->second == load_) manager_.loads_.erase(current);
    }

  private:
    AssetManager& manager_;
    const std::string trn_;
    const std::shared_ptr<SharedLoad> load_;
};

Task<AnyAsset> IAssetManager::GetAsset(AssetType type, const std::string& trn, CancellationToken token,
                                       LoadAssetFlags flags) {
    const auto* const loaded =
        HasFlag(flags, LoadAssetFlags::ForceReload) ? nullptr : GetLoadedAssetsInMemory().Find(trn);
    if (loaded && type.Is(loaded->Asset)) return loaded->Asset;
    return Load(type, trn, std::move(token), flags);
}

Task<AnyAsset> AssetManager::Load(AssetType type, std::string trn, CancellationToken token, LoadAssetFlags flags) {
    std::string reason;
    try {
        co_return co_await LoadShared(type, trn, token, flags);
    } catch (const std::exception& error) {
        if (!HasFlag(flags, LoadAssetFlags::Safe)) throw;
        // Without a fallback, a cancelled load is no error for the log.
        const bool isCancelled = dynamic_cast<const OperationCancelled*>(&error);
        if (isCancelled && !fallbacks_.contains(type.Id)) co_return AnyAsset();
        reason = error.what();
    }
    co_return HasFlag(flags, LoadAssetFlags::UseFallbacks) ? MakeFallback(type.Id, reason) : AnyAsset();
}

Task<AnyAsset> AssetManager::LoadShared(AssetType type, std::string trn, CancellationToken token,
                                        LoadAssetFlags flags) {
    if (trn.empty()) throw std::invalid_argument("You are trying to get an asset from an empty TRN");
    if (const auto* const loaded = loadedAssets_.Find(trn)) {
        const bool isReloaded = HasFlag(flags, LoadAssetFlags::ForceReload) || !loaded->Asset;
        if (!isReloaded) throw std::invalid_argument("Asset with TRN '" + trn + "' is loaded as another type");
        UnloadAsset(trn);
    }
    if (!HasFlag(flags, LoadAssetFlags::TryToLoad)) {
        const auto failure = failedLoads_.find(trn);
        throw std::out_of_range(failure == failedLoads_.end() ? NotLoaded(trn) : failure->second);
    }
    const Entry* const entry = assetsData_.Find(trn);
    if (!entry) throw std::out_of_range("There is no entry for " + trn + " in the assets manifest.");

    std::shared_ptr<SharedLoad> load = loads_[trn];
    const bool isNew = !load || load->Source.IsCancelled() || load->Result.IsDone();
    if (isNew) load = loads_[trn] = std::make_shared<SharedLoad>();
    const Waiter waiter(*this, trn, load);
    if (isNew) load->Result = LoadOnce(type, *entry, HasFlag(flags, LoadAssetFlags::LazyLoad), load->Source.Token());
    const std::function<bool()> isCancelled = [token, lifetime = lifetime_.Token()] {
        return token.IsCancelled() || lifetime.IsCancelled();
    };
    co_return co_await AwaitUnless(load->Result, isCancelled);
}

Task<AnyAsset> AssetManager::LoadOnce(AssetType type, Entry assetData, bool isLazy, CancellationToken token) {
    LoadedAssetData loaded{.TRN = assetData->TRN,
                           .AssetData = assetData,
                           .WasLazyLoaded = isLazy,
                           .StartToLoadTimeSinceStartup = static_cast<float>(Time::Real())};
    if (!AssetExists(assetData->TRN)) co_await DownloadOrTakeOlder(assetData, token);
    Task<AnyAsset> reading = Read(type, assetData, token);
    for (co_await reading.End(); reading.Failed(); co_await reading.End()) {
        // A read that was cancelled says nothing about the file.
        token.ThrowIfCancelled();
        const bool isReplaced = co_await Replace(assetData, token);
        if (!isReplaced) break;
        reading = Read(type, assetData, token);
    }
    loaded.Asset = co_await reading;
    if (token.IsCancelled()) {
        // Nobody else has this asset.
        loaded.Asset.Destroy();
        throw OperationCancelled();
    }
    loaded.FinishToLoadTimeSinceStartup = static_cast<float>(Time::Real());
    RegisterLoadedAsset(loaded, isLazy);
    co_return loaded.Asset;
}

Task<bool> AssetManager::Replace(Entry assetData, CancellationToken token) {
    const ExistingAssetData existing = existingAssets_.At(assetData->TRN);
    // Files that the game has made itself are nowhere else.
    if (!existing.IsInPersistentData || !IsPartOfTheManifest(assetData->TRN)) co_return false;
    if (IsShipped(assetData->TRN)) {
        // Only the copy is damaged: the shipped file serves.
        existingAssets_[assetData->TRN].IsInPersistentData = false;
        co_return true;
    }
    const auto comparing =
        RunOnPool([=, file = PersistentPathOf(*assetData)] { return IsWholeFile(*assetData, file); });
    const bool isAsPublished = existing.WasDownloaded || co_await comparing;
    if (isAsPublished || !downloads_) co_return TakeOlderAsset(assetData->TRN);
    // The damaged file stays until there is another one.
    co_await DownloadOrTakeOlder(assetData, token);
    co_return true;
}

bool AssetManager::TakeOlderAsset(const std::string& trn) {
    const ExistingAssetData* const existing = existingAssets_.Find(trn);
    if (!existing || !existing->IsInPersistentData || IsShipped(trn)) return false;
    const Entry assetData = existing->AssetData;
    outdatedAssetsInPersistentData_.erase(trn);
    UnloadAsset(trn);
    return RegisterOlderAsset(assetData);
}

Task<> AssetManager::DownloadOrTakeOlder(Entry assetData, CancellationToken token) {
    const Task<> downloading = Download(assetData, token);
    co_await downloading.End();
    token.ThrowIfCancelled();
    if (downloading.Failed() && !RegisterOlderAsset(assetData)) downloading.Result();
}

bool AssetManager::RegisterOlderAsset(const Entry& assetData) {
    const bool isWritten = outdatedAssetsInPersistentData_.contains(assetData->TRN);
    if (!isWritten && !streamingAssetsList_.contains(assetData->TRN)) return false;
    Debug::LogWarning("The new " + assetData->Path + " cannot be had, or cannot be read. The older one serves.",
                      DebugChannels::FILES);
    RegisterExistingAsset(assetData, isWritten, true);
    return true;
}

Task<AnyAsset> AssetManager::Read(AssetType type, Entry assetData, CancellationToken token) {
    const bool isSound =
        assetData->Type == AssetManagerConstants::SFX_TYPE || assetData->Type == AssetManagerConstants::MUSIC_TYPE;
    const auto soundPlace = isSound ? co_await soundPlaces_.Enter(token) : nullptr;
    const auto place = co_await readingPlaces_.Enter(token);
    const ExistingAssetData existing = existingAssets_.At(assetData->TRN);
    const bool isInPersistentData = existing.IsInPersistentData;
    try {
        auto file = co_await fileManager_->ReadAny(type.FileType, UriOf(*assetData, isInPersistentData), token,
                                                   std::to_string(assetData->Version));
        // Damaged texts can still be read; with other damaged files, reading fails.
        const bool isText = assetData->Type == AssetManagerConstants::TXT_TYPE ||
                            assetData->Type == AssetManagerConstants::TEXT_ASSET_TYPE;
        // In development builds, a tool may have changed the file.
        const bool isForDevelopment = Locator::Get<ApplicationSettings>()->AreDebugMenusEnabled;
        const bool isFromEarlier = isInPersistentData && !existing.WasDownloaded && !isForDevelopment;
        if (isText && isFromEarlier && !IsWhole(*assetData, *file.Bytes).value_or(true)) {
            throw FileError(assetData->Path + " is damaged");
        }
        AnyAsset asset = type.Take(std::move(file.Data));
        const bool isCurrent = IsShipped(assetData->TRN) && !IsAllContentShipped();
        if (!isInPersistentData && isCurrent) CopyToPersistentData(assetData, file.Bytes).Forget();
        co_return asset;
    } catch (const OperationCancelled&) {
        throw;
    } catch (const std::exception& error) {
        failedLoads_[assetData->TRN] = error.what();
        Debug::LogException(Format("Failed to load asset for TRN '{0}' and type '{1}'", assetData->TRN,
                                   boost::core::demangle(type.Id.name())),
                            DebugChannels::FILES, error);
        throw;
    }
}

Task<> AssetManager::Download(Entry assetData, CancellationToken token) {
    if (!downloads_) {
        throw std::runtime_error("Asset with TRN '" + assetData->TRN +
                                 "' is not downloaded and downloading is disabled.");
    }
    if (!AssetExists(assetData->TRN)) OnAssetLookupMiss.Notify(assetData);
    return assetDownloader_->WaitToDownloadAsset(assetData, token);
}

Task<> AssetManager::CopyToPersistentData(Entry assetData, Bytes bytes) {
    const auto copying = RunOnPool([path = PersistentPathOf(*assetData), bytes] {
        MakeOwnFolder(GetDirectories().Persistent, path.parent_path());
        WriteFile(path, *bytes);
    });
    try {
        co_await copying;
        if (auto* const existing = existingAssets_.Find(assetData->TRN)) existing->IsInPersistentData = true;
    } catch (const std::exception& error) {
        Debug::LogException("Could not copy the asset '" + assetData->Path + "' to PersistentData",
                            DebugChannels::FILES, error);
    }
}

AnyAsset AssetManager::GetFallbackAsset(std::type_index type, const std::string& trn) {
    const auto failure = failedLoads_.find(trn);
    return MakeFallback(type, failure == failedLoads_.end() ? NotLoaded(trn) : failure->second);
}

AnyAsset AssetManager::MakeFallback(std::type_index type, const std::string& error) const {
    const auto fallback = fallbacks_.find(type);
    if (fallback != fallbacks_.end()) return fallback->second(error);
    Debug::LogError(Format("There is no fallback asset registered for type {0}, returning null. {1}",
                           boost::core::demangle(type.name()), error),
                    DebugChannels::FILES);
    return {};
}

// ---- Memory

void AssetManager::RegisterLoadedAsset(LoadedAssetData loadedAssetData, bool wasLazyLoaded) {
    if (loadedAssetData.TRN.empty()) {
        return Debug::LogWarning("Trying to register an asset with a null or empty trn.", DebugChannels::FILES);
    }
    loadedAssets_.Set(loadedAssetData.TRN, loadedAssetData);
    OnAssetLoaded.Notify(loadedAssetData, wasLazyLoaded);
}

void AssetManager::UnregisterLoadedAsset(LoadedAssetData loadedAssetData) {
    loadedAssets_.Remove(loadedAssetData.TRN);
    OnAssetUnloaded.Notify(loadedAssetData);
}

bool AssetManager::UnloadAsset(const std::string& trn) {
    const auto* const loaded = loadedAssets_.Find(trn);
    if (!loaded) return false;
    loaded->Asset.Destroy();
    UnregisterLoadedAsset(*loaded);
    return true;
}

void AssetManager::UnloadUnusedAssets() {
    Debug::Log("Calling Unload Unused Assets", DebugChannels::FILES);
    Assets::ReleaseUnused();
}

// ---- The catalogue

void AssetManager::RegisterAssetData(Entry assetData) {
    if (!assetData || assetData->TRN.empty() || ContainsAssetData(assetData->TRN)) return;
    if (!IsContentPath(assetData->Path)) {
        return Debug::LogError("The path of " + assetData->TRN + " leaves the content folder: " + assetData->Path,
                               DebugChannels::FILES);
    }
    assetsDataPath_.emplace(assetData->Path, assetData);
    assetsData_.Set(assetData->TRN, assetData);
}

void AssetManager::UnregisterAssetData(const std::string& trn) {
    const Entry* const entry = assetsData_.Find(trn);
    if (!entry) return;
    const auto path = assetsDataPath_.find((*entry)->Path);
    if (path != assetsDataPath_.end() && path->second == *entry) assetsDataPath_.erase(path);
    assetsData_.Remove(trn);
}

IAssetManager::Entry AssetManager::GetAssetData(const std::string& trn) const {
    if (const Entry* const entry = assetsData_.Find(trn)) return *entry;
    const std::out_of_range error(trn.empty() ? "The trn is null or empty"
                                              : "There is no entry for " + trn + " in the assets manifest.");
    Debug::LogException("Failed to get asset data for TRN '" + trn + "'", DebugChannels::FILES, error);
    return nullptr;
}

std::string AssetManager::GetAssetDataTRNByPath(const std::string& path) const {
    const auto entry = assetsDataPath_.find(path);
    if (entry != assetsDataPath_.end()) return entry->second->TRN;
    const std::out_of_range error(path.empty() ? "The path is null or empty"
                                               : "There is no entry for " + path + " in the assets manifest.");
    Debug::LogException("Failed to get asset data for path '" + path + "'", DebugChannels::FILES, error);
    return {};
}

std::vector<IAssetManager::Entry> AssetManager::GetAssetsData() const {
    std::vector<Entry> entries;
    for (const auto& [trn, entry] : assetsData_) entries.push_back(entry);
    return entries;
}

OrderedMap<std::string, IAssetManager::Entry> AssetManager::GetAssetsDataWithTRNSegment(
    const std::string& trnSegment, const std::string& fileExtension) const {
    OrderedMap<std::string, Entry> found;
    for (const auto& [trn, entry] : assetsData_) {
        if (trn.find(trnSegment) != std::string::npos && entry->Path.ends_with(fileExtension)) found.Set(trn, entry);
    }
    return found;
}

bool AssetManager::IsPartOfTheManifest(const std::string& trn) const {
    return assetManifest_ && assetManifest_->Assets.Contains(trn);
}

std::vector<IAssetManager::Entry> AssetManager::GetAssetsDataInManifest() const {
    std::vector<Entry> entries;
    if (!assetManifest_) return entries;
    for (const auto& [trn, entry] : assetManifest_->Assets) entries.push_back(entry);
    return entries;
}

// ---- The device

bool AssetManager::IsShipped(const std::string& trn) const {
    return IsAllContentShipped() ||
           (streamingAssetsList_.contains(trn) && !outdatedAssetsInStreamingAssets_.contains(trn));
}

std::filesystem::path AssetManager::PersistentPathOf(const AssetData& assetData) const {
    return GetDirectories().Persistent / platformService_->GetContentDirectoryPath() / assetData.Path;
}

std::string AssetManager::UriOf(const AssetData& assetData, bool isInPersistentData) const {
    const std::string protocol = platformService_->GetProtocol(KindOf(assetData.Type), !isInPersistentData);
    if (isInPersistentData) return protocol + PersistentPathOf(assetData).string();
    return protocol +
           (GetDirectories().Streaming / platformService_->GetContentDirectoryPath() / assetData.Path).string();
}

void AssetManager::RegisterExistingAsset(Entry assetData, bool isInPersistentData, bool wasDownloaded) {
    if (assetData) existingAssets_.Set(assetData->TRN, {assetData, isInPersistentData, wasDownloaded});
}

std::vector<ExistingAssetData> AssetManager::GetExistingAssetsData() const {
    std::vector<ExistingAssetData> assets;
    for (const auto& [trn, existing] : existingAssets_) assets.push_back(existing);
    return assets;
}

void AssetManager::StartDownloadOfAssets(const std::vector<Entry>& assets) {
    if (!downloads_) return Debug::Log("Downloading assets is disabled on this platform.", DebugChannels::FILES);
    std::vector<Entry> missing;
    for (const auto& asset : assets) {
        if (!AssetExists(asset->TRN) && IsPartOfTheManifest(asset->TRN)) missing.push_back(asset);
    }
    Debug::Log(Format("Start download of assets. Assets to download: {0}.", missing.size()), DebugChannels::FILES);
    if (!missing.empty()) assetDownloader_->AddAssetsToDownloadQueue(std::move(missing)).Forget();
}

std::vector<DownloadRequest> AssetManager::GetFailedDownloadRequests() const {
    std::vector<DownloadRequest> requests;
    for (const auto& [trn, request] : failedToDownloadRequests_) requests.push_back(request);
    return requests;
}

}  // namespace game
