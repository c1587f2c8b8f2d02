#include "avatar/model/AvatarSettings.h"

namespace game {

AvatarAnimationSetting AvatarAnimationSettings::For(std::string_view avatarTRN, std::string_view animation) const {
    const auto* const own = OverrideAnimationByCharacter.Find(avatarTRN);
    if (const auto* const setting = own ? own->Find(animation) : nullptr) return *setting;
    if (const auto* const setting = OverrideDefaultByAnimation.Find(animation)) return *setting;
    return DefaultForAllAvatarAnimations.value_or(AvatarAnimationSetting());
}

}  // namespace game
