#pragma once

#include "framework/files/Protocol.h"
#include "framework/services/Modules.h"

namespace game {

class SaveJournal;
class DelayedFileSystem;

/**
 * Where the saves of the signed-in player lie: the IFileSystem "Saves" in the locator, also reached as
 * "cloudStorageData://". It moves with the player, before anybody else hears of the change.
 *
 * With replication on, each player has a folder on this device, and what is written there goes to the cloud later.
 */
class SaveStorageInitializer : public Component, public IInitializable, public IShutdowneable {
  public:
    void Init() override;
    void Shutdown() override;

    /** The player's own folder, whatever the platform's id contains. */
    static std::string FolderOf(const std::string& profileId);

  private:
    void Compose();
    void Release();
    std::shared_ptr<IFileSystem> MakeStorage();

    std::string profile_;
    std::shared_ptr<SaveJournal> journal_;
    std::shared_ptr<DelayedFileSystem> delayed_;
    Connection listening_;
};

}  // namespace game
