#include "state/files/SaveStorage.h"

#include "content/PlatformService.h"
#include "framework/files/FileManager.h"
#include "framework/files/MemoryFileSystem.h"
#include "framework/files/TextSerializers.h"
#include "framework/services/ServiceModule.h"
#include "platform/IUserAuthenticationService.h"
#include "state/files/CloudFileSystem.h"
#include "state/files/CloudPatience.h"
#include "state/files/DelayedFileSystem.h"
#include "state/files/ReplicationFileSystem.h"
#include "state/files/SaveFiles.h"

namespace game {

REGISTER_COMPONENT(SaveStorageInitializer)

namespace {

constexpr auto CHANNEL = "FileSystem", SAVES = "Saves", HEADER = "cloudStorageData://";

/** Asks the cloud while a start still waits for other things, so that its silence shows early. */
Task<> AskEarly(std::shared_ptr<IFileSystem> cloud) {
    const CloudPatience patience(CloudPatience::LONG);
    const std::string uri = SharedUri(MOMENT_FILE);
    const Task<bool> looking = cloud->Exists(uri, patience.Token());
    const Task<Bytes> reading = cloud->Read(uri, patience.Token(), {});
    co_await looking.End();
    co_await reading.End();
    const int failures = looking.Failed() + reading.Failed();
    if (failures > 0) Debug::Log("The cloud does not tell yet what it has", CHANNEL);
}

}  // namespace

std::string SaveStorageInitializer::FolderOf(const std::string& profileId) {
    std::string folder;
    for (const unsigned char c : profileId) {
        const bool isPlain = c > ' ' && c != 127 && !std::strchr("/\\:*?\"<>|%", c);
        if (isPlain) {
            folder += static_cast<char>(c);
        } else {
            char code[4];
            snprintf(code, sizeof code, "%%%02X", c);
            folder += code;
        }
    }
    if (folder == "." || folder == "..") folder += "%";
    if (folder != profileId) Debug::LogWarning("The profile's saves lie in the folder \"" + folder + "\"", CHANNEL);
    return folder;
}

void SaveStorageInitializer::Init() {
    LogLifeCycle(*this, "Init");
    Compose();
    listening_ = Locator::Get<IUserAuthenticationService>()->OnUserChange.Subscribe([this] {
        // For the same player, all stays as it was.
        if (Locator::Get<IUserAuthenticationService>()->ProfileID() == profile_) return;
        Release();
        Compose();
    });
}

void SaveStorageInitializer::Shutdown() {
    LogLifeCycle(*this, "Shutdown");
    listening_.Disconnect();
    Release();
    journal_.reset();
}

void SaveStorageInitializer::Compose() {
    profile_ = Locator::Get<IUserAuthenticationService>()->ProfileID();
    const auto storage = MakeStorage();
    Locator::Register<IFileSystem>(storage, SAVES);
    Locator::Get<IFileManager>()->RegisterProtocol(HEADER, std::make_shared<JsonSerializer>(), storage);
}

void SaveStorageInitializer::Release() {
    Locator::Unregister<IFileSystem>(SAVES);
    Locator::Get<IFileManager>()->UnregisterProtocol(HEADER);
    if (!delayed_) return;
    delayed_->Shutdown();
    delayed_.reset();
    Locator::Unregister<DelayedFileSystem>();
}

std::shared_ptr<IFileSystem> SaveStorageInitializer::MakeStorage() {
    if (Locator::Get<IPlatformService>()->GetSavesProtocol() != HEADER) return std::make_shared<MemoryFileSystem>();
    const auto settings = Locator::Get<ApplicationSettings>();
    const auto cloud = std::make_shared<VarnetFileSystem>();
    if (!settings->IsLocalReplicationEnabled) return cloud;

    if (profile_.empty()) {
        Debug::LogError("Profile ID is null, user data will be stored in the base path", CHANNEL);
    } else {
        Debug::Log("The saves are those of profile " + profile_, CHANNEL);
    }
    const auto directory = GetDirectories().Persistent / "local_replica";
    if (!journal_) journal_ = std::make_shared<SaveJournal>(directory);
    delayed_ = std::make_shared<DelayedFileSystem>(cloud, settings->IntervalFlushTimeSeconds);
    delayed_->Start(Locator::Get<ITickManager>());
    Locator::Register(delayed_);
    AskEarly(cloud).Forget();
    return std::make_shared<ReplicationFileSystem>(
        std::make_shared<ReplicaFileSystem>(journal_, directory, FolderOf(profile_)), delayed_);
}

}  // namespace game
