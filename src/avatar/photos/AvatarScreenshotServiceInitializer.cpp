#include "avatar/photos/AvatarScreenshotService.h"
#include "content/data/ContentModule.h"
#include "framework/models/Store.h"
#include "state/models/UserModel.h"

namespace game {

/** The component's object is the studio: it stands far from everything that is seen. */
class AvatarScreenshotServiceInitializer : public Component, public IInitializableAsync, public IShutdowneable {
  public:
    Task<> Init(CancellationToken token) override;
    void Shutdown() override;

  private:
    std::shared_ptr<AvatarScreenshotService> service_;
};

REGISTER_COMPONENT(AvatarScreenshotServiceInitializer)

namespace {

/** Takes the pictures that a saved game from another device does not bring along. */
Task<> TakeUserScreenshotsIfNecessary(std::shared_ptr<IAvatarScreenshotService> service, CancellationToken token) {
    if (!std::exchange(Locator::Get<Store>()->HasDirtyModels, false)) co_return;
    const UserModel& user = Model<UserModel>();
    for (const auto& character : {user.PlayerCharacter, user.PartnerCharacter}) {
        const auto avatar = Locator::Get<IDataManager>()->GetByTRN<Avatar>(character->AvatarTRN);
        if (avatar) co_await service->TakeAndSaveAllAvatarScreenshots(*avatar, token);
    }
}

}  // namespace

Task<> AvatarScreenshotServiceInitializer::Init(CancellationToken token) {
    LogLifeCycle(*this, "Init");
    const auto loading = LoadDataFile<AvatarScreenshotConfig, "AvatarScreenshotConfigFilePath">(token);
    co_await loading.End();
    if (token.IsCancelled()) co_return;
    const auto config =
        std::make_shared<AvatarScreenshotConfig>(loading.Failed() ? AvatarScreenshotConfig() : *loading.Result());
    const auto service = std::make_shared<AvatarScreenshotService>(DataFilePath<"InitialScreenshotsJsonFilePath">(),
                                                                   Locator::Get<IAvatarDisplayer>(), config, &Object());
    co_await service->Init(token);
    co_await TakeUserScreenshotsIfNecessary(service, token);
    if (token.IsCancelled()) co_return;
    service_ = service;
    Locator::Register<IAvatarScreenshotService>(service);
    Locator::Register(config);
}

void AvatarScreenshotServiceInitializer::Shutdown() {
    LogLifeCycle(*this, "Shutdown");
    if (!std::exchange(service_, nullptr)) return;
    Locator::Unregister<IAvatarScreenshotService>();
    Locator::Unregister<AvatarScreenshotConfig>();
}

}  // namespace game
