#include "state/files/SaveCopies.h"

#include "engine/core/Format.h"
#include "engine/core/Time.h"
#include "engine/device/Device.h"
#include "framework/Debug.h"
#include "state/models/ProgressModel.h"

namespace game {
namespace {

using Standing = Copies::Standing;

/** The rest of what another device has begun to send comes within this time, or never: it may be broken. */
constexpr int64_t SENDING_SECONDS = 24 * 3600;

/** Without a file, a model is as in a new game: a file that says the same is as good as none. */
bool IsAsInNewGame(const SavedModel& model, const Copy& copy) {
    return copy.Is == Copy::State::Whole && model.ContentOf(*copy.File) == model.NewContent();
}

/** Marks the strays among one side's copies. False when there are none. */
bool FindStrays(CopyGroup& progress, Copy Copies::*side, const Moment& moment) {
    bool isAnyStray = false;
    /** Another build has saved there: a newer one, or an older one that knows no moments and has played on. */
    bool isOfOtherBuild = false;
    for (Copies& copies : progress) {
        Copy& copy = copies.*side;
        const std::string* const name = moment.Find(copies.Model->FileName);
        const bool isMeant = !name || *name == NameInMoment(copy.Write) ||
                             (*name == NameInMoment({}) && IsAsInNewGame(*copies.Model, copy));
        copy.IsStray = copy.Is == Copy::State::Damaged || (copy.Is != Copy::State::OfNewerBuild && !isMeant);
        isAnyStray |= copy.IsStray;
        isOfOtherBuild |= copy.Is == Copy::State::OfNewerBuild;
        isOfOtherBuild |= copy.IsStray && copy.Write.WriteCount > 0 && !copy.Write.IsOfMoment;
    }
    if (!isOfOtherBuild) return isAnyStray;
    for (Copies& copies : progress) (copies.*side).IsStray = false;
    return false;
}

/** Compares a copy with the other side, which has none that can be used. */
Standing CompareWithNone(const SavedModel& model, const Copy& copy, const Copy& none, Standing ahead) {
    if (!IsAsInNewGame(model, copy)) return ahead;
    return none.Is == Copy::State::Missing ? Standing::New : Standing::Unclear;
}

/** A device that is behind what the cloud knows of it has an old folder, perhaps put back on purpose. */
bool IsOldFolder(const Copies& copies) {
    const ModelMetadata &here = copies.Device.Write, &there = copies.Cloud.Write;
    const int64_t* const known = there.ComesAfter.Find(DeviceId());
    const bool isBehindItself = there.DeviceId == DeviceId() || (known && *known > here.WriteCount);
    return here.DeviceId == DeviceId() && isBehindItself && copies.OnDevice != Copies::DeviceState::FromBackup;
}

/** Whether the journey has gone on in one copy since the other side heard of it. */
bool HasGoneOn(const ModelMetadata& here, const ModelMetadata& there) {
    // Older builds name nothing but the last write that they knew.
    return here.Step().WriteCount > 0 && !there.IsAfter(here) && !there.IsAfter(here.Step());
}

}  // namespace

bool IsBlank(const Bytes& file) {
    return !file || file->find_first_not_of(" \t\r\n") == std::string::npos || *file == "null";
}

std::string NameInMoment(const ModelMetadata& write) {
    // The time tells files apart that were written equally often.
    return Format("{0} {1}", write.Name(), write.StoredTimestamp);
}

Copy::Copy(const SavedModel& model, Bytes file) : File(std::move(file)) {
    if (IsBlank(File)) return;
    try {
        Write = model.Check(*File);
        Is = State::Whole;
    } catch (const NewerModelError&) {
        Is = State::OfNewerBuild;
    } catch (const JsonError&) {
        Is = State::Damaged;
    }
}

bool Copies::IsAnySideLacking() const {
    const bool isNothingToGive = Is == Standing::Same || Is == Standing::NoCloud || Is == Standing::New;
    return !isNothingToGive || !MissingCloudParts.empty();
}

bool Copies::HasDeviceLostIt() const {
    if (Cloud.Is != Copy::State::Whole) return false;
    return Device.Is == Copy::State::Damaged ||
           (Device.Is == Copy::State::Missing && Cloud.Write.DeviceId == DeviceId());
}

Standing Compare(const Copies& copies) {
    const SavedModel& model = *copies.Model;
    const Copy &device = copies.Device, &cloud = copies.Cloud;
    if (device.File == cloud.File) return Standing::Same;
    if (cloud.File && cloud.File->empty()) return Standing::NoCloud;
    if (device.Is == Copy::State::OfNewerBuild || cloud.Is == Copy::State::OfNewerBuild) return Standing::OfNewerBuild;
    const bool isOnDevice = device.Is == Copy::State::Whole, isInCloud = cloud.Is == Copy::State::Whole;
    if (!isOnDevice && !isInCloud) return Standing::Unclear;
    if (!isInCloud) return CompareWithNone(model, device, cloud, Standing::DeviceAhead);
    if (!isOnDevice) return CompareWithNone(model, cloud, device, Standing::CloudAhead);
    if (model.ContentOf(*device.File) == model.ContentOf(*cloud.File)) {
        return cloud.Write.IsOfMoment ? Standing::Alike : Standing::Unclear;
    }
    const ModelMetadata &here = device.Write, &there = cloud.Write;
    const bool isDeviceAhead =
        (IsOldFolder(copies) || !there.IsAfter(here)) && (here.WriteCount > 0 || there.WriteCount == 0);
    const bool isCloudAhead = there.WriteCount > 0 && !here.IsAfter(there);
    if (isDeviceAhead) return isCloudAhead ? Standing::Forked : Standing::DeviceAhead;
    return isCloudAhead ? Standing::CloudAhead : Standing::Unclear;
}

Moment NamesInBackup(const CopyGroup& progress, const OrderedMap<std::string, std::string>& files) {
    Moment names;
    for (const Copies& copies : progress) {
        const std::string* const file = files.Find(copies.Model->FileName);
        if (!file) continue;
        const ModelMetadata write = Copy(*copies.Model, std::make_shared<std::string>(*file)).Write;
        if (copies.Device.Write.WriteCount < write.WriteCount) names.Set(copies.Model->FileName, NameInMoment(write));
    }
    return names;
}

bool FindStraysOnDevice(CopyGroup& progress, const Moment& moment) {
    return std::ranges::all_of(progress, &Copies::IsReadable) && FindStrays(progress, &Copies::Device, moment);
}

void TakeBackup(CopyGroup& progress, const OrderedMap<std::string, std::string>& files) {
    for (Copies& copies : progress) {
        const std::string* const file = files.Find(copies.Model->FileName);
        Copies taken{.Model = copies.Model,
                     .Storage = copies.Storage,
                     .Device = Copy(*copies.Model, file ? std::make_shared<std::string>(*file) : nullptr),
                     .Cloud = copies.Cloud,
                     .OnDevice = Copies::DeviceState::FromBackup,
                     .InCloud = copies.InCloud};
        if (copies.Device.IsStray && !IsBlank(copies.Device.File)) taken.Replaced = copies.Device.File;
        taken.Is = Compare(taken);
        copies = std::move(taken);
    }
}

void KeepWhatNobodyUnderstands(CopyGroup& progress, const CloudMoment& moment) {
    const auto isMissing = [](const Copies& copies) { return copies.Device.Is == Copy::State::Missing; };
    const auto isWhole = [](const Copies& copies) { return copies.Cloud.Is == Copy::State::Whole; };
    const auto isDamaged = [](const Copies& copies) { return copies.Cloud.Is == Copy::State::Damaged; };
    if (!std::ranges::all_of(progress, isMissing) || std::ranges::any_of(progress, isWhole)) return;
    const bool isNamed = moment && !moment->IsEmpty();
    if (!isNamed && std::ranges::none_of(progress, isDamaged)) return;
    for (Copies& copies : progress) copies.InCloud = Copies::CloudState::Withheld;
}

void CheckWhetherAllHasArrived(CopyGroup& progress, const CloudMoment& moment, bool isPlayerWaiting) {
    // An incomplete cloud only matters when it has something that the device would take.
    if (!std::ranges::any_of(progress, &Copies::IsCloudAhead) || !IsCloudUsable(progress)) return;
    const Moment names = moment.value_or(Moment());
    const bool hasStrays = FindStrays(progress, &Copies::Cloud, names);
    bool hasMoment = false;
    int64_t latest = 0;
    for (const Copies& copies : progress) {
        if (copies.Is == Standing::Same) continue;
        hasMoment |= copies.Cloud.Write.IsOfMoment;
        latest = std::max(latest, copies.Cloud.Write.StoredTimestamp);
    }
    // Without the list of the moment, nobody can tell what else is still to come.
    const bool isMomentMissing = hasMoment && names.IsEmpty();
    for (Copies& copies : progress) copies.Cloud.IsStray |= isMomentMissing;
    const bool isRestComing = std::chrono::system_clock::to_time_t(Time::Date()) < latest + SENDING_SECONDS;
    const bool isIncomplete = !moment || ((hasStrays || isMomentMissing) && isRestComing);
    // The other device's first sending broke off before the ProgressModel: nobody can play what there is.
    const bool isUnplayable = std::ranges::any_of(progress, [](const Copies& copies) {
        return copies.Model->Is<ProgressModel>() && copies.Cloud.IsStray && !copies.Cloud.File;
    });
    const bool isWithheld = isIncomplete && (isPlayerWaiting || isMomentMissing || isUnplayable);
    if (!isWithheld && !isUnplayable) return;
    Debug::LogWarning("The cloud gives only a part of what another device has saved last", "FileSystem");
    for (Copies& copies : progress) {
        if (isWithheld) {
            copies.InCloud = Copies::CloudState::Withheld;
        } else if (copies.IsCloudAhead()) {
            copies.Is = copies.IsDeviceAhead() ? Standing::DeviceAhead : Standing::Unclear;
        }
    }
}

bool IsCloudUsable(const CopyGroup& group) {
    return std::ranges::all_of(group, [](const Copies& copies) {
        return copies.IsReadable() && copies.InCloud == Copies::CloudState::Answered &&
               copies.Is != Standing::OfNewerBuild;
    });
}

Side Judge(const CopyGroup& group) {
    if (!IsCloudUsable(group) || std::ranges::none_of(group, &Copies::IsCloudAhead)) return Side::Device;
    if (std::ranges::none_of(group, &Copies::IsDeviceAhead)) return Side::Cloud;
    if (!group.front().Model->Options.IsProgress) {
        // Nobody wants to be asked about settings, or about which device was started last.
        const Copies& copies = group.front();
        return copies.Device.Write.StoredTimestamp >= copies.Cloud.Write.StoredTimestamp ? Side::Device : Side::Cloud;
    }
    // Both have saved something. What was merely looked at goes with the side on which the journey went on.
    bool hasDeviceGoneOn = false, hasCloudGoneOn = false, isCloudLater = false;
    for (const Copies& copies : group) {
        const auto journeyIn = [&](const Copy& copy) {
            return copies.Model->JourneyOf(copy.Is == Copy::State::Whole ? *copy.File : copies.Model->NewContent());
        };
        hasCloudGoneOn |= copies.HasDeviceLostIt();
        const bool isDeviceStep = IsOldFolder(copies) || HasGoneOn(copies.Device.Write, copies.Cloud.Write);
        const bool isCloudStep = HasGoneOn(copies.Cloud.Write, copies.Device.Write);
        isCloudLater |= isCloudStep && !isDeviceStep;
        if (journeyIn(copies.Device) == journeyIn(copies.Cloud)) continue;
        hasDeviceGoneOn |= isDeviceStep;
        hasCloudGoneOn |= isCloudStep;
    }
    // A story that is over is saved as it stood before its last line, so one place can be two steps.
    if (!hasDeviceGoneOn) return hasCloudGoneOn || isCloudLater ? Side::Cloud : Side::Device;
    if (!hasCloudGoneOn) return Side::Device;
    const auto hasForked = [](const Copies& copies) { return copies.Is == Standing::Forked; };
    if (std::ranges::any_of(group, hasForked) || std::ranges::none_of(group, &Copies::HasDeviceLostIt)) {
        return Side::Undecided;
    }
    // The cloud has what the device has lost, and serves unless it lacks another file that the device has.
    const auto isMissing = [](const Copies& copies) { return copies.IsDeviceAhead() && !copies.Cloud.File; };
    return std::ranges::any_of(group, isMissing) ? Side::Device : Side::Cloud;
}

Decision Decide(const Copies& copies, Side side, bool isDeviceOnly, bool isOfUse) {
    using Found = Decision::Found;
    Decision decision{.Replaced = copies.HasDeviceLostIt() ? copies.Device.File : copies.Replaced};
    if (!copies.IsReadable()) {
        decision.Was = Found::Unreadable;
        return decision;
    }
    const bool isCloudChosen = side == Side::Cloud, hasBackup = copies.OnDevice == Copies::DeviceState::FromBackup;
    const bool isFromBackup = !isCloudChosen && hasBackup;
    // Of two copies that are alike, the cloud's is the one that other devices go on from.
    const bool isFromCloud = isCloudChosen || (copies.Is == Standing::Alike && !isDeviceOnly && !isFromBackup);
    const Copy& copy = isFromCloud ? copies.Cloud : copies.Device;
    const bool isThere = !IsBlank(copy.File), isTaken = isThere && isOfUse, isLacking = isCloudChosen && !isThere;
    const bool isStray = isCloudChosen ? copies.Cloud.IsStray : copies.Device.IsStray;
    if (isTaken) {
        decision.Taken = copy.File;
        // A damaged file that can be read all the same belongs to the others.
        const bool isOfOtherMoment = isStray && copy.Is != Copy::State::Damaged;
        decision.Was = isOfOtherMoment ? Found::Stray : isFromBackup ? Found::FromBackup : Found::Whole;
    } else {
        decision.Was = isStray || isThere ? Found::Damaged : Found::Whole;
        if (isThere) decision.Replaced = copy.File;
    }
    const bool isSame = copies.Is == Standing::Same;
    if ((isTaken || isLacking) && !isSame) decision.Forgotten = (isCloudChosen ? copies.Device : copies.Cloud).File;
    const bool isCopy = !isStray && (isSame ? !copies.MissingCloudParts.empty() : isFromCloud);
    decision.IsCopyDue = isCopy && (isLacking || (isTaken && copy.Write.IsOfMoment));
    decision.IsWrittenAnew = hasBackup || isStray;
    decision.IsNews = decision.IsWrittenAnew || (isTaken && isCloudChosen && copies.IsCloudAhead());
    return decision;
}

void FollowBoth(ModelMetadata& last, const Copies& copies, const ModelMetadata& taken, bool isCloudUsable) {
    const ModelMetadata cloud = copies.Is == Standing::Same ? last : copies.Cloud.Write;
    for (const ModelMetadata& write : {copies.Device.Write, cloud}) {
        last.WriteCount = std::max(last.WriteCount, write.WriteCount);
        last.StoredTimestamp = std::max(last.StoredTimestamp, write.StoredTimestamp);
    }
    const auto isOfOther = [](const ModelMetadata& write) {
        return !write.DeviceId.empty() && write.DeviceId != DeviceId();
    };
    const auto comeAfter = [&](const ModelMetadata& write) {
        auto writes = write.ComesAfter;
        if (isOfOther(write)) writes.Set(write.DeviceId, write.WriteCount);
        for (const auto& [device, count] : writes) {
            int64_t& latest = last.ComesAfter[device];
            latest = std::max(latest, count);
        }
        if (!write.LeftParts) return;
        if (!last.LeftParts) last.LeftParts.emplace();
        for (const auto& [name, time] : *write.LeftParts) {
            int64_t& latest = (*last.LeftParts)[name];
            latest = std::max(latest, time);
        }
    };
    const auto follow = [&](const ModelMetadata& write) {
        comeAfter(write);
        if (isOfOther(write)) last.Follows = write.Name();
    };
    comeAfter(copies.Device.Write);
    follow(taken);
    // A copy in the cloud that this device could not read must not be replaced later without a question.
    if (isCloudUsable) follow(cloud);
}

std::set<std::string> LeaveParts(ModelMetadata& write, const std::set<std::string>& before,
                                 const std::set<std::string>& names) {
    constexpr int64_t KEPT = 90 * 24 * 60 * 60;
    auto left = write.LeftParts.value_or(OrderedMap<std::string, int64_t>());
    // Also what another journey has left long ago: until now, this one has named it.
    for (const std::string& name : before) left.Set(name, write.StoredTimestamp);
    std::set<std::string> gone;
    for (const auto& [name, time] : OrderedMap(left)) {
        const int64_t age = write.StoredTimestamp - time;
        // The cloud may be out of reach, so they are told to go for as long again.
        if (names.contains(name) || age > 2 * KEPT) {
            left.Remove(name);
        } else if (age > KEPT) {
            gone.insert(name);
        }
    }
    write.LeftParts = left.IsEmpty() ? std::nullopt : std::optional(left);
    return gone;
}

}  // namespace game
