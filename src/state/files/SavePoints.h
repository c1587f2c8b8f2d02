#pragma once

#include "framework/files/Protocol.h"
#include "state/files/DataConflictResolver.h"
#include "state/files/ISavePoints.h"

namespace game {

/** Every saved model has a file in the player's storage, which is the IFileSystem "Saves" of the locator. */
class SavePoints : public ISavePoints, public std::enable_shared_from_this<SavePoints> {
  public:
    explicit SavePoints(std::shared_ptr<DataConflictResolver> dataConflictResolver);
    /** Makes the handlers of all models known, or takes them back. */
    void RegisterHandlers(bool isOn);

    Task<> Save(CancellationToken token) override;
    Task<> Load(CancellationToken token) override;
    std::shared_ptr<void> HoldProgress() override;

  private:
    using Storage = std::shared_ptr<IFileSystem>;
    /** A model and what is known of its file. */
    struct Entry {
        const SavedModel* Model;
        std::string Uri;
        /** Where the model's content came from. Into any other storage it must not be saved. */
        Storage LoadedFrom;
        /** As it was when it was last taken or loaded. Empty when the file is to be written anyway. */
        std::string LastText;
        /** Of the last text; empty when it was not needed yet. */
        std::string LastDigest;
        ModelMetadata LastWrite;
        /** What could not be understood, until it lies beside the new file. */
        Bytes Unread;
        /** The cloud may have something that this device does not know, or does not understand. */
        bool IsDeviceOnly = false;
        /** There is a file that could not be read. It is left alone. */
        bool IsOutOfReach = false;
    };
    /** The device's and the cloud's copy of a model. */
    struct Copies {
        Storage From;
        Bytes Expected, Target;
        bool IsTargetKnown = true;
    };
    struct Change {
        std::string Uri, Text;
        ModelMetadata Metadata;
        Bytes Unread;
    };
    /** What is to be written into one player's storage. */
    struct Batch {
        Storage Into;
        std::map<Entry*, Change> Changes;
    };
    class ModelFile;

    Storage StorageOf(const Entry& entry) const;
    /** An earlier run may have left a list of what it had still to write. That is written now, and the list goes. */
    Task<> WriteLeftRequests();
    Task<> LoadEntry(Entry* entry, bool mayAsk, CancellationToken token);
    void Choose(Entry& entry, const Copies& copies, bool mayAsk);
    /** False when it cannot be understood. */
    bool Take(Entry& entry, const Storage& from, const Bytes& copy);
    void Reset(Entry& entry, const Storage& storage);
    void TakeModels();
    Batch& BatchFor(const Storage& storage);
    /** Ends when this save point is safe, or has failed. */
    Task<> Finish(int64_t point);
    Task<> WriteWaiting();
    Task<> WriteBatch(std::shared_ptr<const Batch> batch);

    const std::shared_ptr<DataConflictResolver> dataConflictResolver_;
    const Storage debugSaves_;
    /** Never grows, so entries can be pointed at. */
    std::vector<Entry> entries_;
    std::vector<Batch> waiting_;
    int64_t lastPoint_ = 0, finishedPoint_ = 0;
    Task<> writing_;
    std::weak_ptr<void> hold_;
    bool hasFailed_ = false;
};

}  // namespace game
