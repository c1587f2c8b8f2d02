#include <gtest/gtest.h>

#include "content/data/DataManager.h"
#include "content/records/InteractiveFictionConfig.h"
#include "framework/models/Store.h"
#include "stage/entities/EntitiesModel.h"
#include "state/Character.h"
#include "state/database/DbService.h"
#include "ui/menu/home/HomePeople.h"

using namespace game;

TEST(HomePeopleTest, WithWhomTheJourneyEndedComesBeforeTheFastestHeart) {
    IDbService::State state = {{"default.relationship-points-trait-trn", "love"},
                               {"default.relationship-type-trait-trn", "type"}};
    Locator::Register(std::make_shared<Store>());
    Locator::Register<IDbService>(std::make_shared<DbService>(state));
    Locator::Register(std::make_shared<InteractiveFictionConfig>(
        InteractiveFictionConfig{.CharacterInBioFlagTRN = "known", .KnownByPlayerFlagTRN = "known"}));
    const std::shared_ptr<IDataManager> data = std::make_shared<DataManager>(DataManagerConfig());
    Locator::Register(data);
    data->UpdateData(
        FromJsonText<Records<TraitDefinition>>(R"({"love": {"MaximumValue": 100}, "type": {}})", "traits"));
    data->UpdateData(FromJsonText<Records<FlagDefinition>>(R"({"known": {}})", "flags"));
    data->UpdateData(FromJsonText<Records<RelationshipType>>(R"({"romance": {}})", "types"));
    for (const auto& [name, love, isKnown] :
         {std::tuple("zola", 90, true), {"mira", 20, true}, {"jun", 95, false}, {"voice", 99, true}}) {
        data->AddOrUpdateData(std::make_shared<Character>(
            Character{.TRN = name, .AvatarTRN = name == std::string("voice") ? "" : name, .EntityTRN = name}));
        data->AddOrUpdateData(std::make_shared<EntityDefinition>(EntityDefinition{
            .TRN = name, .Traits = {{"love", static_cast<float>(love)}, {"type", 0}}, .Flags = {{"known", isKnown}}}));
    }
    EntitiesModelExtensions::CreateEntitiesBasedOnDefinitions(Model<EntitiesModel>());

    HomePeople people;
    people.companionKey = "companion";
    for (const auto& [companion, shown] : {std::pair("", "zola"), {"mira", "mira"}, {"jun", "zola"}}) {
        Locator::Get<IDbService>()->Save("companion", companion);
        EXPECT_EQ(people.Admirer(), shown) << companion;
    }
    Locator::Clear();
}
