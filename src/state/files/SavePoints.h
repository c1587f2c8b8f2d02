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
    Task<> Finish() override { return Finish(lastPoint_); }
    bool IsSafe() const override { return !hasFailed_; }
    Task<> Load(CancellationToken token) override;
    Task<Bytes> ReadPart(std::string name, CancellationToken token) override;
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
        /** What the next write comes after. */
        ModelMetadata LastWrite;
        /** Stands beside the last text, in its file. */
        ModelMetadata LastMetadata;
        /** What could not be understood, until it lies beside the new file. */
        Bytes Unread;
        /** Names of the parts that have files of their own: on the device, and in the cloud. */
        std::set<std::string> Parts, CloudParts;
        /** The cloud's copy was taken as it is, and the device's file lacks it. */
        bool IsCopyDue = false;
        /** The cloud may have something that this device does not know, or does not understand. */
        bool IsDeviceOnly = false;
        /** There is a file that could not be read. It is left alone. */
        bool IsOutOfReach = false;
        /** The file was lost or of no use, so the model is as in a new game. */
        bool IsDamaged = false;
        /** It is of another moment than the others. */
        bool IsStrange = false;
        /** It comes from the kept moment. */
        bool IsKept = false;
    };
    /** The device's and the cloud's copy of a model, and how they stand to each other. */
    struct Copies {
        Entry* Of;
        Storage From;
        /** Without a platform the cloud's are empty; none is one that the cloud is known to lack. */
        Bytes Device, Cloud;
        /** Whether the device's copy can be read if there is one, and the cloud has answered. */
        bool IsReadable = true, IsCloudKnown = true;
        /** Only the cloud has it, and does not give it. */
        bool IsWithheld = false;
        bool IsOfNewerBuild = false;
        /** One side has what the other has not. When both have, the player's way has forked. */
        bool IsDeviceAhead = false, IsCloudAhead = false;
        /** They differ in nothing but who wrote them. */
        bool AreAlike = false;
        /** One side has it as in a new game, and the other not at all. */
        bool IsNew = false;
        /** The device had a copy and has lost it. */
        bool IsDeviceDamaged = false;
        /** This side's copy is lost, damaged or of another moment than the others. */
        bool IsDeviceTorn = false, IsCloudTorn = false;
        /** The device's copy comes from the kept moment, and this one lay in its place. */
        bool IsKept = false;
        Bytes Unread;
        ModelMetadata DeviceWrite, CloudWrite;
        /** What the cloud's copy names and the cloud has. */
        std::set<std::string> CloudParts;
        /** Some of it never came there, and the device has it. */
        bool IsPartDue = false;
    };
    using Group = std::vector<Copies>;
    /** For each file of the player's progress, the name of the write that belongs to the others. */
    using Moment = OrderedMap<std::string, std::string>;
    struct Moments {
        Moment Device, Cloud;
        /** The cloud has said what it has. */
        bool IsCloudKnown = true;
        /** It does not have the device's. */
        bool IsCloudBehind = false;
    };
    enum class Side { Device, Cloud, Undecided };
    struct Change {
        std::string Uri, Text;
        ModelMetadata Metadata;
        Bytes Unread;
        std::set<std::string> Parts;
    };
    /** What is to be written into one player's storage. */
    struct Batch {
        Storage Into;
        std::map<Entry*, Change> Changes;
        /** As of the latest change; none when nothing of the player's progress changes. */
        Moment Names;
        std::string MomentUri;
        /** By file, what is kept in one piece; mostly nothing. */
        std::map<std::string, std::pair<std::string, ModelMetadata>> Kept;
    };
    class ModelFile;

    Storage StorageOf(const Entry& entry) const;
    /** An earlier run may have left a list of what it had still to write. That is written now, and the list goes. */
    Task<> WriteLeftRequests();
    Task<> WriteLeftRequest(Entry* entry, std::filesystem::path folder);
    Task<> LoadEntry(Entry* entry, CancellationToken token);
    Task<Copies> ReadCopies(Entry* entry, CancellationToken token);
    /** All models, in groups that are taken together: the player's progress, and each other one. */
    Task<std::vector<Group>> ReadGroups(CancellationToken token);
    /** A connection may have been lost between a part and the model that names it. */
    static Task<> FindCloudParts(Copies* copies);
    bool IsStillAt(const Group& group) const;
    /**
     * The files of both sides have to be of one moment each. A device's that are not give way to the moment that was
     * kept. A cloud's that are not may still be on their way from another device: they count as out of reach for a
     * day, unless the player does not wait any longer and there is a whole journey below them.
     */
    Task<> CheckMoments(Group* progress, Moments names, bool isWaiting);
    static Task<Moments> ReadMoments(Storage saves);
    static bool IsTornOnDevice(Group& progress, const Moment& names);
    static bool FindTorn(Group& group, Bytes Copies::*side, bool Copies::*isTorn, const Moment& names);
    static Task<> TakeKeptMoment(Group* progress);
    /** Files that could not be read again and again get another name. */
    static Task<> PutAside(Group progress);
    static void Compare(Copies& copies);
    static bool IsWithoutCloud(const Copies& copies) { return copies.Cloud && copies.Cloud->empty(); }
    static bool IsCloudUsable(const Group& group);
    static Side Judge(const Group& group);
    void Choose(const Group& group);
    void Put(const Copies& copies, Side side);
    /** What is written next comes after both copies. */
    void FollowCloud(const Copies& copies);
    /** Half of a moment cannot be played. Its chapter can, from the beginning, which the game offers then. */
    void GiveUpBrokenMoment();
    /** The game began without the cloud. When it can be reached and has nothing of its own, it gets what it lacks. */
    Task<> LookForCloud();
    /** False when it cannot be understood. */
    bool Take(Entry& entry, const Storage& from, const Bytes& copy);
    void Reset(Entry& entry, const Storage& storage);
    void TakeModels();
    /** Tells the next start which files belong together. */
    void NameMoment();
    Batch& BatchFor(const Storage& storage);
    /** Ends when this save point is safe, or has failed. */
    Task<> Finish(int64_t point);
    Task<> WriteWaiting();
    Task<> WriteBatch(std::shared_ptr<const Batch> batch);
    /** Those that are new, and those that the cloud lacks. They come before the model that names them. */
    Task<> WriteParts(Storage into, Entry* entry, std::string header, std::set<std::string> names);
    /** Those that no model names any more. */
    Task<> DeleteParts(Storage from, Entry* entry, std::string header, std::set<std::string> named);

    const std::shared_ptr<DataConflictResolver> dataConflictResolver_;
    const Storage debugSaves_;
    /** Never grows, so entries can be pointed at. */
    std::vector<Entry> entries_;
    std::vector<Batch> waiting_;
    /** By name, the parts that are in no file yet. */
    std::map<std::string, Bytes> newParts_;
    int64_t lastPoint_ = 0, finishedPoint_ = 0;
    Task<> writing_;
    std::weak_ptr<void> hold_;
    bool hasFailed_ = false;
    /** When to look for the cloud again; none when that was there. */
    std::optional<double> nextLook_;
    /** When the player's progress is kept in one piece again. */
    double nextKeep_ = 0;
    /** The files have their names, and the cloud does not know them yet. */
    bool isMomentDue_ = false;
};

}  // namespace game
