#pragma once

#include "engine/core/Json.h"
#include "framework/Game.h"

/** What the player can earn and buy. */
namespace game {

/** Compares a value of the database with the target, a number, a truth or a text. */
struct Condition {
    std::string ValueKey, ComparisonOperator;
    json::value Target;
};
BOOST_DESCRIBE_STRUCT(Condition, (), (ValueKey, ComparisonOperator, Target))

struct Achievement {
    std::string TRN, NameLocKey, IconTRN, DescriptionLocKey, ToasterMessageLocKey;
    int Reward = 0;
    std::vector<Condition> Conditions;
};
BOOST_DESCRIBE_STRUCT(Achievement, (),
                      (TRN, NameLocKey, IconTRN, DescriptionLocKey, ToasterMessageLocKey, Reward, Conditions))

/** A bonus scene and the knot at which it starts. */
struct ItemSceneDescription {
    std::string TRN, Knot;
};
BOOST_DESCRIBE_STRUCT(ItemSceneDescription, (), (TRN, Knot))

struct ItemRewards {
    std::vector<std::string> Equipment;
    std::optional<ItemSceneDescription> Scene;
    std::string SpicyPicTrn;
};
BOOST_DESCRIBE_STRUCT(ItemRewards, (), (Equipment, Scene, SpicyPicTrn))

struct Item {
    std::string TRN, NameLocKey, DescriptionLocKey, LockedDescriptionLocKey, ChapterTRN, IconTRN;
    /** "possession", "clothing", "picture" or "scene". */
    std::string Category;
    int Cost = 0;
    std::optional<ItemRewards> Grants;
};
BOOST_DESCRIBE_STRUCT(Item, (),
                      (TRN, NameLocKey, DescriptionLocKey, LockedDescriptionLocKey, ChapterTRN, IconTRN, Category, Cost,
                       Grants))

}  // namespace game
