#pragma once

#include <unordered_set>

#include "content/PlatformService.h"
#include "content/assets/AssetData.h"
#include "engine/core/Time.h"
#include "framework/files/FileManager.h"

namespace game {

/** The content that the game runs with. */
struct AgreedManifest {
    std::shared_ptr<const AssetManifest> Manifest;
    /** TRNs whose file among the shipped ones is another than the manifest means. */
    std::unordered_set<std::string> OutdatedAssetsInStreamingAssets;
    /** TRNs whose written file is another than the manifest means. It serves until the new one is there. */
    std::unordered_set<std::string> OutdatedAssetsInPersistentData;
};

/**
 * How long a start waits for the content network when the game could do without it. In the locator for all requests of
 * the start together.
 */
struct NetworkPatience {
    static constexpr double SECONDS = 3.2;

    double End = Time::Real() + SECONDS;
    bool IsOver() const { return Time::Real() > End; }
};

/**
 * Decides which manifest counts, when the game starts: the content network's or, where nothing is downloaded, the
 * shipped one. When the network does not answer, the newest one on the device serves. Entries that cannot be used are
 * logged and left out.
 */
class ManifestReader : public std::enable_shared_from_this<ManifestReader> {
  public:
    ManifestReader(std::shared_ptr<IFileManager> fileManager, std::shared_ptr<IPlatformService> platformService,
                   bool downloads)
        : fileManager_(std::move(fileManager)), platformService_(std::move(platformService)), downloads_(downloads) {}

    /** Fails when there is no manifest at all. */
    Task<AgreedManifest> Read(CancellationToken token);

  private:
    using ManifestPointer = std::shared_ptr<const AssetManifest>;

    Task<ManifestPointer> ReadFrom(std::string uri, CancellationToken token, std::string version);
    /** `file` follows the content folder's path. None when there is no such file, or it is damaged. */
    Task<ManifestPointer> TryGetLocalManifest(bool useStreamingAssets, std::string file, CancellationToken token);
    Task<ManifestPointer> GetCdnManifest(CancellationToken token);
    /** The network's manifest, or `local` when that does not come soon. A later one is kept for the next start. */
    Task<ManifestPointer> GetCdnManifestOr(ManifestPointer local, CancellationToken token);
    Task<> KeepForNextStart(Task<ManifestPointer> reading, ManifestPointer local);
    std::filesystem::path LateManifest() const;
    /** Finds out what was written for `known` and has changed since, and remembers that for the next start. */
    Task<std::unordered_set<std::string>> UpdatePersistentData(ManifestPointer current, ManifestPointer known);

    const std::shared_ptr<IFileManager> fileManager_;
    const std::shared_ptr<IPlatformService> platformService_;
    const bool downloads_;
};

}  // namespace game
