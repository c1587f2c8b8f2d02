#pragma once

#include "avatar/model/Catalogue.h"

namespace game {

/** What the content says about the avatar creator. In the locator. */
struct AvatarCreatorConfig {
    std::string BodySlotZoomTRN;
    Texts EquipmentSlotsToCopy, EquipmentSlotsToCopyFromDefaultOutfit;
    std::string UnderwearGarmentsTag;
    /** What people do while somebody dresses them. */
    Texts AvailableAnimations;
    std::string EverydayOutfitName = "Everyday";
    /** What the wardrobe offers that opens from a character's card. */
    Texts ClosetIncludeTags, ClosetExcludeTags, ClosetOutfitExcludeTags;
    std::string LandscapeAvatarHomeZoomTrn, LandscapeAvatarCategoriesZoomTrn, LandscapeAvatarCategoriesIconTrn;

    /** The tag in the present content; "underwear" when it names none. */
    static std::string UnderwearTag();
};
BOOST_DESCRIBE_STRUCT(AvatarCreatorConfig, (),
                      (BodySlotZoomTRN, EquipmentSlotsToCopy, EquipmentSlotsToCopyFromDefaultOutfit,
                       UnderwearGarmentsTag, AvailableAnimations, EverydayOutfitName, ClosetIncludeTags,
                       ClosetExcludeTags, ClosetOutfitExcludeTags, LandscapeAvatarHomeZoomTrn,
                       LandscapeAvatarCategoriesZoomTrn, LandscapeAvatarCategoriesIconTrn))

}  // namespace game
