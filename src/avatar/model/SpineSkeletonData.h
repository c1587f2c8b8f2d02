#pragma once

#include "engine/skeletal/SkeletonAsset.h"
#include "framework/Game.h"

namespace game {

/** The names of all that a skeleton has, in its order, for people who write records of garments. */
struct SpineSkeletonData {
    struct SkinData {
        std::string Skin;
        std::vector<std::string> Attachments;
    };
    std::string TRN, NameLocKey;
    std::vector<std::string> MaterialNames;
    std::vector<SkinData> Skins;
    std::vector<std::string> Slots;

    /** Replaces all but the TRN. */
    void Deserialize(const SkeletonAsset& skeletonDataAsset);
};
BOOST_DESCRIBE_STRUCT(SpineSkeletonData::SkinData, (), (Skin, Attachments))
BOOST_DESCRIBE_STRUCT(SpineSkeletonData, (), (TRN, NameLocKey, MaterialNames, Skins, Slots))

}  // namespace game
