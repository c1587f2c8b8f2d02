#pragma once

#include "avatar/model/Catalogue.h"

namespace game {

/**
 * What one opening of the avatar creator offers. Made of the service model and the kind of opening; never saved. Its
 * lists are those of the service model.
 */
struct AvatarCreatorConfigurationModel {
    using Equipments = OrderedMap<std::string, std::shared_ptr<Equipment>>;

    bool IsNameEditionEnabled = false;
    /** Also gives the player the sliders for the body's shape. */
    bool IsOutfitCreatorEnabled = false;
    /** Clothes only: no other body. */
    bool IsInAvatarEditorMode = false;
    bool IsHomeButtonEnabled = false;
    /** Pictures come and go with the subcategories, in place of all at the start. */
    bool IsDependenciesManagerEnabled = false;
    /** An avatar that wears a set begins in the first set that is offered. */
    bool ForceDressAvatar = false;
    bool OverrideCategoriesOrder = false;
    bool EquipEverydayOutfit = false;
    bool IsInfoPanelAvailable = false;
    /** The outfit as which the result is kept. */
    std::string OutfitName;
    /** Blank for the creator's own. */
    std::string MusicTRN;
    /** By TRN: what may be offered, and what the dice may use. */
    std::shared_ptr<Equipments> AvailableEquipments = std::make_shared<Equipments>();
    std::shared_ptr<Texts> IncludeEquipmentTags = std::make_shared<Texts>(),
                           ExcludeEquipmentTags = std::make_shared<Texts>(), IncludeSeeds = std::make_shared<Texts>();

    /** Takes over everything but EquipEverydayOutfit. Lists are shared, not copied. */
    void Overwrite(const AvatarCreatorConfigurationModel& model) {
        const bool equipEverydayOutfit = EquipEverydayOutfit;
        *this = model;
        EquipEverydayOutfit = equipEverydayOutfit;
    }
};

/** The configuration as it was when the story opened the creator, for a player who comes back there from the menu. */
struct AvatarCreatorConfigurationModelGameCache {
    AvatarCreatorConfigurationModel Model;
};

}  // namespace game
