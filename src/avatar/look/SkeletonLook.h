#pragma once

#include "avatar/model/Avatar.h"
#include "skeleton/SkeletonData.h"

namespace game {

/** What a slot of a skeleton shows under a key: one of the skeleton's shapes, and the picture on it. */
struct WornPart {
    int Slot;
    std::string Key;
    std::shared_ptr<const skeleton::Attachment> Shape;
    /** Empty for the picture that the shape comes with. */
    std::string PictureTRN;
    /** The program that works on the picture first; null when there is none. */
    std::shared_ptr<const TexturePreProcessParameters> PreProcess;
    /** Which paint its greys take, by PaintStrip::RowOf(), and what tells these colours from others. */
    int PaintRow = 0;
    std::string Paint;
};

/** All that one skeleton wears. */
struct SkeletonLook {
    std::shared_ptr<const skeleton::SkeletonData> Data;
    /** The skins that the parts come from: their bones and constraints count. */
    std::vector<std::shared_ptr<const skeleton::Skin>> Skins;
    /** One for each slot and key. */
    std::vector<WornPart> Parts;

    /**
     * The look that the record asks for. Pieces that lie over or under others are drawn as these ask for. What does not
     * fit the skeleton is logged and left out.
     */
    static SkeletonLook Of(const Avatar& avatar, AvatarPart part, std::shared_ptr<const skeleton::SkeletonData> data);
};

}  // namespace game
