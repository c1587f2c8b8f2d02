#pragma once

#include "avatar/IRuntimeAvatar.h"
#include "avatar/model/AvatarElement.h"
#include "avatar/model/AvatarSettings.h"
#include "avatar/model/ElementFilters.h"
#include "engine/core/Event.h"

namespace game {

enum class RandomizeGarmentMode { All = 0, OnlyGarments = 1, OnlyNonGarments = 2 };

/**
 * Gives avatars a look by chance: first one of the prepared looks for their body, none twice; when these are used up,
 * or do not fit what is wanted, one that is put together piece by piece.
 */
class AvatarRandomizer : public std::enable_shared_from_this<AvatarRandomizer> {
  public:
    /** What there is to choose from. */
    struct Offer {
        Texts IncludeEquipmentTags, ExcludeEquipmentTags;
        /** Names of lists of looks that come before the usual ones. */
        Texts IncludeSeeds;
        ElementFilters::EquipmentMap AvailableEquipments;
        bool IsInAvatarEditorMode = false;
    };

    explicit AvatarRandomizer(std::shared_ptr<RandomizerConfig> config) : config_(std::move(config)) {}

    /** Raised when an avatar has its new look. */
    Event<> OnRandomize;

    Task<> RandomizeAvatar(std::shared_ptr<IRuntimeAvatar> avatar, Offer offer, RandomizeGarmentMode mode,
                           CancellationToken token);
    /**
     * For an avatar that has another body since it wore `equipments`. What fits stays, and each piece that does not is
     * set aside for another one. On a body that it fits it is there again, unless the player has changed that slot.
     */
    Task<> RandomizeNotCompatibleSlots(std::shared_ptr<IRuntimeAvatar> avatar, Offer offer, Equipments equipments,
                                       CancellationToken token);

    /** Sorts elements as they are offered: free ones first, those for sale last; with a body, its own before others. */
    std::vector<AvatarElement> GetSortedAvatarElements(std::vector<AvatarElement> elements,
                                                       const BodyType* body = nullptr) const;

  private:
    /** A prepared look, and whether it is new: a used one is only to begin with. None when there are none. */
    std::pair<const AvatarSeed*, bool> PickSeed(const std::string& bodyTypeTRN, const Texts& includeSeeds);
    Task<> Mix(std::shared_ptr<IRuntimeAvatar> avatar, Offer offer, Texts slotsToKeep, CancellationToken token);
    ElementFilters FiltersFor(const Offer& offer, const BodyType& body) const;
    Texts SlotsToKeep(const Avatar& avatar, const BodyType& body, RandomizeGarmentMode mode) const;

    const std::shared_ptr<RandomizerConfig> config_;
    std::string lastBodyTypeTRN_;
};

}  // namespace game
