#include "avatar/model/AvatarSettings.h"

#include <algorithm>

#include "framework/TextCase.h"

namespace game {

/** The story's moods come in lower case, however the content writes them. */
static const AvatarAnimationSetting* Find(const OrderedMap<std::string, AvatarAnimationSetting>& settings,
                                          std::string_view animation) {
    const auto found = std::find_if(settings.begin(), settings.end(),
                                    [&](const auto& entry) { return EqualsIgnoringCase(entry.first, animation); });
    return found == settings.end() ? nullptr : &found->second;
}

AvatarAnimationSetting AvatarAnimationSettings::For(std::string_view avatarTRN, std::string_view animation) const {
    const auto* const own = OverrideAnimationByCharacter.Find(avatarTRN);
    if (const auto* const setting = own ? Find(*own, animation) : nullptr) return *setting;
    if (const auto* const setting = Find(OverrideDefaultByAnimation, animation)) return *setting;
    return DefaultForAllAvatarAnimations.value_or(AvatarAnimationSetting());
}

}  // namespace game
