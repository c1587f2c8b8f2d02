#include "state/files/SavePoints.h"

#include "content/PlatformService.h"
#include "engine/core/Format.h"
#include "engine/core/MustFinish.h"
#include "framework/files/LocalFileSystem.h"
#include "state/files/ReplicationFileSystem.h"

namespace game {
namespace {

constexpr auto CHANNEL = "FileSystem";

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

    Task<> LoadModel(CancellationToken token) override { return points_->LoadEntry(entry_, false, token); }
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
    for (auto& entry : entries_) {
        const std::string list = (folder / (entry.Model->FileName + "-model-save-request.json")).string();
        try {
            const auto text = ReadFile(list);
            if (!text) continue;
            const auto requests = FromJsonText<ModelRequestsToSave>(*text, list).RequestsToSaveQueue;
            // Each one replaces those before it.
            const auto latest = std::find_if(requests.rbegin(), requests.rend(), [](auto& request) {
                return request.find_first_not_of(" \t\r\n") != std::string::npos;
            });
            if (latest != requests.rend()) {
                const Storage storage = StorageOf(entry);
                Change change{entry.Uri, *latest, entry.Model->Check(*latest), nullptr};
                const Bytes before = co_await ReadFromDevice(storage, entry.Uri);
                change.Metadata.Touch(IsBlank(before) ? ModelMetadata() : entry.Model->Check(*before));
                co_await WriteBatch(std::make_shared<const Batch>(Batch{storage, {{&entry, std::move(change)}}}));
            }
            std::filesystem::remove(list);
        } catch (const std::exception& failure) {
            Debug::LogError("What an earlier run had still to save cannot be had. " + ReasonOf(failure), CHANNEL);
            std::filesystem::rename(list, list + ".unread", error);
        }
    }
}

Task<> SavePoints::Load(CancellationToken token) {
    co_await WriteLeftRequests();
    std::vector<Task<>> loads;
    for (auto& entry : entries_) {
        entry.LastText.clear();
        loads.push_back(LoadEntry(&entry, true, token));
    }
    co_await AwaitAll(std::move(loads));
    const bool wasAsked = dataConflictResolver_->IsDataConflictRequired();
    co_await dataConflictResolver_->ResolveDataConflicts(token);
    if (token.IsCancelled()) co_return;
    for (const auto& entry : entries_) entry.Model->Loaded();
    if (wasAsked || Locator::Get<Store>()->HasDirtyModels) co_await Save(token);
}

Task<> SavePoints::LoadEntry(Entry* entry, bool mayAsk, CancellationToken token) {
    if (entry->LoadedFrom == StorageOf(*entry) && !entry->LastText.empty()) {
        entry->Model->Overwrite(entry->LastText);
        co_return;
    }
    // The files are still to hold what was saved last.
    co_await Finish(lastPoint_);
    Copies copies{.From = StorageOf(*entry)};
    entry->IsOutOfReach = false;
    bool exists = false;
    try {
        exists = co_await copies.From->Exists(entry->Uri, token);
        if (exists) copies.Expected = co_await copies.From->Read(entry->Uri, token, {});
    } catch (const OperationCancelled&) {
    } catch (const FileMismatchException& mismatch) {
        copies.Expected = mismatch.ExpectedFile;
        copies.Target = mismatch.TargetFile;
        copies.IsTargetKnown = mismatch.IsTargetKnown;
    } catch (const std::exception& error) {
        Debug::LogException("Failed to load " + entry->Uri, CHANNEL, error);
        copies.IsTargetKnown = false;
        if (exists) {
            // The next start may be luckier, so nothing is written over it until then.
            entry->LoadedFrom = nullptr;
            entry->IsOutOfReach = true;
            entry->Model->Reset();
            co_return;
        }
    }
    // Somebody else may play by now.
    if (!token.IsCancelled() && StorageOf(*entry) == copies.From) Choose(*entry, copies, mayAsk);
}

void SavePoints::Choose(Entry& entry, const Copies& copies, bool mayAsk) {
    entry.IsDeviceOnly = !copies.IsTargetKnown;
    entry.Unread = nullptr;
    const auto take = [this, &entry, copies](const Bytes& copy) {
        if (!Take(entry, copies.From, copy)) return false;
        if (copy == copies.Target) Locator::Get<Store>()->HasDirtyModels = true;
        // Both get it with the next save point.
        if (!IsBlank(copies.Target)) entry.LastText.clear();
        return true;
    };
    if (IsBlank(copies.Expected) || IsBlank(copies.Target)) {
        const Bytes& only = IsBlank(copies.Expected) ? copies.Target : copies.Expected;
        if (IsBlank(only) || !take(only)) Reset(entry, copies.From);
        return;
    }

    const auto check = [&entry](const Bytes& copy) -> std::optional<ModelMetadata> {
        try {
            return entry.Model->Check(*copy);
        } catch (const NewerModelError&) {
            entry.IsDeviceOnly = true;
        } catch (const JsonError&) {
        }
        return std::nullopt;
    };
    const auto expected = check(copies.Expected), target = check(copies.Target);
    if (!expected || !target) {
        if (!take(expected ? copies.Expected : copies.Target)) return Reset(entry, copies.From);
        if (!expected) entry.Unread = copies.Expected;
        return;
    }
    if (expected->WriteCount == 0 || target->WriteCount == 0) {
        take(target->WriteCount == 0 ? copies.Expected : copies.Target);
        return;
    }
    const bool isExpectedNewer = expected->StoredTimestamp >= target->StoredTimestamp;
    const bool isSameWay = expected->DeviceId == target->DeviceId && expected->WriteCount >= target->WriteCount;
    // Nobody wants to be asked about settings, or about which device was started last.
    const bool isWorthAsking = mayAsk && entry.Model->Options.IsProgress;
    if (!isWorthAsking || (isSameWay && isExpectedNewer)) {
        take(isExpectedNewer ? copies.Expected : copies.Target);
        return;
    }
    dataConflictResolver_->Add(
        *expected, *target, [take, copy = copies.Expected] { take(copy); },
        [take, copy = copies.Target] { take(copy); });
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
    entry.LastWrite = entry.Model->Metadata();
    return true;
}

void SavePoints::Reset(Entry& entry, const Storage& storage) {
    entry.Model->Reset();
    entry.LoadedFrom = storage;
    entry.LastWrite = {};
    // A game that has not begun is no reason for a file, which another device could take for the newest one.
    entry.LastText = entry.Model->ToJson();
    entry.LastDigest.clear();
}

// ---- Saving

Task<> SavePoints::Save(CancellationToken) {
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
        std::string digest = entry.Model->ToJson(JsonStyle::Digest);
        if (digest == entry.LastDigest && !entry.LastText.empty()) continue;
        entry.LastDigest = std::move(digest);
        std::string text = entry.Model->ToJson();
        if (text == entry.LastText) continue;
        Change change{entry.IsDeviceOnly ? DeviceUri(*entry.Model) : entry.Uri, text, entry.Model->Metadata(),
                      entry.Unread};
        change.Metadata.Touch(entry.LastWrite);
        entry.LastText = std::move(text);
        BatchFor(storage).Changes[&entry] = std::move(change);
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
            BatchFor(batch->Into).Changes.insert(batch->Changes.begin(), batch->Changes.end());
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

Task<> SavePoints::WriteBatch(std::shared_ptr<const Batch> batch) {
    const auto making = RunOnPool([batch] {
        std::vector<Bytes> files;
        for (const auto& [entry, change] : batch->Changes) {
            files.push_back(MakeFile(change.Text, change.Metadata, entry->Model->FileName));
        }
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
    co_await batch->Into->WriteTogether(std::move(files), {});
    for (const auto& [entry, change] : batch->Changes) {
        if (entry->LoadedFrom != batch->Into) continue;
        entry->LastWrite = change.Metadata;
        if (entry->Unread == change.Unread) entry->Unread = nullptr;
    }
}

}  // namespace game
