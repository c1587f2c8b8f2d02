/*
 * Agrees on the one asset manifest that the game starts with, and marks the files on the device
 * that do not fit it. Read gathers the manifests on the device, lets the newest of them stand in
 * for the network's, and compares the outcome with what was written and what was shipped. Each
 * manifest passes through ReadFrom, which drops unusable entries, so the later steps can rely on
 * entries that are not null and have distinct paths. Work on the folder runs on the pool, and its
 * manifest is written last, as the record of a finished update.
 */
#include "content/assets/ManifestReader.h"

#include <algorithm>
#include <unordered_map>

#include "content/assets/AwaitUnless.h"
#include "content/data/DataFilePaths.h"
#include "engine/core/Format.h"

namespace game {
namespace {

constexpr auto NETWORK_PROTOCOL = "httpsJson://", ROOT_FILE = "root.json";
/** The manifest that the device knows, and one that came too late for a start. */
constexpr auto KNOWN = "/assets-manifest.json", LATE = "-late-manifest.json";

/** What the game reads of the root file. */
struct VersionFileContent {
    std::string AssetsManifestVersion;
};
// Boost.Describe knows only the members listed here, so a new field has to be added to this list
// as well.
BOOST_DESCRIBE_STRUCT(VersionFileContent, (), (AssetsManifestVersion))

void LeaveOutUnusable(AssetManifest& manifest) {
    OrderedMap<std::string, std::shared_ptr<AssetData>> usable;
    std::unordered_set<std::string_view> paths;
    std::string example;
    size_t count = 0;
    for (const auto& [trn, entry] : manifest.Assets) {
        // These go without being counted or logged, since there is no path or no TRN to tell of.
        if (!entry || trn.empty()) continue;
        // The TRN is the key of the map. It is copied into the entry because FindChanged hands on
        // entries without their keys.
        entry->TRN = trn;
        const bool isUsable = IsContentPath(entry->Path) && entry->Path != AssetManifest::PATH;
        // Only usable paths enter the set, and the first entry with a path wins: if A and B both
        // name x.bin, A stays and B is counted as unusable. The manifest's own path is refused, as
        // such an asset would take the place of the manifest in the folder.
        if (isUsable && paths.insert(entry->Path).second) {
            usable.Set(trn, entry);
        } else if (++count == 1) {
            // Only the first one is spelled out, with its path cut to 200 characters. Three bad
            // entries give one message that ends with "(3 such paths)".
            example = trn + " a path that cannot be used: " + entry->Path.substr(0, 200);
        }
    }
    if (count > 0) {
        Debug::LogError("The manifest gives " + example + (count > 1 ? Format(" ({0} such paths)", count) : ""),
                        DebugChannels::FILES);
    }
    manifest.Assets = std::move(usable);
}

/** Whether the game can start with the manifest: it must not lack the catalogue of data files that `known` has. */
bool HasWhatAStartNeeds(const AssetManifest& manifest, const AssetManifest* known) {
    const auto isCatalogue = [](const auto& asset) { return asset.second->Path == DataFilePaths::PATH; };
    const auto hasCatalogue = [&](const AssetManifest& which) {
        return std::any_of(which.Assets.begin(), which.Assets.end(), isCatalogue);
    };
    // An empty manifest never does. One without the catalogue passes only if there is no known
    // manifest or that one lacks it too.
    return !manifest.Assets.IsEmpty() && (!known || !hasCatalogue(*known) || hasCatalogue(manifest));
}

/** The assets of `current` whose file is not the one that `known` has in the same place. */
std::vector<std::shared_ptr<const AssetData>> FindChanged(const AssetManifest& current, const AssetManifest& known) {
    // The views point into the entries of `known`, which must outlive this map. The result holds
    // entries of `current` only, so `known` may be a temporary of the caller.
    std::unordered_map<std::string_view, std::string_view> tags;
    for (const auto& [trn, entry] : known.Assets) tags.emplace(entry->Path, entry->CRC);
    std::vector<std::shared_ptr<const AssetData>> changed;
    for (const auto& [trn, entry] : current.Assets) {
        // Files are matched by path, not by TRN. An asset that moved to a new path counts as
        // changed, while one that only got another TRN and kept path and CRC does not.
        const auto tag = tags.find(entry->Path);
        if (tag == tags.end() || tag->second != entry->CRC) changed.push_back(entry);
    }
    return changed;
}

void LogOutdated(const char* which, const AssetManifest& manifest) {
    Debug::Log(Format("Your {0} asset manifest is outdated (Timestamp: {1}). Checking outdated files...", which,
                      manifest.Manifest.Timestamp),
               DebugChannels::FILES);
}

/**
 * Makes the folder fit the current manifest. Gives the TRNs of older files, which stay until they are replaced; what
 * can be no state of its asset is deleted.
 */
std::unordered_set<std::string> UpdateFolder(const std::filesystem::path& folder, const AssetManifest& current,
                                             const AssetManifest* known) {
    std::unordered_set<std::string> outdated;
    // Without a known manifest every asset counts as changed, so each file in the folder is
    // checked.
    const auto changed = FindChanged(current, known ? *known : AssetManifest());
    if (changed.empty() && known && known->Manifest.Timestamp == current.Manifest.Timestamp) return outdated;
    if (known) LogOutdated("persistent data", *known);
    MakeOwnFolder(GetDirectories().Persistent, folder);
    // A copy, because `current` is shared with the running game and must keep its checksums.
    AssetManifest written = current;
    for (const auto& entry : changed) {
        const std::filesystem::path file = folder / entry->Path;
        // A file can already be right although the manifests differ, for instance when an earlier
        // update was interrupted after the download. It then keeps its checksum in the written
        // manifest.
        if (IsWholeFile(*entry, file)) continue;
        // Caught for each file, so that one which cannot be removed does not keep the others from
        // being handled.
        try {
            // Without a known manifest, nobody can say for which one a file was written.
            const bool isOlder =
                known && ChecksumOf(*entry) && std::filesystem::is_regular_file(std::filesystem::symlink_status(file));
            if (isOlder) {
                // Without a checksum it counts as changed until it was replaced.
                AssetData unknown = *entry;
                unknown.CRC.clear();
                // With the CRC empty in the written manifest and, say, "a1" in the current one,
                // FindChanged gives this asset again at the next start. That goes on until
                // IsWholeFile accepts the file and the real CRC is written.
                written.Assets.Set(entry->TRN, std::make_shared<AssetData>(std::move(unknown)));
                outdated.insert(entry->TRN);
            } else if (MakeRoomFor(entry->Path, folder)) {
                Debug::LogWarning("Deleting outdated asset: " + entry->TRN, DebugChannels::FILES);
            }
        } catch (const std::exception& error) {
            Debug::LogException("An outdated asset stays", DebugChannels::FILES, error);
        }
    }
    // Last, so that whatever interrupts this, the next start does it again.
    if (std::filesystem::is_directory(folder / AssetManifest::PATH)) MakeRoomFor(AssetManifest::PATH, folder);
    WriteFile(folder / AssetManifest::PATH, ToJson(written));
    return outdated;
}

}  // namespace

Task<AgreedManifest> ManifestReader::Read(CancellationToken token) {
    AgreedManifest agreed;
    const auto shipped = co_await TryGetLocalManifest(true, KNOWN, token);
    agreed.Manifest = shipped;
    if (!IsAllContentShipped()) {
        // Read even without downloads, because UpdatePersistentData needs it to tell older files
        // from those that nobody can place.
        const auto known = co_await TryGetLocalManifest(false, KNOWN, token);
        if (downloads_) {
            const auto late = co_await TryGetLocalManifest(false, LATE, token);
            ManifestPointer newest = shipped;
            for (const auto& other : {known, late}) {
                // Only a greater timestamp replaces the choice, so on a tie the earlier one stays:
                // with shipped 100, known 120 and late 120 it is the known one.
                if (other && (!newest || other->Manifest.Timestamp > newest->Manifest.Timestamp)) newest = other;
            }
            agreed.Manifest = co_await GetCdnManifestOr(newest, token);
        }
        if (agreed.Manifest) {
            agreed.OutdatedAssetsInPersistentData = co_await UpdatePersistentData(agreed.Manifest, known);
        }
    }
    if (!agreed.Manifest) throw FileNotFound("The game has no asset manifest");
    // With equal timestamps the shipped files count as current and are not compared.
    if (shipped && shipped->Manifest.Timestamp < agreed.Manifest->Manifest.Timestamp) {
        LogOutdated("streaming", *shipped);
        for (const auto& entry : FindChanged(*agreed.Manifest, *shipped)) {
            agreed.OutdatedAssetsInStreamingAssets.insert(entry->TRN);
        }
    }
    co_return agreed;
}

Task<ManifestReader::ManifestPointer> ManifestReader::ReadFrom(std::string uri, CancellationToken token,
                                                               std::string version) {
    const auto file = co_await fileManager_->Read<std::shared_ptr<AssetManifest>>(uri, token, version);
    if (!file.Data) throw FileError("There is nothing in the manifest " + uri);
    LeaveOutUnusable(*file.Data);
    // Checked after the unusable entries are gone, so a manifest with nothing but bad paths fails
    // like an empty one. GetCdnManifestOr relies on this.
    if (file.Data->Assets.IsEmpty()) throw FileError("There are no assets in the manifest " + uri);
    co_return file.Data;
}

Task<ManifestReader::ManifestPointer> ManifestReader::TryGetLocalManifest(bool useStreamingAssets, std::string file,
                                                                          CancellationToken token) {
    const auto& storage = useStreamingAssets ? GetDirectories().Streaming : GetDirectories().Persistent;
    // `file` is appended as text, not as a path element. For a folder "content", KNOWN gives
    // "content/assets-manifest.json" inside it and LATE gives "content-late-manifest.json" beside
    // it.
    const std::string uri = platformService_->GetProtocol(ContentKind::Json, useStreamingAssets) +
                            (storage / platformService_->GetContentDirectoryPath()).string() + file;
    const bool exists = co_await fileManager_->Exists(uri, token);
    if (!exists) co_return nullptr;
    try {
        // The time serves as the version, so that no cache answers with an older manifest.
        const auto now = std::chrono::duration_cast<std::chrono::seconds>(Time::Date().time_since_epoch());
        co_return co_await ReadFrom(uri, token, std::to_string(now.count()));
    } catch (const std::exception& error) {
        // A cancelled start must end here and not pass for a damaged manifest, which would let
        // Read go on with another one.
        token.ThrowIfCancelled();
        Debug::LogException("Failed to read an asset manifest", DebugChannels::FILES, error);
    }
    co_return nullptr;
}

Task<ManifestReader::ManifestPointer> ManifestReader::GetCdnManifest(CancellationToken token) {
    // The root file comes first, because it names the version under which the manifest is asked
    // for.
    const auto root = co_await fileManager_->Read<VersionFileContent>(NETWORK_PROTOCOL + std::string(ROOT_FILE), token);
    const auto manifest =
        co_await ReadFrom(NETWORK_PROTOCOL + std::string(AssetManifest::PATH), token, root.Data.AssetsManifestVersion);
    Debug::Log(Format("Loaded asset manifest from CDN timestamp: {0}", manifest->Manifest.Timestamp),
               DebugChannels::FILES);
    co_return manifest;
}

Task<ManifestReader::ManifestPointer> ManifestReader::GetCdnManifestOr(ManifestPointer local, CancellationToken token) {
    // Kept as a task of its own, since it may still be running when the wait for it is given up.
    const auto reading = GetCdnManifest(token);
    const auto others = Locator::Find<NetworkPatience>();
    // Without a local manifest it is never too late, as there is nothing else to start with. The
    // end is fixed when the patience is created, so requests that share one share its time: after
    // 2 of the 3.2 seconds, 1.2 are left.
    const std::function<bool()> isTooLate = [local, patience = others ? *others : NetworkPatience()] {
        return local && patience.IsOver();
    };
    std::string problem;
    try {
        const ManifestPointer manifest = co_await AwaitUnless(reading, isTooLate);
        std::error_code error;
        // The network has answered, so a manifest kept from an earlier start has served its
        // purpose. The error code keeps a failed removal from ending the start.
        std::filesystem::remove(LateManifest(), error);
        if (HasWhatAStartNeeds(*manifest, local.get())) co_return manifest;
        problem = "its manifest lacks what the game needs to start";
    } catch (const std::exception& error) {
        token.ThrowIfCancelled();
        if (!local) throw;
        // A request that is done failed by itself and has its own message. One still running was
        // given up by isTooLate.
        problem = reading.IsDone() ? error.what() : "no answer in time";
    }
    // From here on `local` is not null: without it an error was thrown on, and a manifest from
    // ReadFrom has assets and so passes HasWhatAStartNeeds. The request goes on in the background,
    // and the start does not wait for it.
    if (!reading.IsDone()) KeepForNextStart(reading, local).Forget();
    Debug::LogWarning(Format("The content network cannot be reached ({0}). The game starts with the content that it "
                             "knows (Timestamp: {1}).",
                             problem, local->Manifest.Timestamp),
                      DebugChannels::FILES);
    co_return local;
}

std::filesystem::path ManifestReader::LateManifest() const {
    return (GetDirectories().Persistent / platformService_->GetContentDirectoryPath()).string() + LATE;
}

Task<> ManifestReader::KeepForNextStart(Task<ManifestPointer> reading, ManifestPointer local) {
    co_await reading.End();
    // Held against the same `local` as an answer in time would be, so that the next start does not
    // find a manifest here that this one would have refused.
    if (reading.Failed() || !HasWhatAStartNeeds(*reading.Result(), local.get())) co_return;
    const auto writing = RunOnPool([file = LateManifest(), manifest = reading.Result()] {
        MakeOwnFolder(GetDirectories().Persistent, file.parent_path());
        WriteFile(file, ToJson(*manifest));
    });
    co_await writing;
}

Task<std::unordered_set<std::string>> ManifestReader::UpdatePersistentData(ManifestPointer current,
                                                                           ManifestPointer known) {
    // The pointers are captured by value, so both manifests live as long as the work on the pool.
    const auto updating = RunOnPool([folder = GetDirectories().Persistent / platformService_->GetContentDirectoryPath(),
                                     current, known] { return UpdateFolder(folder, *current, known.get()); });
    try {
        co_return co_await updating;
    } catch (const std::exception& error) {
        Debug::LogException("Failed to update the content on this device", DebugChannels::FILES, error);
    }
    // After an error the start goes on with no file marked as outdated.
    co_return std::unordered_set<std::string>();
}

}  // namespace game
