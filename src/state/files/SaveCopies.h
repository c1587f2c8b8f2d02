#pragma once

#include "framework/files/Protocol.h"
#include "framework/models/SavedModels.h"

/**
 * Every saved model has a file on the device and one in the player's cloud. Here is how the two are judged: plain
 * functions over what was read, which neither read nor write anything.
 *
 * The models of the player's progress only make sense together, as one save point has written them. So a save point
 * also writes its *moment*: a list that says which write each of these files holds. A file that is not as the moment
 * says, for it is lost, damaged, or of another save point, is a *stray*. Every few minutes the whole progress is
 * written once more in one piece, as a *backup*, and strays on the device make all of its files give way to that.
 */
namespace game {

/** For each file of the player's progress, the write that belongs to the others: see NameInMoment. */
using Moment = OrderedMap<std::string, std::string>;

/** The device's or the cloud's file of a model, as it was read. */
struct Copy {
    enum class State { Missing, Whole, Damaged, OfNewerBuild };

    Copy() = default;
    Copy(const SavedModel& model, Bytes file);

    /** None when there is no such file. */
    Bytes File;
    State Is = State::Missing;
    /** Who wrote the file, and when. Empty unless the file is whole. */
    ModelMetadata Write;
    bool IsStray = false;
};

/** What is known of a model on both sides. */
struct Copies {
    enum class DeviceState {
        Read,
        /** All of the device's progress comes from the backup. */
        FromBackup,
        /** There is a file, and the disk does not give it, or a newer build has written it. */
        Unreadable,
    };
    enum class CloudState {
        Answered,
        /** The cloud has not answered. */
        Silent,
        /** The cloud has something newer, or what the device lacks, and does not give all of it. */
        Withheld,
    };
    /** How the device's copy and the cloud's stand to each other. */
    enum class Standing {
        /** There is one content, or none at all. */
        Same,
        /** This platform has no cloud. */
        NoCloud,
        /** They differ in nothing but who wrote them. */
        Alike,
        /** One side has the model as in a new game, and the other has no file. */
        New,
        /** One side has what the other has not. */
        DeviceAhead,
        CloudAhead,
        /** The player has gone on from the same place on both sides. */
        Forked,
        /** A newer build wrote one of them, so this one cannot judge. */
        OfNewerBuild,
        /** They differ, and neither has anything to give. */
        Unclear,
    };

    const SavedModel* Model;
    /** Where both were read. */
    std::shared_ptr<IFileSystem> Storage;
    Copy Device, Cloud;
    DeviceState OnDevice = DeviceState::Read;
    CloudState InCloud = CloudState::Answered;
    Standing Is = Standing::Same;
    /** The stray that gave way to the backup. */
    Bytes Replaced;
    /** Of the parts that the cloud's copy names, those that the cloud has, and those that only the device has. */
    std::set<std::string> CloudParts, MissingCloudParts;

    bool IsReadable() const { return OnDevice != DeviceState::Unreadable; }
    bool IsDeviceAhead() const { return Is == Standing::DeviceAhead || Is == Standing::Forked; }
    bool IsCloudAhead() const { return Is == Standing::CloudAhead || Is == Standing::Forked; }
    /** Whether one side has what the other lacks, so that both are written with the next save point. */
    bool IsAnySideLacking() const;
    /** The device had a copy that can no longer be used. */
    bool HasDeviceLostIt() const;
};

/** Models that are taken from the same side: the player's progress, never a mixture of two, or a single other one. */
using CopyGroup = std::vector<Copies>;

/** A file with nothing in it counts as none. */
bool IsBlank(const Bytes& file);
std::string NameInMoment(const ModelMetadata& write);

Copies::Standing Compare(const Copies& copies);

/** Stands in for a moment that is lost: the backup knows of these files, and the device has older ones, or none. */
Moment NamesInBackup(const CopyGroup& progress, const OrderedMap<std::string, std::string>& files);
/** Marks the strays on the device. False when there are none. */
bool FindStraysOnDevice(CopyGroup& progress, const Moment& moment);
/** Puts the backup's files in the place of the device's copies. */
void TakeBackup(CopyGroup& progress, const OrderedMap<std::string, std::string>& files);

/** The cloud's moment; none when the cloud did not tell it. */
using CloudMoment = std::optional<Moment>;
/**
 * Marks the cloud as withholding the progress when only the cloud can have a journey, and gives nothing but damaged
 * files, or a moment without its files. Next time it may give the right ones, and a new journey must not have taken
 * their place.
 */
void KeepWhatNobodyUnderstands(CopyGroup& progress, const CloudMoment& moment);
/**
 * What another device sends arrives file by file, and its moment last. As long as something may still come, the cloud
 * withholds the progress, unless the player does not wait any longer and can play what there is.
 */
void CheckWhetherAllHasArrived(CopyGroup& progress, const CloudMoment& moment, bool isPlayerWaiting);

/** Whether the cloud has told all, and this build understands it. Else it is left alone. */
bool IsCloudUsable(const CopyGroup& group);

enum class Side { Device, Cloud, /** The player has to say. */ Undecided };
/**
 * The side that has what the other lacks. When both have saved something, it is the one on which the player's journey
 * has gone on, and what was merely looked at on the other gives way. Undecided when it went on both, to different
 * places.
 */
Side Judge(const CopyGroup& group);

/** What becomes of a model when its group is taken from one side. */
struct Decision {
    enum class Found {
        /** The file was whole, or there was none: then the model is as in a new game. */
        Whole,
        FromBackup,
        /** Taken although it is of another save point than the others, for there was no backup. */
        Stray,
        /** Lost or of no use, so the model is as in a new game. */
        Damaged,
        /** The disk does not give it. It is left alone, for the next start may be able to read it. */
        Unreadable,
    };
    Found Was = Found::Whole;
    /** The file that the model is made of; none for one as in a new game. */
    Bytes Taken;
    /** Gives way to the new file, and is kept beside it. */
    Bytes Replaced;
    /** The other side's file: parts that only this one names are left with the next write. */
    Bytes Forgotten;
    /** The taken file goes to the other side as it is. As a new write, it would look as if the player had played on. */
    bool IsCopyDue = false;
    /** Written anew, so that the device's files are of one moment again. */
    bool IsWrittenAnew = false;
    /** The model is not as this device has left it. */
    bool IsNews = false;
};
/** `isOfUse` is false once the model has turned out not to understand the file that this takes. */
Decision Decide(const Copies& copies, Side side, bool isDeviceOnly, bool isOfUse = true);

/**
 * Makes `last` what the model's next write has to follow, so that every device sees that it comes after both copies.
 * `taken` is the one that the player goes on from.
 */
void FollowBoth(ModelMetadata& last, const Copies& copies, const ModelMetadata& taken, bool isCloudUsable);

/**
 * Notes in a new write which parts the model has left, and gives those that leave the cloud with it. Another device,
 * which may be without a connection for weeks, can go on with a journey that needs them.
 */
std::set<std::string> LeaveParts(ModelMetadata& write, const std::set<std::string>& before,
                                 const std::set<std::string>& names);

}  // namespace game
