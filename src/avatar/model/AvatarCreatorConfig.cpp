#include "avatar/model/AvatarCreatorConfig.h"

#include "content/data/ContentModule.h"
#include "engine/core/Format.h"
#include "framework/IsBlank.h"

namespace game {

/** Without the file, the creator opens with what it can do by itself. */
class AvatarCreatorConfigInitializer : public Component, public IInitializableAsync, public IShutdowneable {
  public:
    Task<> Init(CancellationToken token) override {
        LogLifeCycle(*this, "Init");
        const std::string path = DataFilePath<"AvatarCreatorConfigFilePath">();
        const auto loading = LoadDataFile<AvatarCreatorConfig, "AvatarCreatorConfigFilePath">(token);
        co_await loading.End();
        if (token.IsCancelled()) co_return;
        const auto config = std::make_shared<AvatarCreatorConfig>();
        if (loading.Failed()) {
            Debug::LogError("Failed to get avatar creator config from " + path + ". Using default values.", CHANNEL);
        } else {
            *config = *loading.Result();
        }
        if (IsBlank(config->UnderwearGarmentsTag)) {
            constexpr auto usual = "underwear";
            Debug::LogWarning(Format("There was no underwear tag defined in the {0} json. Using the default tag: '{1}'",
                                     "AvatarCreatorConfig", usual),
                              CHANNEL);
            config->UnderwearGarmentsTag = usual;
        }
        Locator::Register(config);
        isRegistered_ = true;
    }
    void Shutdown() override {
        LogLifeCycle(*this, "Shutdown");
        if (std::exchange(isRegistered_, false)) Locator::Unregister<AvatarCreatorConfig>();
    }

  private:
    static constexpr auto CHANNEL = "Avatars";
    bool isRegistered_ = false;
};
REGISTER_COMPONENT(AvatarCreatorConfigInitializer)

std::string AvatarCreatorConfig::UnderwearTag() {
    const auto config = Locator::Find<AvatarCreatorConfig>();
    return config && !IsBlank(config->UnderwearGarmentsTag) ? config->UnderwearGarmentsTag : "underwear";
}

}  // namespace game
