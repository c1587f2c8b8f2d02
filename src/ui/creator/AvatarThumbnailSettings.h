#pragma once

#include "engine/core/Geometry.h"
#include "engine/core/Json.h"
#include "framework/Game.h"

namespace game {

/** Where the camera stands that takes the picture of an element, or of what is worn in a slot. */
struct AvatarThumbnailSettings {
    std::string TRN;
    /** Whether Bone belongs to the head's skeleton, not to the body's. */
    bool BoneOnHead = false;
    std::string Bone;
    /** From the bone to the camera. */
    Vec3 Offset;
};
BOOST_DESCRIBE_STRUCT(AvatarThumbnailSettings, (), (TRN, BoneOnHead, Bone, Offset))

/** In the locator while the player is in the creator. */
using AvatarThumbnailSettingsList = std::vector<AvatarThumbnailSettings>;

}  // namespace game
