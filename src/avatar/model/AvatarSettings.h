#pragma once

#include "avatar/model/Avatar.h"

/** What the content says about avatars as a whole. */
namespace game {

/** What an avatar takes over from a related one whenever it is shown or dressed. */
struct AvatarRelation {
    std::string RelatedAvatarTrn;
    bool CopySkinTone = false, CopyPainters = false;
    /** Slots. */
    Texts EquipmentColorsToCopy, EquipmentSlotsToCopy;
};
BOOST_DESCRIBE_STRUCT(AvatarRelation, (),
                      (RelatedAvatarTrn, CopySkinTone, CopyPainters, EquipmentColorsToCopy, EquipmentSlotsToCopy))

struct AvatarRelationships {
    /** By the TRN of the avatar that copies. */
    OrderedMap<std::string, AvatarRelation> AvatarRelations;
};
BOOST_DESCRIBE_STRUCT(AvatarRelationships, (), (AvatarRelations))

/** What body and head play for an animation; empty: what was asked for. */
struct AvatarAnimationSetting {
    std::string Body, Head;
    bool AllowBodyNeutralRestarting = false;
};
BOOST_DESCRIBE_STRUCT(AvatarAnimationSetting, (), (Body, Head, AllowBodyNeutralRestarting))

struct AvatarAnimationSettings {
    std::string TRN;
    std::optional<AvatarAnimationSetting> DefaultForAllAvatarAnimations;
    OrderedMap<std::string, AvatarAnimationSetting> OverrideDefaultByAnimation;
    /** By avatar, then by animation. */
    OrderedMap<std::string, OrderedMap<std::string, AvatarAnimationSetting>> OverrideAnimationByCharacter;

    /** The most particular setting that there is for this avatar and animation. */
    AvatarAnimationSetting For(std::string_view avatarTRN, std::string_view animation) const;
};
BOOST_DESCRIBE_STRUCT(AvatarAnimationSettings, (),
                      (TRN, DefaultForAllAvatarAnimations, OverrideDefaultByAnimation, OverrideAnimationByCharacter))

struct SeedPerBodyTypes {
    Texts BodyTypes;
    std::vector<AvatarSeed> Seeds;
};
BOOST_DESCRIBE_STRUCT(SeedPerBodyTypes, (), (BodyTypes, Seeds))

struct RandomizerConfig {
    /** Seeds that the present body type has used; kept while the game runs. */
    std::vector<int> SeedsUsed;
    /** When the seeds are used up: put a look together piece by piece. Otherwise they start over. */
    bool EnableChaosMode = true;
    std::string TagForDefaultEquipment = "default";
    /** Slots. */
    Texts EquipmentSlotsToExclude;
    Texts TagsToExclude;
    /** Tags of pieces that one seldom meets on the same person. */
    Texts SeldomTogether;
    OrderedMap<std::string, std::vector<AvatarSeed>> SeedsPerBodyType;
    /** Lists that an opening of the creator can ask for. */
    OrderedMap<std::string, std::vector<SeedPerBodyTypes>> DynamicSeeds;
};
BOOST_DESCRIBE_STRUCT(RandomizerConfig, (),
                      (SeedsUsed, EnableChaosMode, TagForDefaultEquipment, EquipmentSlotsToExclude, TagsToExclude,
                       SeldomTogether, SeedsPerBodyType, DynamicSeeds))

}  // namespace game
