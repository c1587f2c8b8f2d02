#include "avatar/model/AvatarCreatorConfig.h"

#include "content/data/ContentModule.h"

namespace game {

using AvatarCreatorConfigInitializer = ContentModule<AvatarCreatorConfig, "AvatarCreatorConfigFilePath">;
REGISTER_COMPONENT(AvatarCreatorConfigInitializer)

std::string AvatarCreatorConfig::UnderwearTag() {
    for (const auto& config : Locator::GetAll<AvatarCreatorConfig>()) {
        if (config->UnderwearGarmentsTag.find_first_not_of(' ') != std::string::npos) {
            return config->UnderwearGarmentsTag;
        }
    }
    return "underwear";
}

}  // namespace game
