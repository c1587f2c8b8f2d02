#pragma once

#include "framework/files/Protocol.h"
#include "state/files/SaveCopies.h"

/** What the files of the saved game are called, and how they are read from both sides. */
namespace game {

/** These two belong to the player's progress as a whole. The backup stays on the device. */
constexpr auto MOMENT_FILE = "moment", BACKUP_FILE = "kept-moment";

/** The header is the platform's, for the device and the cloud, or ReplicationFileSystem::DEVICE_HEADER. */
std::string SaveUri(const std::string& header, const std::string& name);
std::string HeaderOf(const std::string& uri);
/** The model's file on the device alone. */
std::string DeviceUri(const SavedModel& model);

/**
 * Reads the device's copy and the cloud's, and compares them. Never fails: what cannot be had is told by their states.
 * The token says how long to wait for the cloud.
 */
Task<Copies> ReadCopies(const SavedModel* model, std::string uri, std::shared_ptr<IFileSystem> saves,
                        CancellationToken token);
/** Names of the model's parts that have files of their own. None when nothing is understood. */
std::set<std::string> PartsOf(const SavedModel& model, const Bytes& copy);

/**
 * The first line has the checksum of what follows, so that a wrong bit is seen that leaves the file readable. Older
 * builds pass over it. Who changes a file by hand takes that line out.
 */
Bytes MakeModelFile(const json::value& model);
/**
 * The list has a checksum, so that a single wrong bit does not make whole files look like strays. Older builds read it
 * as one more name.
 */
Bytes MakeMomentFile(const Moment& names);

struct Moments {
    Moment Device;
    CloudMoment Cloud;
    /** The cloud lacks what the device has. */
    bool IsCloudBehind = false;
};
Task<Moments> ReadMoments(std::shared_ptr<IFileSystem> saves, CancellationToken token);
/** The backup's files by name; empty when there is none. */
Task<OrderedMap<std::string, std::string>> ReadBackup(std::shared_ptr<IFileSystem> saves);
/** Reads a part from the device, or from the cloud when another device made it. FileError when it cannot be had. */
Task<Bytes> ReadPartFile(std::shared_ptr<IFileSystem> saves, std::string name, CancellationToken token);

/** None when there is no such file. */
Task<Bytes> ReadFromDevice(std::shared_ptr<IFileSystem> saves, std::string uri);
/** Gives other names to files that the disk does not give. */
Task<> PutUnreadableAside(CopyGroup group);

/** The error without what was found in the file: saves know the player's name, and a log is no place for it. */
std::string ReasonOf(const std::exception& error);

}  // namespace game
