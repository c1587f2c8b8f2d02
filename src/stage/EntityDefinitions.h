#pragma once

#include "engine/core/Json.h"
#include "framework/Game.h"

/** What entities start with, and what can change about them. */
namespace game {

struct TraitEntityDefinition {
    std::string TRN;
    float StartingValue = 0;
};
BOOST_DESCRIBE_STRUCT(TraitEntityDefinition, (), (TRN, StartingValue))

struct FlagEntityDefinition {
    std::string TRN;
    bool StartingValue = false;
};
BOOST_DESCRIBE_STRUCT(FlagEntityDefinition, (), (TRN, StartingValue))

struct EntityDefinition {
    std::string TRN, Name, NameLocKey;
    std::vector<TraitEntityDefinition> Traits;
    std::vector<FlagEntityDefinition> Flags;
};
BOOST_DESCRIBE_STRUCT(EntityDefinition, (), (TRN, Name, NameLocKey, Traits, Flags))

/** A number that an entity has, within bounds. */
struct TraitDefinition {
    std::string TRN, NameLocKey, DescriptionLocKey;
    float BaseValue = 0, MinimumValue = 0, MaximumValue = 0;
    std::string Metadata;
};
BOOST_DESCRIBE_STRUCT(TraitDefinition, (),
                      (TRN, NameLocKey, DescriptionLocKey, BaseValue, MinimumValue, MaximumValue, Metadata))

struct FlagDefinition {
    std::string TRN, Name, NameLocKey, DescriptionLocKey;
    /** For entities that do not carry the flag yet. */
    bool DefaultValue = false;
    /** JSON text: a FlagCharacterBioMetadata where the flag is shown in a bio. */
    std::string Metadata;
};
BOOST_DESCRIBE_STRUCT(FlagDefinition, (), (TRN, Name, NameLocKey, DescriptionLocKey, DefaultValue, Metadata))

enum class CharacterBioTraitType { Value = 0, Interest = 1, Secret = 2 };
BOOST_DESCRIBE_ENUM(CharacterBioTraitType, Value, Interest, Secret)

struct FlagCharacterBioMetadata {
    game::CharacterBioTraitType CharacterBioTraitType = game::CharacterBioTraitType::Value;
    std::string TitleBackgroundTextureTrn, ItemRewardTRN;
};
BOOST_DESCRIBE_STRUCT(FlagCharacterBioMetadata, (), (CharacterBioTraitType, TitleBackgroundTextureTrn, ItemRewardTRN))

struct TraitModifierItemDefinition {
    std::string TRN;
    float Amount = 0;
};
BOOST_DESCRIBE_STRUCT(TraitModifierItemDefinition, (), (TRN, Amount))

struct TraitModifierDefinition {
    std::string TRN, NameLocKey, DescriptionLocKey;
    std::vector<TraitModifierItemDefinition> TraitTargets;
    std::vector<std::string> Tags;
    std::string Metadata;
};
BOOST_DESCRIBE_STRUCT(TraitModifierDefinition, (), (TRN, NameLocKey, DescriptionLocKey, TraitTargets, Tags, Metadata))

/** Covers love points from `StartValue` to before `EndValue`. */
struct RelationshipTier {
    std::string NameLocKey;
    int StartValue = 0, EndValue = 0;
    std::string EmojiIconTRN, RelationshipPointsBarColor, RelationshipNegativePointsBarColor,
        RelationshipBackgroundColor;
};
BOOST_DESCRIBE_STRUCT(RelationshipTier, (),
                      (NameLocKey, StartValue, EndValue, EmojiIconTRN, RelationshipPointsBarColor,
                       RelationshipNegativePointsBarColor, RelationshipBackgroundColor))

struct RelationshipType {
    std::string TRN;
    /** Value of a character's relationship-type trait that stands for this type. */
    int ValueId = 0;
    std::string NameLocKey;
    std::vector<RelationshipTier> Tiers;
};
BOOST_DESCRIBE_STRUCT(RelationshipType, (), (TRN, ValueId, NameLocKey, Tiers))

}  // namespace game
