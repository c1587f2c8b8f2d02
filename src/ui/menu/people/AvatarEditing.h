#pragma once

#include "avatar/model/Avatar.h"
#include "avatar/model/AvatarCreatorConfig.h"
#include "engine/core/Task.h"

namespace game {

/**
 * What the wardrobe offers somebody of this body: by the settings' tags, and whatever one of the avatar's own outfits
 * wears.
 */
OrderedMap<std::string, std::shared_ptr<Equipment>> ClosetFor(const Avatar& avatar, const Texts& includeTags,
                                                              const Texts& excludeTags, const Texts& outfitExcludeTags);

/** Closes the character's card and goes to the avatar creator, to change the character's clothes. */
Task<> EditAvatarFromMenu(std::string characterTRN);

}  // namespace game
