#include "state/files/SavePoints.h"

#include <thread>

#include "content/PlatformService.h"
#include "engine/core/Format.h"
#include "engine/core/Gzip.h"
#include "engine/core/MustFinish.h"
#include "engine/core/Time.h"
#include "engine/device/Device.h"
#include "framework/files/LocalFileSystem.h"
#include "state/files/DelayedFileSystem.h"
#include "state/files/ReplicationFileSystem.h"
#include "state/models/ProgressModel.h"
#include "state/models/ProgressSnapshotsModel.h"

namespace game {
namespace {

constexpr auto CHANNEL = "FileSystem";
/** Between two looks for a cloud that could not be reached. */
constexpr double LOOK_SECONDS = 60;
/** What a player can lose to a damaged disk. */
constexpr double KEEP_SECONDS = 600;
/** The rest of a moment that another device has begun to send comes within this time, or never: it may be broken. */
constexpr int64_t SENDING_SECONDS = 24 * 3600;
/** So often the player can only try again. */
constexpr int PATIENCE = 2;
/** The game in another window may be writing just now. Then its files are of one moment a little later. */
constexpr int MOST_LOOKS = 4;
constexpr auto TIME_TO_WRITE = std::chrono::milliseconds(100);
/** The first is also in the cloud. */
constexpr auto MOMENT = "moment", KEPT_MOMENT = "kept-moment";

bool IsBlank(const Bytes& file) {
    return !file || file->find_first_not_of(" \t\r\n") == std::string::npos || *file == "null";
}

struct ModelRequestsToSave {
    /** Models as JSON, the oldest first. */
    std::vector<std::string> RequestsToSaveQueue;
};
BOOST_DESCRIBE_STRUCT(ModelRequestsToSave, (), (RequestsToSaveQueue))

/** Without what was found in the file: saves know the player's name, and a log is no place for it. */
std::string ReasonOf(const std::exception& error) {
    const std::string text = error.what();
    return text.substr(0, text.find(", found "));
}

/** The same file where the cloud does not see it. */
std::string DeviceUri(const SavedModel& model) {
    const std::string name = model.FileName + ".save";
    return model.Options.IsDebugSave ? "localJson://" + (GetDirectories().Persistent / "debug" / name).string()
                                     : ReplicationFileSystem::DEVICE_HEADER + name;
}

std::string PartUri(const std::string& header, const std::string& name) { return header + name + ".save"; }
std::string HeaderOf(const std::string& uri) { return uri.substr(0, uri.find("://") + 3); }

/** None when a copy names no parts, or nothing that is understood. */
std::set<std::string> PartsOf(const SavedModel& model, const Bytes& copy) {
    try {
        if (!IsBlank(copy)) return model.PartsOf(*copy);
    } catch (const std::exception&) {
        // Whoever takes the copy finds out.
    }
    return {};
}

/** None when there is no such file. */
Task<Bytes> ReadFromDevice(std::shared_ptr<IFileSystem> saves, std::string uri) {
    try {
        co_return co_await saves->Read(uri, {}, {});
    } catch (const FileMismatchException& mismatch) {
        co_return mismatch.ExpectedFile;
    } catch (const FileNotFound&) {
    }
    co_return nullptr;
}

/** Two files that were written equally often are not to be taken for each other. */
std::string NameOf(const ModelMetadata& write) { return Format("{0} {1}", write.Name(), write.StoredTimestamp); }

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

/** None when it does not exist, or is of no use. */
OrderedMap<std::string, std::string> ReadTexts(const Bytes& file) {
    try {
        if (!IsBlank(file)) return FromJsonText<OrderedMap<std::string, std::string>>(*file, MOMENT);
    } catch (const JsonError& error) {
        Debug::LogWarning(ReasonOf(error), CHANNEL);
    }
    return {};
}

/** Where the player is; empty when it is not known. */
std::string ChapterIn(const Bytes& progress) {
    try {
        if (!IsBlank(progress)) return FromJsonText<ProgressModel>(*progress, "progress").CurrentChapterTRN;
    } catch (const JsonError&) {
    }
    return {};
}

/** The model as its file holds it. On any thread. */
Bytes MakeFile(const std::string& text, const ModelMetadata& metadata, const std::string& name) {
    json::value document = ParseJson(text, name);
    document.as_object()["Metadata"] = ParseJson(ToJson(metadata), name);
    return std::make_shared<std::string>(ToJson(document, JsonStyle::Indented));
}

}  // namespace

/** One model's part of it. */
class SavePoints::ModelFile : public IModelFile {
  public:
    ModelFile(std::shared_ptr<SavePoints> points, Entry* entry) : points_(std::move(points)), entry_(entry) {}

    Task<> LoadModel(CancellationToken token) override { return points_->LoadEntry(entry_, token); }
    Task<> SaveModel(CancellationToken token) override { return points_->Save(token); }
    Task<> DeleteModel(CancellationToken token) override {
        entry_->Model->Reset();
        return points_->Save(token);
    }
    void Clear() override { entry_->LastText.clear(); }

  private:
    const std::shared_ptr<SavePoints> points_;
    Entry* const entry_;
};

SavePoints::SavePoints(std::shared_ptr<DataConflictResolver> dataConflictResolver)
    : dataConflictResolver_(std::move(dataConflictResolver)), debugSaves_(std::make_shared<LocalFileSystem>()) {
    const std::string saves = Locator::Get<IPlatformService>()->GetSavesProtocol();
    for (const auto& model : SavedModel::All()) {
        entries_.push_back({.Model = model.get(),
                            .Uri = model->Options.IsDebugSave ? DeviceUri(*model) : saves + model->FileName + ".save"});
    }
}

void SavePoints::RegisterHandlers(bool isOn) {
    for (auto& entry : entries_) {
        entry.Model->RegisterHandler(isOn ? std::make_shared<ModelFile>(shared_from_this(), &entry) : nullptr);
    }
}

SavePoints::Storage SavePoints::StorageOf(const Entry& entry) const {
    return entry.Model->Options.IsDebugSave ? debugSaves_ : Locator::Get<IFileSystem>("Saves");
}

std::shared_ptr<void> SavePoints::HoldProgress() {
    auto hold = hold_.lock();
    if (!hold) hold_ = hold = std::make_shared<int>();
    return hold;
}

// ---- Loading

Task<> SavePoints::WriteLeftRequests() {
    const auto folder = GetDirectories().Persistent / "save-request";
    std::error_code error;
    if (!std::filesystem::exists(folder, error)) co_return;
    // A coroutine for each: with a `try` in a loop, clang makes code that browsers refuse.
    for (auto& entry : entries_) co_await WriteLeftRequest(&entry, folder);
}

Task<> SavePoints::WriteLeftRequest(Entry* entry, std::filesystem::path folder) {
    const std::string list = (folder / (entry->Model->FileName + "-model-save-request.json")).string();
    try {
        const auto text = ReadFile(list);
        if (!text) co_return;
        const auto requests = FromJsonText<ModelRequestsToSave>(*text, list).RequestsToSaveQueue;
        // Each one replaces those before it.
        const auto latest = std::find_if(requests.rbegin(), requests.rend(), [](auto& request) {
            return request.find_first_not_of(" \t\r\n") != std::string::npos;
        });
        if (latest != requests.rend()) {
            const Storage storage = StorageOf(*entry);
            Change change{entry->Uri, *latest, entry->Model->Check(*latest), nullptr};
            const Bytes before = co_await ReadFromDevice(storage, entry->Uri);
            change.Metadata.Touch(IsBlank(before) ? ModelMetadata() : entry->Model->Check(*before));
            co_await WriteBatch(std::make_shared<const Batch>(Batch{storage, {{entry, std::move(change)}}}));
            // It is of its own moment.
            co_await storage->Delete(PartUri(ReplicationFileSystem::DEVICE_HEADER, MOMENT), {}).End();
        }
        std::filesystem::remove(list);
    } catch (const std::exception& failure) {
        Debug::LogError("What an earlier run had still to save cannot be had. " + ReasonOf(failure), CHANNEL);
        std::error_code error;
        std::filesystem::rename(list, list + ".unread", error);
    }
}

Task<> SavePoints::Load(CancellationToken token) {
    co_await WriteLeftRequests();
    // The files are still to hold what was saved last, and then nothing more until all is loaded.
    co_await Finish(lastPoint_);
    for (auto& entry : entries_) entry.LoadedFrom = nullptr;
    std::vector<Group> groups;
    bool isWaiting = true;
    for (int questions = 0, looks = 1;;) {
        const Task<Moments> naming = ReadMoments(Locator::Get<IFileSystem>("Saves"));
        groups = co_await ReadGroups(token);
        if (token.IsCancelled()) co_return;
        Group& progress = groups.front();
        const Moments names = co_await Task(naming);
        if (IsTornOnDevice(progress, names.Device) && looks++ < MOST_LOOKS) {
            // Not by this game's clock, which may run as fast as it can.
            const auto waiting = RunOnPool([] { std::this_thread::sleep_for(TIME_TO_WRITE); });
            co_await waiting;
            continue;
        }
        co_await CheckMoments(&progress, names, isWaiting);
        isMomentDue_ = names.IsCloudBehind;
        // Somebody else may play by now.
        if (!IsStillAt(progress)) continue;
        // The device's journey is a whole one without the cloud, too.
        const bool isCloudNeeded =
            isWaiting && std::ranges::all_of(progress, [](const Copies& copies) { return IsBlank(copies.Device); });
        const auto isOutOfReach = [=](const Copies& copies) {
            return !copies.IsReadable || (copies.IsWithheld && isCloudNeeded);
        };
        if (std::ranges::none_of(progress, isOutOfReach)) break;
        isWaiting = co_await dataConflictResolver_->AskToTryAgain(++questions > PATIENCE, token);
        if (!isWaiting) co_await PutAside(progress);
        // Asked in the same moment, the cloud would say the same.
        co_await WaitFrame(token);
    }
    nextLook_.reset();
    nextKeep_ = 0;
    for (const Group& group : groups) Choose(group);
    const bool wasAsked = dataConflictResolver_->IsDataConflictRequired();
    co_await dataConflictResolver_->ResolveDataConflicts(token);
    if (token.IsCancelled()) co_return;
    GiveUpBrokenMoment();
    const auto isKept = [](const Entry& entry) { return entry.IsKept; };
    if (std::ranges::any_of(entries_, isKept)) {
        OnSaveFailed.Notify(SaveFailure::WentBack, "A part of the saved game was damaged");
    }
    for (const auto& entry : entries_) entry.Model->Loaded();
    if (wasAsked || Locator::Get<Store>()->HasDirtyModels) co_await Save(token);
}

Task<> SavePoints::LoadEntry(Entry* entry, CancellationToken token) {
    if (entry->LoadedFrom == StorageOf(*entry) && !entry->LastText.empty()) {
        entry->Model->Overwrite(entry->LastText);
        co_return;
    }
    co_await Finish(lastPoint_);
    const Group group{co_await ReadCopies(entry, token)};
    if (!token.IsCancelled() && IsStillAt(group)) Choose(group);
}

Task<std::vector<SavePoints::Group>> SavePoints::ReadGroups(CancellationToken token) {
    std::vector<Task<Copies>> reads;
    for (auto& entry : entries_) reads.push_back(ReadCopies(&entry, token));
    std::vector<Group> groups(1);
    for (const auto& read : reads) {
        Copies copies = co_await Task(read);
        (copies.Of->Model->Options.IsProgress ? groups.front() : groups.emplace_back()).push_back(std::move(copies));
    }
    co_return groups;
}

Task<SavePoints::Copies> SavePoints::ReadCopies(Entry* entry, CancellationToken token) {
    Copies copies{.Of = entry, .From = StorageOf(*entry)};
    bool exists = false;
    try {
        exists = co_await copies.From->Exists(entry->Uri, token);
        if (exists) copies.Device = copies.Cloud = co_await copies.From->Read(entry->Uri, token, {});
    } catch (const OperationCancelled&) {
    } catch (const FileMismatchException& mismatch) {
        copies.Device = mismatch.ExpectedFile;
        copies.Cloud = mismatch.TargetFile;
        copies.IsCloudKnown = mismatch.IsTargetKnown;
        copies.IsWithheld = !copies.Device && !copies.IsCloudKnown;
    } catch (const std::exception& error) {
        Debug::LogException("Failed to load " + entry->Uri, CHANNEL, error);
        copies.IsCloudKnown = exists;
        copies.IsReadable = !exists;
    }
    if (copies.IsReadable) Compare(copies);
    if (!IsBlank(copies.Cloud)) co_await FindCloudParts(&copies);
    co_return copies;
}

Task<> SavePoints::FindCloudParts(Copies* copies) {
    copies->CloudParts = PartsOf(*copies->Of->Model, copies->Cloud);
    const auto clouds = Locator::GetAll<DelayedFileSystem>();
    if (copies->CloudParts.empty() || clouds.empty()) co_return;
    for (const std::string& name : std::set(copies->CloudParts)) {
        const Task<bool> asking = clouds.front()->Exists(PartUri(HeaderOf(copies->Of->Uri), name), {});
        co_await asking.End();
        if (asking.Failed() || asking.Result()) continue;
        copies->CloudParts.erase(name);
        const Task<bool> looking = copies->From->Exists(PartUri(ReplicationFileSystem::DEVICE_HEADER, name), {});
        co_await looking.End();
        copies->IsPartDue |= !looking.Failed() && looking.Result();
    }
}

Task<SavePoints::Moments> SavePoints::ReadMoments(Storage saves) {
    const std::string uri = PartUri(Locator::Get<IPlatformService>()->GetSavesProtocol(), MOMENT);
    Bytes device, cloud;
    bool isCloudKnown = true, isCloudBehind = false;
    try {
        const bool exists = co_await saves->Exists(uri, {});
        if (exists) device = cloud = co_await saves->Read(uri, {}, {});
    } catch (const FileMismatchException& mismatch) {
        device = mismatch.ExpectedFile;
        cloud = mismatch.TargetFile;
        isCloudKnown = mismatch.IsTargetKnown;
        isCloudBehind = isCloudKnown && !(cloud && cloud->empty());
    } catch (const std::exception& error) {
        Debug::LogWarning("Whether the saves are of one moment is not known. " + ReasonOf(error), CHANNEL);
        isCloudKnown = false;
    }
    co_return Moments{ReadTexts(device), ReadTexts(cloud), isCloudKnown, isCloudBehind};
}

Task<> SavePoints::CheckMoments(Group* progress, Moments names, bool isWaiting) {
    if (!std::ranges::all_of(*progress, &Copies::IsReadable)) co_return;
    if (IsTornOnDevice(*progress, names.Device)) co_await TakeKeptMoment(progress);
    // What this device has sent, or would not take, matters to nobody.
    if (!std::ranges::any_of(*progress, &Copies::IsCloudAhead) || !IsCloudUsable(*progress)) co_return;
    bool isTorn = FindTorn(*progress, &Copies::Cloud, &Copies::IsCloudTorn, names.Cloud);
    // The names come last. Without any, who knows what else is still to come?
    const bool isNameless = names.Cloud.IsEmpty() && std::ranges::any_of(*progress, [](const Copies& copies) {
                                return copies.CloudWrite.IsOfMoment;
                            });
    for (Copies& copies : *progress) copies.IsCloudTorn |= isNameless;
    isTorn |= isNameless;
    int64_t latest = 0;
    for (const Copies& copies : *progress) latest = std::max(latest, copies.CloudWrite.StoredTimestamp);
    const bool isComing = std::chrono::system_clock::to_time_t(Time::Date()) < latest + SENDING_SECONDS;
    const bool isOutOfReach = !names.IsCloudKnown || (isTorn && isComing);
    // What broke off the first time it was sent is no journey, however much of it has come.
    const bool isStump = std::ranges::any_of(*progress, [](const Copies& copies) {
        return copies.IsCloudTorn && !copies.Cloud && copies.Of->Model->FileName == "progress";
    });
    const bool isLeftAlone = isOutOfReach && (isWaiting || isNameless || isStump);
    if (!isLeftAlone && !isStump) co_return;
    Debug::LogWarning("The cloud gives only a part of what another device has saved last", CHANNEL);
    for (Copies& copies : *progress) {
        copies.IsCloudKnown = !isLeftAlone;
        copies.IsWithheld = isLeftAlone;
        copies.IsCloudAhead &= isLeftAlone;
    }
}

bool SavePoints::IsTornOnDevice(Group& progress, const Moment& names) {
    return std::ranges::all_of(progress, &Copies::IsReadable) &&
           FindTorn(progress, &Copies::Device, &Copies::IsDeviceTorn, names);
}

bool SavePoints::FindTorn(Group& group, Bytes Copies::*side, bool Copies::*isTorn, const Moment& names) {
    bool isAnyTorn = false;
    /** A newer one, or an older one that knows no moments and has played on. */
    bool isOfOtherBuild = false;
    for (Copies& copies : group) {
        const SavedModel& model = *copies.Of->Model;
        const std::string* const name = names.Find(model.FileName);
        const Bytes& copy = copies.*side;
        try {
            const ModelMetadata write = IsBlank(copy) ? ModelMetadata() : model.Check(*copy);
            copies.*isTorn = name && *name != NameOf(write);
            isOfOtherBuild |= copies.*isTorn && write.WriteCount > 0 && !write.IsOfMoment;
        } catch (const NewerModelError&) {
            isOfOtherBuild = true;
        } catch (const JsonError&) {
            copies.*isTorn = true;
        }
        isAnyTorn |= copies.*isTorn;
    }
    if (!isOfOtherBuild) return isAnyTorn;
    for (Copies& copies : group) copies.*isTorn = false;
    return false;
}

Task<> SavePoints::TakeKeptMoment(Group* progress) {
    OrderedMap<std::string, std::string> files;
    try {
        const Bytes kept =
            co_await ReadFromDevice(progress->front().From, PartUri(ReplicationFileSystem::DEVICE_HEADER, KEPT_MOMENT));
        if (kept) files = FromJsonText<OrderedMap<std::string, std::string>>(Gunzip(*kept), KEPT_MOMENT);
    } catch (const std::exception& error) {
        Debug::LogWarning("There is no earlier moment to go back to. " + ReasonOf(error), CHANNEL);
    }
    if (files.IsEmpty()) co_return;
    Debug::LogWarning("The saved game is damaged, and goes back to an earlier moment", CHANNEL);
    for (Copies& copies : *progress) {
        Copies kept{.Of = copies.Of, .From = copies.From, .Cloud = copies.Cloud, .IsCloudKnown = copies.IsCloudKnown};
        kept.IsKept = true;
        if (const auto* const file = files.Find(copies.Of->Model->FileName)) {
            kept.Device = std::make_shared<std::string>(*file);
        }
        if (copies.IsDeviceTorn && !IsBlank(copies.Device)) kept.Unread = copies.Device;
        Compare(kept);
        copies = std::move(kept);
    }
}

Task<> SavePoints::PutAside(Group progress) {
    const std::string end = Format(".unread-{0}", std::chrono::system_clock::to_time_t(Time::Date()));
    for (const Copies& copies : progress) {
        if (copies.IsReadable) continue;
        const std::string uri = DeviceUri(*copies.Of->Model);
        const Task<> renaming = copies.From->Rename(uri, uri + end, {});
        co_await renaming.End();
        if (renaming.Failed()) Debug::LogError("It cannot be put aside either: " + uri, CHANNEL);
    }
}

bool SavePoints::IsStillAt(const Group& group) const {
    return std::ranges::all_of(group, [this](const Copies& copies) { return copies.From == StorageOf(*copies.Of); });
}

void SavePoints::Compare(Copies& copies) {
    const SavedModel& model = *copies.Of->Model;
    const bool isOnDevice = !IsBlank(copies.Device), isInCloud = !IsBlank(copies.Cloud);
    if (copies.Device == copies.Cloud || IsWithoutCloud(copies) || (!isOnDevice && !isInCloud)) return;
    const auto check = [&](const Bytes& copy) -> std::optional<ModelMetadata> {
        try {
            return model.Check(*copy);
        } catch (const NewerModelError&) {
            copies.IsOfNewerBuild = true;
        } catch (const JsonError&) {
        }
        return std::nullopt;
    };
    const auto device = isOnDevice ? check(copies.Device) : std::nullopt;
    const auto cloud = isInCloud ? check(copies.Cloud) : std::nullopt;
    copies.DeviceWrite = device.value_or(ModelMetadata());
    copies.CloudWrite = cloud.value_or(ModelMetadata());
    if (!device || !cloud) {
        // Whoever took a journey without this model has it as in a new game.
        const auto hasBegun = [&](const Bytes& copy) { return model.ContentOf(*copy) != model.NewContent(); };
        copies.IsDeviceAhead = device && hasBegun(copies.Device);
        copies.IsCloudAhead = cloud && hasBegun(copies.Cloud);
        copies.IsNew = (device ? !isInCloud : cloud && !isOnDevice) && !copies.IsDeviceAhead && !copies.IsCloudAhead;
        copies.IsDeviceDamaged = cloud && (isOnDevice || cloud->DeviceId == DeviceId());
    } else if (model.ContentOf(*copies.Device) != model.ContentOf(*copies.Cloud)) {
        // A device that is behind itself has an old copy of its folder, which somebody may have wanted.
        const bool isOldCopy = device->DeviceId == DeviceId() && device->DeviceId == cloud->DeviceId && !copies.IsKept;
        copies.IsDeviceAhead =
            (isOldCopy || !cloud->IsAfter(*device)) && (device->WriteCount > 0 || cloud->WriteCount == 0);
        copies.IsCloudAhead = cloud->WriteCount > 0 && !device->IsAfter(*cloud);
    } else {
        copies.AreAlike = cloud->IsOfMoment;
    }
}

bool SavePoints::IsCloudUsable(const Group& group) {
    return std::ranges::all_of(
        group, [](const Copies& copies) { return copies.IsCloudKnown && !copies.IsOfNewerBuild && copies.IsReadable; });
}

SavePoints::Side SavePoints::Judge(const Group& group) {
    const bool isDeviceAhead = std::ranges::any_of(group, &Copies::IsDeviceAhead);
    const bool isCloudAhead = std::ranges::any_of(group, &Copies::IsCloudAhead);
    if (!IsCloudUsable(group) || !isCloudAhead) return Side::Device;
    if (!isDeviceAhead) return Side::Cloud;
    if (!group.front().Of->Model->Options.IsProgress) {
        // Nobody wants to be asked about settings, or about which device was started last.
        const Copies& copies = group.front();
        return copies.DeviceWrite.StoredTimestamp >= copies.CloudWrite.StoredTimestamp ? Side::Device : Side::Cloud;
    }
    const auto hasForked = [](const Copies& copies) { return copies.IsDeviceAhead && copies.IsCloudAhead; };
    if (std::ranges::any_of(group, hasForked) || std::ranges::none_of(group, &Copies::IsDeviceDamaged)) {
        return Side::Undecided;
    }
    // What the device has lost is in the cloud, a little older, and mostly with all that belongs to it.
    const auto isMissing = [](const Copies& copies) { return copies.IsDeviceAhead && !copies.Cloud; };
    return std::ranges::any_of(group, isMissing) ? Side::Device : Side::Cloud;
}

void SavePoints::Choose(const Group& group) {
    const Side side = Judge(group);
    for (const Copies& copies : group) copies.Of->IsDeviceOnly = !IsCloudUsable(group);
    for (const Copies& copies : group) {
        if (side == Side::Undecided && copies.Of->Model->FileName == "progress") {
            dataConflictResolver_->SetChapters(ChapterIn(copies.Device), ChapterIn(copies.Cloud));
        }
        if (side != Side::Undecided || (!copies.IsDeviceAhead && !copies.IsCloudAhead)) {
            Put(copies, side);
        } else {
            dataConflictResolver_->Add(
                copies.DeviceWrite, copies.CloudWrite, [=, this] { Put(copies, Side::Device); },
                [=, this] { Put(copies, Side::Cloud); });
        }
    }
    // One that a newer build wrote keeps the others from the cloud as well.
    const bool isDeviceOnly = std::ranges::any_of(group, [](auto& copies) { return copies.Of->IsDeviceOnly; });
    for (const Copies& copies : group) copies.Of->IsDeviceOnly = isDeviceOnly;
    if (!std::ranges::all_of(group, &Copies::IsCloudKnown)) nextLook_ = Time::Now() + LOOK_SECONDS;
}

void SavePoints::Put(const Copies& copies, Side side) {
    Entry& entry = *copies.Of;
    entry.Unread = copies.IsDeviceDamaged ? copies.Device : copies.Unread;
    entry.IsOutOfReach = !copies.IsReadable;
    if (entry.IsOutOfReach) {
        // The next start may be luckier, so nothing is written over it until then.
        entry.LoadedFrom = nullptr;
        entry.Model->Reset();
        return;
    }
    // Of two that are alike, the cloud's is the one that other devices go on from.
    const bool isFromCloud = side == Side::Cloud || (copies.AreAlike && !entry.IsDeviceOnly && !copies.IsKept);
    const Bytes& copy = isFromCloud ? copies.Cloud : copies.Device;
    const bool isTaken = !IsBlank(copy) && Take(entry, copies.From, copy);
    if (!isTaken) Reset(entry, copies.From);
    const bool isTorn = side == Side::Cloud ? copies.IsCloudTorn : copies.IsDeviceTorn;
    entry.IsDamaged = !isTaken && (isTorn || !IsBlank(copy));
    entry.IsStrange = isTaken && isTorn;
    entry.IsKept = isTaken && side != Side::Cloud && copies.IsKept;
    // What nobody could take may name parts, and keeps them.
    entry.Parts = entry.Model->PartNames();
    const bool isLacking = side == Side::Cloud && IsBlank(copy);
    if ((isTaken || isLacking) && copies.Device != copies.Cloud) {
        entry.Parts.merge(PartsOf(*entry.Model, side == Side::Cloud ? copies.Device : copies.Cloud));
    }
    if (isTaken && side == Side::Cloud && copies.IsCloudAhead) Locator::Get<Store>()->HasDirtyModels = true;
    FollowCloud(copies);
    // No new write: whoever only looks has not played on, and is not asked later which journey it is to be.
    const bool isCopy = !isTorn && (copies.Device == copies.Cloud ? copies.IsPartDue : isFromCloud);
    entry.IsCopyDue = isCopy && (isLacking || (isTaken && entry.LastMetadata.IsOfMoment));
    if (entry.IsCopyDue) entry.LastText = entry.Model->ToJson();
    if (!copies.IsKept && !isTorn) return;
    // The device's files are to be of one moment again.
    entry.LastText.clear();
    Locator::Get<Store>()->HasDirtyModels = true;
}

void SavePoints::FollowCloud(const Copies& copies) {
    Entry& entry = *copies.Of;
    ModelMetadata& last = entry.LastWrite;
    const ModelMetadata cloud = copies.Device == copies.Cloud ? last : copies.CloudWrite;
    for (const ModelMetadata& write : {copies.DeviceWrite, cloud}) {
        last.WriteCount = std::max(last.WriteCount, write.WriteCount);
        last.StoredTimestamp = std::max(last.StoredTimestamp, write.StoredTimestamp);
    }
    const ModelMetadata& taken = entry.LastMetadata;
    if (!taken.DeviceId.empty() && taken.DeviceId != DeviceId()) last.Follows = taken.Name();
    // What was not to be had as a whole is not known here, and must not be replaced unasked later.
    const bool isKnown = !entry.IsDeviceOnly && !cloud.DeviceId.empty();
    if (isKnown && cloud.DeviceId != DeviceId()) last.Follows = cloud.Name();
    const bool isSame = copies.Device == copies.Cloud || IsWithoutCloud(copies) || copies.IsNew;
    entry.CloudParts = IsWithoutCloud(copies) ? entry.Parts : copies.CloudParts;
    // Both get it with the next save point.
    if ((!isSame || copies.IsPartDue) && !entry.IsDeviceOnly) entry.LastText.clear();
}

void SavePoints::GiveUpBrokenMoment() {
    const bool isBroken = std::ranges::any_of(entries_, [](const Entry& entry) {
        return (entry.IsDamaged || entry.IsStrange) && entry.Model->Options.IsInSnapshots;
    });
    if (!isBroken || Model<ProgressSnapshotsModel>().Snapshots.IsEmpty()) return;
    for (auto& entry : entries_) {
        if (entry.Model->FileName != "game-state" || entry.IsDamaged) continue;
        entry.Unread = std::make_shared<std::string>(entry.Model->ToJson());
        entry.Model->Reset();
    }
}

Task<> SavePoints::LookForCloud() {
    nextLook_ = Time::Now() + LOOK_SECONDS;
    co_await Finish(lastPoint_);
    // The others are not worth a question before one is answered.
    const Copies first = co_await ReadCopies(&entries_.front(), {});
    if (!first.IsCloudKnown) co_return;
    const auto groups = co_await ReadGroups({});
    const auto isKnown = [](const Group& group) { return std::ranges::all_of(group, &Copies::IsCloudKnown); };
    if (!std::ranges::all_of(groups, isKnown)) co_return;
    nextLook_.reset();
    for (const Group& group : groups) {
        const auto isLoaded = [](const Copies& copies) { return copies.Of->LoadedFrom == copies.From; };
        if (!IsStillAt(group) || !std::ranges::all_of(group, isLoaded)) continue;
        // What another device has done meanwhile stays there, and the next start settles it.
        const bool isDeviceOnly = !IsCloudUsable(group) || Judge(group) != Side::Device;
        for (const Copies& copies : group) {
            copies.Of->IsDeviceOnly = isDeviceOnly;
            if (!isDeviceOnly) FollowCloud(copies);
        }
        isMomentDue_ |= !isDeviceOnly;
    }
    co_await Save({});
}

bool SavePoints::Take(Entry& entry, const Storage& from, const Bytes& copy) {
    try {
        entry.Model->Overwrite(*copy);
    } catch (const std::exception& error) {
        if (dynamic_cast<const NewerModelError*>(&error)) entry.IsDeviceOnly = true;
        Debug::LogError("Failed to load " + entry.Uri + ". It will be kept beside the new one. " + ReasonOf(error),
                        CHANNEL);
        entry.Unread = copy;
        return false;
    }
    entry.LoadedFrom = from;
    entry.LastText = entry.Model->ToJson();
    entry.LastDigest.clear();
    entry.LastWrite = entry.LastMetadata = entry.Model->Metadata();
    return true;
}

void SavePoints::Reset(Entry& entry, const Storage& storage) {
    entry.Model->Reset();
    entry.LoadedFrom = storage;
    entry.LastWrite = entry.LastMetadata = {};
    // A game that has not begun is no reason for a file, which another device could take for the newest one.
    entry.LastText = entry.Model->ToJson();
    entry.LastDigest.clear();
}

// ---- Saving

Task<> SavePoints::Save(CancellationToken) {
    if (nextLook_ && Time::Now() >= *nextLook_) LookForCloud().Forget();
    TakeModels();
    if (!waiting_.empty()) ++lastPoint_;
    return Finish(lastPoint_);
}

Task<> SavePoints::Finish(int64_t point) {
    while (finishedPoint_ < point) {
        if (writing_.IsDone()) writing_ = WriteWaiting();
        const Task<> writing = writing_;
        co_await writing.End();
    }
}

void SavePoints::TakeModels() {
    try {
        OnSaving.Notify();
    } catch (const std::exception& error) {
        Debug::LogException("A model may be saved as it was before", CHANNEL, error);
    }
    const bool isHeld = !hold_.expired();
    for (auto& entry : entries_) {
        const Storage storage = StorageOf(entry);
        if (entry.LoadedFrom != storage || (isHeld && entry.Model->Options.IsProgress)) continue;
        auto parts = entry.Model->TakeParts();
        std::string digest = entry.Model->ToJson(JsonStyle::Digest);
        if (digest == entry.LastDigest && !entry.LastText.empty()) continue;
        entry.LastDigest = std::move(digest);
        std::string text = entry.Model->ToJson();
        const bool isCopy = text == entry.LastText;
        if (isCopy && !entry.IsCopyDue) continue;
        entry.IsCopyDue = false;
        for (auto& [name, part] : parts) newParts_[name] = std::make_shared<std::string>(std::move(part));
        const std::set<std::string> names = entry.Model->PartNames();
        const bool isForDevice = entry.IsDeviceOnly || (isCopy && std::ranges::includes(entry.CloudParts, names));
        Change change{isForDevice ? DeviceUri(*entry.Model) : entry.Uri, text, entry.Model->Metadata(), entry.Unread,
                      names};
        // Those that are about to go must not be missing later.
        if (change.Parts != entry.Parts) nextKeep_ = 0;
        if (!isCopy) {
            change.Metadata.Touch(entry.LastWrite);
            entry.LastWrite = entry.LastMetadata = change.Metadata;
        }
        entry.LastText = std::move(text);
        BatchFor(storage).Changes[&entry] = std::move(change);
    }
    if (!isHeld) NameMoment();
}

void SavePoints::NameMoment() {
    const Storage storage = Locator::Get<IFileSystem>("Saves");
    const auto isOfProgress = [&](const Entry& entry) {
        return entry.Model->Options.IsProgress && entry.LoadedFrom == storage;
    };
    const auto hasChanged = [&](const auto& change) { return isOfProgress(*change.first); };
    const auto first = std::ranges::find_if(entries_, isOfProgress);
    if (first == entries_.end()) return;
    const auto changed = std::ranges::find(waiting_, storage, &Batch::Into);
    if (!isMomentDue_ && (changed == waiting_.end() || std::ranges::none_of(changed->Changes, hasChanged))) return;
    isMomentDue_ = false;
    const bool isKept = Time::Now() >= nextKeep_;
    if (isKept) nextKeep_ = Time::Now() + KEEP_SECONDS;
    Batch& batch = BatchFor(storage);
    batch.MomentUri = PartUri(HeaderOf(first->IsDeviceOnly ? DeviceUri(*first->Model) : first->Uri), MOMENT);
    for (const Entry& entry : entries_) {
        if (!isOfProgress(entry)) continue;
        // Also that there is none: one that comes later belongs to others that have not come.
        batch.Names.Set(entry.Model->FileName, NameOf(entry.LastMetadata));
        if (isKept && entry.LastMetadata.WriteCount > 0)
            batch.Kept[entry.Model->FileName] = {entry.LastText, entry.LastMetadata};
    }
}

SavePoints::Batch& SavePoints::BatchFor(const Storage& storage) {
    for (auto& batch : waiting_) {
        if (batch.Into == storage) return batch;
    }
    return waiting_.emplace_back(Batch{storage, {}});
}

Task<> SavePoints::WriteWaiting() {
    const MustFinish untilWritten;
    // A tap saves twice, when the story goes on and when the next line is there: mostly that is in the same frame.
    co_await WaitPosted();
    const int64_t point = lastPoint_;
    std::string failure;
    auto kind = SaveFailure::CannotWrite;
    for (auto& waiting : std::exchange(waiting_, {})) {
        const auto batch = std::make_shared<const Batch>(std::move(waiting));
        const auto writing = WriteBatch(batch);
        co_await writing.End();
        try {
            writing.Result();
        } catch (const std::exception& error) {
            Debug::LogException("The game could not be saved", CHANNEL, error);
            failure = error.what();
            const bool isAnotherGames = dynamic_cast<const AnotherGameSaves*>(&error);
            kind = isAnotherGames ? SaveFailure::AnotherGameRuns : SaveFailure::CannotWrite;
            // With the next one, unless that has something newer.
            Batch& next = BatchFor(batch->Into);
            next.Changes.insert(batch->Changes.begin(), batch->Changes.end());
            if (next.Names.IsEmpty()) next.Names = batch->Names, next.MomentUri = batch->MomentUri;
            if (!batch->Kept.empty()) nextKeep_ = 0;
        }
    }
    for (const auto& entry : entries_) {
        if (!entry.IsOutOfReach) continue;
        failure = entry.Uri + " cannot be read, so it is not written either";
        kind = SaveFailure::CannotRead;
    }
    finishedPoint_ = point;
    if (!failure.empty() && !std::exchange(hasFailed_, true)) OnSaveFailed.Notify(kind, failure);
    if (failure.empty()) hasFailed_ = false;
}

Task<> SavePoints::WriteParts(Storage into, Entry* entry, std::string header, std::set<std::string> names) {
    const bool isForCloud = header != ReplicationFileSystem::DEVICE_HEADER;
    for (const std::string& name : names) {
        const auto found = newParts_.find(name);
        const Bytes part = found == newParts_.end() ? nullptr : found->second;
        Bytes file;
        if (part) {
            const auto packing = RunOnPool([part] { return std::make_shared<const std::string>(Gzip(*part)); });
            file = co_await packing;
        } else if (isForCloud && entry->LoadedFrom == into && !entry->CloudParts.contains(name)) {
            file = co_await ReadFromDevice(into, PartUri(ReplicationFileSystem::DEVICE_HEADER, name));
        }
        if (!file) continue;
        co_await into->Write(PartUri(header, name), file, {});
        if (isForCloud && entry->LoadedFrom == into) entry->CloudParts.insert(name);
        newParts_.erase(name);
    }
}

Task<> SavePoints::DeleteParts(Storage from, Entry* entry, std::string header, std::set<std::string> named) {
    for (const std::string& name : std::exchange(entry->Parts, named)) {
        // One that was taken again meanwhile is about to be written.
        if (named.contains(name) || newParts_.contains(name)) continue;
        entry->CloudParts.erase(name);
        co_await from->Delete(PartUri(header, name), {}).End();
    }
}

Task<Bytes> SavePoints::ReadPart(std::string name, CancellationToken token) {
    if (const auto found = newParts_.find(name); found != newParts_.end()) co_return found->second;
    const Storage saves = Locator::Get<IFileSystem>("Saves");
    const auto onDevice = Unpack(ReadFromDevice(saves, PartUri(ReplicationFileSystem::DEVICE_HEADER, name)));
    co_await onDevice.End();
    if (!onDevice.Failed()) co_return onDevice.Result();
    const std::string uri = PartUri(Locator::Get<IPlatformService>()->GetSavesProtocol(), name);
    co_return co_await Unpack(ReadFromCloud(saves, uri, token));
}

Task<> SavePoints::WriteBatch(std::shared_ptr<const Batch> batch) {
    for (const auto& [entry, change] : batch->Changes) {
        co_await WriteParts(batch->Into, entry, HeaderOf(change.Uri), change.Parts);
    }
    const auto making = RunOnPool([batch] {
        std::vector<Bytes> files;
        for (const auto& [entry, change] : batch->Changes) {
            files.push_back(MakeFile(change.Text, change.Metadata, entry->Model->FileName));
        }
        OrderedMap<std::string, std::string> kept;
        for (const auto& [name, file] : batch->Kept) kept.Set(name, *MakeFile(file.first, file.second, name));
        if (!kept.IsEmpty()) files.push_back(std::make_shared<std::string>(Gzip(ToJson(kept))));
        return files;
    });
    const auto made = co_await making;
    auto next = made.begin();
    IFileSystem::Files files;
    for (const auto& [entry, change] : batch->Changes) {
        if (change.Unread) {
            files.emplace_back(Format("{0}.unread-{1}", DeviceUri(*entry->Model), change.Metadata.StoredTimestamp),
                               change.Unread);
        }
        files.emplace_back(change.Uri, *next++);
    }
    if (!batch->Names.IsEmpty()) {
        files.emplace_back(batch->MomentUri, std::make_shared<std::string>(ToJson(batch->Names)));
    }
    if (next != made.end()) files.emplace_back(PartUri(ReplicationFileSystem::DEVICE_HEADER, KEPT_MOMENT), *next);
    co_await batch->Into->WriteTogether(std::move(files), {});
    for (const auto& [entry, change] : batch->Changes) {
        if (entry->LoadedFrom != batch->Into) continue;
        if (entry->Unread == change.Unread) entry->Unread = nullptr;
        co_await DeleteParts(batch->Into, entry, HeaderOf(change.Uri), change.Parts);
    }
}

}  // namespace game
