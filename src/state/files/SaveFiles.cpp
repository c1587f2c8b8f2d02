#include "state/files/SaveFiles.h"

#include <boost/crc.hpp>

#include "content/PlatformService.h"
#include "engine/core/Format.h"
#include "engine/core/Gzip.h"
#include "engine/core/Loop.h"
#include "engine/core/Time.h"
#include "framework/Debug.h"
#include "state/files/DelayedFileSystem.h"
#include "state/files/ReplicationFileSystem.h"

namespace game {
namespace {

constexpr auto CHANNEL = "FileSystem", CHECKSUM = "checksum";
constexpr std::string_view MODEL_BEGINNING = "{\n  \"Checksum\": ";

std::string ChecksumOf(std::string_view text) {
    boost::crc_32_type checksum;
    checksum.process_bytes(text.data(), text.size());
    return std::to_string(checksum.checksum());
}

/** What stands in a model's file before its other members. */
std::string BeginningFor(std::string_view members) { return std::string(MODEL_BEGINNING) + ChecksumOf(members) + ","; }

/** False when the disk has changed a model's file. Older builds wrote no checksum. */
bool IsAsWritten(std::string_view file) {
    const size_t members = file.find(',') + 1;
    return !file.starts_with(MODEL_BEGINNING) || file.substr(0, members) == BeginningFor(file.substr(members));
}

/** None when there is no such file. */
Task<Bytes> ReadFromCloud(std::shared_ptr<IFileSystem> saves, std::string uri, CancellationToken token) {
    try {
        co_return co_await saves->Read(uri, token, {});
    } catch (const FileMismatchException& mismatch) {
        co_return mismatch.TargetFile;
    }
}

/** FileError when there is none, or it is damaged. */
Task<Bytes> Unpack(Task<Bytes> reading) {
    const Bytes file = co_await reading;
    if (!file) throw FileError("Neither the device nor the cloud gives what is asked for");
    const auto unpacking = RunOnPool([file] { return std::make_shared<const std::string>(Gunzip(*file)); });
    co_return co_await unpacking;
}

/** The moment in the file. Empty when there is no such file, or it is of no use. */
Moment MomentIn(const Bytes& file) {
    try {
        if (IsBlank(file)) return {};
        auto names = FromJsonText<Moment>(*file, MOMENT_FILE);
        // Older builds wrote no checksum.
        const std::string checksum = names.Contains(CHECKSUM) ? names.At(CHECKSUM) : ChecksumOf(ToJson(names));
        names.Remove(CHECKSUM);
        if (ChecksumOf(ToJson(names)) == checksum) return names;
        Debug::LogWarning("The list of what belongs together is damaged", CHANNEL);
    } catch (const JsonError& error) {
        Debug::LogWarning(ReasonOf(error), CHANNEL);
    }
    return {};
}

/** Asks the cloud for the parts that its copy names: some may have been lost on the way. */
Task<> FindCloudParts(Copies* copies, std::string header, CancellationToken token) {
    copies->CloudParts = PartsOf(*copies->Model, copies->Cloud.File);
    const auto clouds = Locator::GetAll<DelayedFileSystem>();
    if (copies->CloudParts.empty() || clouds.empty()) co_return;
    for (const std::string& name : std::set(copies->CloudParts)) {
        const Task<bool> asking = clouds.front()->Exists(SaveUri(header, name), token);
        co_await asking.End();
        if (asking.Failed() || asking.Result()) continue;
        copies->CloudParts.erase(name);
        const Task<bool> looking = copies->Storage->Exists(SaveUri(ReplicationFileSystem::DEVICE_HEADER, name), {});
        co_await looking.End();
        if (!looking.Failed() && looking.Result()) copies->MissingCloudParts.insert(name);
    }
}

}  // namespace

std::string SaveUri(const std::string& header, const std::string& name) { return header + name + ".save"; }

std::string HeaderOf(const std::string& uri) { return uri.substr(0, uri.find("://") + 3); }

std::string DeviceUri(const SavedModel& model) {
    const auto header = model.Options.IsDebugSave
                            ? "localJson://" + (GetDirectories().Persistent / "debug" / "").string()
                            : std::string(ReplicationFileSystem::DEVICE_HEADER);
    return SaveUri(header, model.FileName);
}

Task<Copies> ReadCopies(const SavedModel* model, std::string uri, std::shared_ptr<IFileSystem> saves,
                        CancellationToken token) {
    Copies copies{.Model = model, .Storage = saves};
    Bytes device, cloud;
    bool exists = false;
    try {
        exists = co_await saves->Exists(uri, token);
        if (exists) device = cloud = co_await saves->Read(uri, token, {});
    } catch (const OperationCancelled&) {
    } catch (const FileMismatchException& mismatch) {
        device = mismatch.ExpectedFile;
        cloud = mismatch.TargetFile;
        if (!mismatch.IsTargetKnown) {
            copies.InCloud = device ? Copies::CloudState::Silent : Copies::CloudState::Withheld;
        }
    } catch (const std::exception& error) {
        Debug::LogException("Failed to load " + uri, CHANNEL, error);
        if (exists) {
            copies.OnDevice = Copies::DeviceState::Unreadable;
        } else {
            copies.InCloud = Copies::CloudState::Silent;
        }
    }
    copies.Device = Copy(*model, device);
    copies.Cloud = cloud == device ? copies.Device : Copy(*model, cloud);
    if (copies.Device.Is == Copy::State::Whole && !IsAsWritten(*device)) {
        Debug::LogWarning("The file is not as it was written, so a whole copy goes first: " + uri, CHANNEL);
        copies.Device.Is = Copy::State::Damaged;
        copies.Device.Write = {};
    }
    // Whoever goes back to an older build for a day finds the journey as the newer one has left it.
    if (model->Options.IsProgress && copies.Device.Is == Copy::State::OfNewerBuild) {
        copies.OnDevice = Copies::DeviceState::Unreadable;
    }
    copies.Is = Compare(copies);
    if (!IsBlank(cloud)) co_await FindCloudParts(&copies, HeaderOf(uri), token);
    co_return copies;
}

std::set<std::string> PartsOf(const SavedModel& model, const Bytes& copy) {
    try {
        if (!IsBlank(copy)) return model.PartsOf(*copy);
    } catch (const std::exception&) {
        // Taking the copy will fail, too, and tell why.
    }
    return {};
}

Bytes MakeModelFile(const json::value& model) {
    const std::string members = ToJson(model, JsonStyle::Indented).substr(1);
    return std::make_shared<std::string>(BeginningFor(members) + members);
}

Bytes MakeMomentFile(const Moment& names) {
    Moment file = names;
    file.Set(CHECKSUM, ChecksumOf(ToJson(names)));
    return std::make_shared<std::string>(ToJson(file));
}

Task<Moments> ReadMoments(std::shared_ptr<IFileSystem> saves, CancellationToken token) {
    const std::string uri = SaveUri(Locator::Get<IPlatformService>()->GetSavesProtocol(), MOMENT_FILE);
    Bytes device, cloud;
    bool isCloudKnown = true, isCloudBehind = false;
    try {
        // Read without asking Exists: the cloud's list of files may be an old one.
        device = cloud = co_await saves->Read(uri, token, {});
    } catch (const FileNotFound&) {
    } catch (const FileMismatchException& mismatch) {
        device = mismatch.ExpectedFile;
        cloud = mismatch.TargetFile;
        isCloudKnown = mismatch.IsTargetKnown;
        isCloudBehind = isCloudKnown && !(cloud && cloud->empty());
    } catch (const std::exception& error) {
        Debug::LogWarning("Whether the saves are of one moment is not known. " + ReasonOf(error), CHANNEL);
        isCloudKnown = false;
    }
    co_return Moments{MomentIn(device), isCloudKnown ? CloudMoment(MomentIn(cloud)) : std::nullopt, isCloudBehind};
}

Task<OrderedMap<std::string, std::string>> ReadBackup(std::shared_ptr<IFileSystem> saves) {
    try {
        const Bytes backup = co_await ReadFromDevice(saves, SaveUri(ReplicationFileSystem::DEVICE_HEADER, BACKUP_FILE));
        if (backup) co_return FromJsonText<OrderedMap<std::string, std::string>>(Gunzip(*backup), BACKUP_FILE);
    } catch (const std::exception& error) {
        Debug::LogWarning("There is no earlier moment to go back to. " + ReasonOf(error), CHANNEL);
    }
    co_return {};
}

Task<Bytes> ReadPartFile(std::shared_ptr<IFileSystem> saves, std::string name, CancellationToken token) {
    const auto onDevice = Unpack(ReadFromDevice(saves, SaveUri(ReplicationFileSystem::DEVICE_HEADER, name)));
    co_await onDevice.End();
    if (!onDevice.Failed()) co_return onDevice.Result();
    const std::string uri = SaveUri(Locator::Get<IPlatformService>()->GetSavesProtocol(), name);
    co_return co_await Unpack(ReadFromCloud(saves, uri, token));
}

Task<Bytes> ReadFromDevice(std::shared_ptr<IFileSystem> saves, std::string uri) {
    try {
        co_return co_await saves->Read(uri, {}, {});
    } catch (const FileMismatchException& mismatch) {
        co_return mismatch.ExpectedFile;
    } catch (const FileNotFound&) {
    }
    co_return nullptr;
}

Task<> PutUnreadableAside(CopyGroup group) {
    const std::string end = Format(".unread-{0}", std::chrono::system_clock::to_time_t(Time::Date()));
    for (const Copies& copies : group) {
        if (copies.IsReadable()) continue;
        const std::string uri = DeviceUri(*copies.Model);
        const Task<> renaming = copies.Storage->Rename(uri, uri + end, {});
        co_await renaming.End();
        if (renaming.Failed()) Debug::LogError("It cannot be put aside either: " + uri, CHANNEL);
    }
}

std::string ReasonOf(const std::exception& error) {
    const std::string text = error.what();
    return text.substr(0, text.find(", found "));
}

}  // namespace game
