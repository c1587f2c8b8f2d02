#pragma once

#include "framework/files/LocalFileSystem.h"
#include "state/files/SaveJournal.h"

namespace game {

/** The saves of one player on this device. Files that are written together change together. */
class ReplicaFileSystem : public LocalFileSystem {
  public:
    /** `directory` is the journal's; the files lie in `folder` inside it. */
    ReplicaFileSystem(std::shared_ptr<SaveJournal> journal, const std::filesystem::path& directory, std::string folder)
        : LocalFileSystem(directory / folder), journal_(std::move(journal)), folder_(std::move(folder)) {}

    Task<bool> Exists(std::string uri, CancellationToken token) override;
    Task<Bytes> Read(std::string uri, CancellationToken token, std::string version) override;
    Task<> Write(std::string uri, Bytes bytes, CancellationToken token) override {
        return WriteTogether({{uri, bytes}}, token);
    }
    Task<> WriteTogether(Files files, CancellationToken token) override;
    Task<> Delete(std::string uri, CancellationToken token) override;

  private:
    std::filesystem::path PathOf(const std::string& uri) const;

    const std::shared_ptr<SaveJournal> journal_;
    const std::string folder_;
};

/** The device's copy of a file and the cloud's are not the same. One may be missing. */
class FileMismatchException : public std::runtime_error {
  public:
    FileMismatchException(const std::string& uri, Bytes expectedFile, Bytes targetFile, bool isTargetKnown)
        : std::runtime_error("The device and the cloud have different files for " + uri),
          ExpectedFile(std::move(expectedFile)),
          TargetFile(std::move(targetFile)),
          IsTargetKnown(isTargetKnown) {}

    /** The device's file, and the cloud's; none where there is none. */
    const Bytes ExpectedFile, TargetFile;
    /** False when the cloud could not be asked. */
    const bool IsTargetKnown;
};

/**
 * Keeps every file on the device and in the cloud. Whatever the cloud does, the device's files can be used: a read
 * gives what both have, and is a FileMismatchException otherwise. When the device's file cannot be read, it fails.
 * A cancelled token ends the waiting for the cloud, and the device's files can still be read.
 */
class ReplicationFileSystem : public IFileSystem {
  public:
    /** URIs with this header concern the device alone. */
    static constexpr auto DEVICE_HEADER = "localStorageData://";

    ReplicationFileSystem(std::shared_ptr<IFileSystem> primary, std::shared_ptr<IFileSystem> target)
        : primary_(std::move(primary)), target_(std::move(target)) {}

    Task<bool> Exists(std::string uri, CancellationToken token) override;
    Task<Bytes> Read(std::string uri, CancellationToken token, std::string version) override;
    Task<> Write(std::string uri, Bytes bytes, CancellationToken token) override {
        return WriteTogether({{uri, bytes}}, token);
    }
    Task<> WriteTogether(Files files, CancellationToken token) override;
    Task<> Delete(std::string uri, CancellationToken token) override;
    /** Renames on the device alone. */
    Task<> Rename(std::string uri, std::string newUri, CancellationToken token) override {
        return primary_->Rename(uri, newUri, token);
    }

  private:
    const std::shared_ptr<IFileSystem> primary_, target_;
};

}  // namespace game
