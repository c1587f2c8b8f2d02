#pragma once

#include "state/files/ISavePoints.h"
#include "state/files/SaveFiles.h"

namespace game {

/** A saved model, and what is known of its file. */
struct SavedFile {
    using State = Decision::Found;

    const SavedModel* Model;
    std::string Uri;
    /** What the last load has found. */
    State Was = State::Whole;
    /** Where the model's content came from. Into any other storage it must not be saved. */
    std::shared_ptr<IFileSystem> LoadedFrom;
    /** The model's text when it was last taken or loaded. Empty when the file is to be written anyway. */
    std::string LastText;
    /** The digest of LastText; empty when it was not needed yet. */
    std::string LastDigest;
    /** What SavedModel::Journey said then. None when the next write is a step in any case. */
    std::optional<std::string> Journey;
    /** What the next write comes after. */
    ModelMetadata LastWrite;
    /** Stands beside LastText in the file. */
    ModelMetadata LastMetadata;
    /** A file that gave way to this one, until it lies beside it. */
    Bytes Replaced;
    /** Names of the parts that have files of their own: on the device, and in the cloud. */
    std::set<std::string> Parts, CloudParts;
    /** LastText is in one side's file already, and is to be copied into the other's: no new write. */
    bool IsCopyDue = false;
    /** The cloud may have something that this device does not know, or does not understand. It gets nothing. */
    bool IsDeviceOnly = false;
};
/** Their number never changes, so that each can be pointed at. */
using SavedFiles = std::shared_ptr<std::vector<SavedFile>>;

/**
 * Brings save points into files, one after the other. What is added while one is being written waits, and is replaced
 * by what is newer. What could not be written waits for the next save point.
 */
class SaveWriter : public std::enable_shared_from_this<SaveWriter> {
  public:
    using Storage = std::shared_ptr<IFileSystem>;
    struct Change {
        std::string Uri, Text;
        ModelMetadata Metadata;
        Bytes Replaced;
        std::set<std::string> Parts;
        /** Those that leave the cloud. */
        std::set<std::string> GoneParts;
    };
    /** What is written together into one player's storage. */
    struct Batch {
        Storage Into;
        std::map<SavedFile*, Change> Changes;
        /** The moment after the latest change; empty when nothing of the player's progress changes. */
        Moment Names;
        std::string MomentUri;
        /** The backup's models by file name; mostly there are none. */
        std::map<std::string, std::pair<std::string, ModelMetadata>> Backup;
    };

    explicit SaveWriter(SavedFiles files) : files_(std::move(files)) {}

    /** Raised once, until a save point is safe again. */
    Event<SaveFailure, const std::string& /* details */> OnFailed;
    /** Raised when the files are gone. What was to be written then waits, and is written with what this adds. */
    Event<> OnVanished;

    /** The batch that waits for this storage. */
    Batch& Waiting(const Storage& storage);
    /** None when nothing waits. */
    const Batch* FindWaiting(const Storage& storage) const;
    /** The content of a part that is in no file yet. It is written before the model that names it. */
    void AddPart(std::string name, std::string content);
    /** None when it is in a file. */
    Bytes FindPart(const std::string& name) const;
    /** Whether the next batch is to have a backup. Says so once, then not for some minutes. */
    bool IsBackupDue();
    void BackUpSoon() { nextBackup_ = 0; }

    /** Makes a save point of what waits. Ends when it is safe, or has failed. */
    Task<> Write();
    /** Ends when all save points are safe, or have failed. */
    Task<> Finish() { return Finish(lastPoint_); }
    /** Writes the batch at once, whatever waits. */
    Task<> WriteBatch(std::shared_ptr<const Batch> batch);
    /** False when the last save point has failed. */
    bool IsSafe() const { return !hasFailed_; }

  private:
    Task<> Finish(int64_t point);
    Task<> WriteWaiting();
    /** Writes the parts that are new, and those that the cloud lacks. */
    Task<> WriteParts(Storage into, SavedFile* file, std::string header, std::set<std::string> names);
    /** Deletes the parts that the model names no more from the device, and those that are gone from both sides. */
    Task<> DeleteParts(Storage from, SavedFile* file, std::string header, std::set<std::string> named,
                       std::set<std::string> gone);

    const SavedFiles files_;
    std::vector<Batch> waiting_;
    std::map<std::string, Bytes> newParts_;
    int64_t lastPoint_ = 0, finishedPoint_ = 0;
    Task<> writing_;
    bool hasFailed_ = false;
    double nextBackup_ = 0;
};

}  // namespace game
