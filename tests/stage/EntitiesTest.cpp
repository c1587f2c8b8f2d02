#include <gmock/gmock.h>

#include "content/data/DataManager.h"
#include "framework/models/Store.h"
#include "stage/entities/Relationships.h"

using namespace game;

namespace {

class EntitiesTest : public testing::Test {
  protected:
    EntitiesTest() {
        Locator::Register(std::make_shared<Store>());
        Locator::Register<IDataManager>(Data);
        Add<TraitDefinition>({.TRN = "love", .MaximumValue = 100});
        Add<TraitDefinition>({.TRN = "nerve", .MinimumValue = -10, .MaximumValue = 10});
        Add<FlagDefinition>({.TRN = "known"});
        Add<TraitModifierDefinition>(
            {.TRN = "butterflies", .TraitTargets = {{"love", 20}, {"nerve", -4}}, .Tags = {"mood"}});
        Add<EntityDefinition>({.TRN = "mira", .Traits = {{"love", 90}}, .Flags = {{"known", true}}});
        EntitiesModelExtensions::CreateEntitiesBasedOnDefinitions(Entities);
    }
    ~EntitiesTest() { Locator::Clear(); }

    template <class T>
    void Add(T record) {
        Data->AddOrUpdateData(std::make_shared<T>(std::move(record)));
    }

    const std::shared_ptr<IDataManager> Data = std::make_shared<DataManager>(DataManagerConfig());
    EntitiesModel Entities;
};

TEST_F(EntitiesTest, ModifiersCountOnceAndWithinBounds) {
    const auto mira = Entities.GetEntity("mira");
    const auto butterflies = Data->GetByTRN<TraitModifierDefinition>("butterflies");
    const auto love = [&] { return EntityExtensions::GetTraitValue(mira, "love"); };
    EntityExtensions::AddModifier(mira, butterflies);
    EntityExtensions::AddModifier(mira, butterflies);
    EXPECT_EQ(love(), 100);
    EXPECT_EQ(EntityExtensions::AdjustTraitValue(mira, "love", -30), 80);
    EXPECT_EQ(EntityExtensions::GetTrait(mira, "love")->PreviousValue(), 100);
    EXPECT_FALSE(EntityExtensions::RemoveModifiersWithTag(mira, "weather"));
    EXPECT_TRUE(EntityExtensions::RemoveModifiersWithTag(mira, "mood"));
    EXPECT_EQ(love(), 60);
    EXPECT_EQ(EntityExtensions::SetTraitValue(mira, "love", -10), 0);

    EXPECT_EQ(EntityExtensions::AdjustTraitValue(mira, "luck", 5), 0);
    EXPECT_EQ(EntityExtensions::GetFlag(nullptr, "known"), nullptr);
}

TEST_F(EntitiesTest, SavedOnesMeetNewerContent) {
    const auto mira = Entities.GetEntity("mira");
    EntityExtensions::AddModifier(mira, Data->GetByTRN<TraitModifierDefinition>("butterflies"));
    EntityExtensions::SetFlagValue(mira, "known", false);
    const std::string saved = ToJson(*mira);
    EXPECT_EQ(saved,
              R"({"TRN":"mira","Traits":{"love":{"TRN":"love","BaseValue":90.0,"ModifiersValue":20.0}},)"
              R"("Flags":{"known":{"TRN":"known","CurrentValue":false}},"CurrentModifiersTRN":["butterflies"]})");

    Add<EntityDefinition>({.TRN = "mira", .Traits = {{"love", 5}, {"nerve", 3}}, .Flags = {{"known", true}}});
    Add<EntityDefinition>({.TRN = "jun", .Traits = {{"love", 7}}});
    Add<TraitModifierDefinition>(
        {.TRN = "butterflies", .TraitTargets = {{"love", 5}, {"nerve", -4}}, .Tags = {"mood"}});
    EntitiesModel loaded;
    loaded.Entities.Set("mira", std::make_shared<Entity>(FromJsonText<Entity>(saved, "mira")));
    EntitiesModelExtensions::SetEntityDefinitions(loaded);
    const auto again = loaded.GetEntity("mira");
    EXPECT_EQ(EntityExtensions::GetTraitValue(again, "love"), 95);
    EXPECT_EQ(EntityExtensions::GetTraitValue(again, "nerve"), -1);
    EXPECT_FALSE(EntityExtensions::GetFlagValue(again, "known"));
    EXPECT_EQ(EntityExtensions::GetTraitValue(loaded.GetEntity("jun"), "love"), 7);
    // A modifier that was applied before saving can be taken off again.
    EXPECT_TRUE(EntityExtensions::RemoveModifier(again, "butterflies"));
    EXPECT_EQ(EntityExtensions::GetTraitValue(again, "nerve"), 3);
}

TEST_F(EntitiesTest, PointsFindTheirTier) {
    const auto type = [](std::vector<std::pair<int, int>> tiers) {
        auto made = std::make_shared<RelationshipType>();
        for (const auto& [start, end] : tiers) made->Tiers.push_back({.StartValue = start, .EndValue = end});
        return made;
    };
    const auto whole = type({{0, 10}, {10, 50}, {50, 100}}), holed = type({{0, 10}, {20, 30}});
    const struct {
        std::shared_ptr<RelationshipType> Type;
        int Points, Start;
    } cases[] = {{whole, 10, 10}, {whole, 100, 50}, {whole, -5, 0}, {holed, 15, 0}, {holed, 29, 20}};
    for (const auto& [type, points, start] : cases) {
        EXPECT_EQ(RelationshipTypeExtension::GetRelationshipTierByPoints(type, points)->StartValue, start) << points;
    }
    EXPECT_EQ(RelationshipTypeExtension::GetRelationshipTierByPoints(type({}), 5), nullptr);
    EXPECT_EQ(RelationshipTypeExtension::GetRelationshipTypeHighestValue(type({})), 0);
}

}  // namespace
