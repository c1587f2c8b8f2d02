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
    /** The same among the written ones. They serve until the new ones are there. */
    std::unordered_set<std::string> OutdatedAssetsInPersistentData;
};

/** For the content network, when the game could start without it. Whoever asks it first registers that. */
struct NetworkPatience {
    /** All of a start has so many seconds. */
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
    /** The file's name begins where the content folder's ends. None when there is none, or it is damaged. */
    Task<ManifestPointer> TryGetLocalManifest(bool useStreamingAssets, std::string file, CancellationToken token);
    Task<ManifestPointer> GetCdnManifest(CancellationToken token);
    /** With something to fall back on, the player does not wait for long. What comes later is for the next start. */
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
