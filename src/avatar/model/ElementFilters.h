#pragma once

#include "avatar/model/Avatar.h"
#include "avatar/model/Tags.h"

namespace game {

/** What the player may choose from, by tags and by what is for sale. */
struct ElementFilters {
    using EquipmentMap = OrderedMap<std::string, std::shared_ptr<Equipment>>;

    Texts IncludeTags, ExcludeTags;
    bool ExcludePurchasables = false;

    EquipmentMap EquipmentsFor(const EquipmentSlot& slot, const EquipmentMap& candidates, const BodyType& body) const;
    OrderedMap<std::string, std::shared_ptr<EquipmentSet>> SetsFor(const EquipmentSlot& slot,
                                                                   const EquipmentMap& available) const;
    std::vector<std::shared_ptr<const FloatParametersPaint>> ElementPaintsFor(const EquipmentSlot& slot) const;

    /** The creator's tabs, and what is in one, that have something to offer. While only outfits are edited, no more
     * than outfit pieces. */
    OrderedMap<std::string, std::shared_ptr<Category>> Categories(bool isInAvatarEditorMode, const BodyType& body,
                                                                  const EquipmentMap& available) const;
    OrderedMap<std::string, std::shared_ptr<SubCategory>> Subcategories(const Category& category,
                                                                        bool isInAvatarEditorMode, const BodyType& body,
                                                                        const EquipmentMap& available) const;
};

}  // namespace game
