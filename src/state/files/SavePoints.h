#pragma once

#include "state/files/CloudPatience.h"
#include "state/files/DataConflictResolver.h"
#include "state/files/SaveWriter.h"

namespace game {

/**
 * The order of it all: what is read, judged and taken at the start, and what a save point takes. Reading is in
 * SaveFiles.h, judging in SaveCopies.h, writing in SaveWriter.h.
 *
 * Every saved model has a file in the player's storage, which is the IFileSystem "Saves" of the locator.
 */
class SavePoints : public ISavePoints, public std::enable_shared_from_this<SavePoints> {
  public:
    explicit SavePoints(std::shared_ptr<DataConflictResolver> dataConflictResolver);
    /** Makes the handlers of all models known, or takes them back. */
    void RegisterHandlers(bool isOn);

    Task<> Save(CancellationToken token) override;
    Task<> Finish() override { return writer_->Finish(); }
    bool IsSafe() const override { return writer_->IsSafe(); }
    Task<> Load(CancellationToken token) override;
    Task<Bytes> ReadPart(std::string name, CancellationToken token) override;
    std::shared_ptr<void> HoldProgress() override;

  private:
    using Storage = std::shared_ptr<IFileSystem>;
    class ModelFile;

    Storage StorageOf(const SavedModel& model) const;
    SavedFile& FileOf(const Copies& copies);
    /** Nobody else has signed in since they were read. */
    bool IsStillAt(const CopyGroup& group) const;

    /** An earlier run may have left a list of what it had still to write. That is written now, and the list goes. */
    Task<> WriteLeftRequests();
    Task<> WriteLeftRequest(SavedFile* file, std::filesystem::path folder);

    Task<> LoadFile(SavedFile* file, CancellationToken token);
    Task<> LoadAll(CancellationToken token);
    /** With anything of their progress on the device, nobody has to wait for the cloud. */
    Task<std::unique_ptr<CloudPatience>> MakePatience(bool isCloudNeeded, CancellationToken token);
    /** All models. The player's progress comes first. The token says how long to wait for the cloud. */
    Task<std::vector<CopyGroup>> ReadGroups(CancellationToken token);
    /** The same, as soon as the player's progress can be had as a whole, or the player goes on without. */
    Task<std::vector<CopyGroup>> ReadPlayableGroups(CancellationToken token);
    /** Takes the group from the side that it is to come from, or prepares the question. */
    void Choose(const CopyGroup& group);
    void Put(const Copies& copies, Side side);
    /** False when it cannot be understood. */
    bool Take(SavedFile& file, const Storage& from, const Bytes& copy);
    void Reset(SavedFile& file, const Storage& storage);
    /** What is written next comes after both copies, and goes to the side that lacks it. */
    void Follow(const Copies& copies);
    /** With a part of its files lost, a scene cannot go on. Its chapter can begin again, which the game offers then. */
    void GiveUpBrokenScene();
    /** The game began without the cloud. When it can be reached and has nothing of its own, it gets what it lacks. */
    Task<> LookForCloud();

    void TakeModels();
    void TakeModel(SavedFile& file, const Storage& storage);
    void TakeMoment();

    const std::shared_ptr<DataConflictResolver> dataConflictResolver_;
    const Storage debugSaves_;
    const SavedFiles files_;
    const std::shared_ptr<SaveWriter> writer_;
    Connection listening_;
    std::weak_ptr<void> hold_;
    /** When to look for the cloud again; none when that was there. */
    std::optional<double> nextLook_;
    /** The files have their moment, and the cloud does not know it yet. */
    bool isMomentDue_ = false;
};

}  // namespace game
