#include <gtest/gtest.h>

#include "../../avatar/Cast.h"
#include "avatar/IAvatarElementStateService.h"
#include "avatar/model/FindRecord.h"
#include "framework/models/Store.h"
#include "ui/creator/AvatarCreatorRuntimeAvatarHandlerService.h"

namespace game {
namespace {

const std::string CATALOGUE = "trn:game:1:data:";

/** Two evening outfits hang in front of the mirror; one of them has a gown that has to be paid for. */
TEST(SmallOffer, WhoComesInOtherClothesLeavesInWhatIsOffered) {
    Cast cast(60, 120, 1.0 / 60, {"AvatarCreatorConfig", "DbService"});
    const auto data = Locator::Get<IDataManager>();
    for (const std::string name : {"dining-car", "maitre"}) {
        const auto set = std::make_shared<EquipmentSet>(*FindRecord<EquipmentSet>(CATALOGUE + "equipmentset:" + name));
        set->Tags.push_back("gala");
        if (name == "dining-car") set->EquipmentTRNs.front() = CATALOGUE + "equipment:dress-gown";
        data->AddOrUpdateData(set);
    }
    auto& configuration = Model<AvatarCreatorConfigurationModel>();
    configuration.ForceDressAvatar = true;
    configuration.AvailableEquipments = std::make_shared<Records<Equipment>>(data->GetByType<Equipment>());
    auto& model = Model<AvatarCreatorModel>();
    AvatarCreatorRuntimeAvatarHandlerService mirror(
        std::make_shared<AvatarRandomizer>(Locator::Get<RandomizerConfig>()), Locator::Get<AvatarCreatorConfig>());

    const auto traveller = cast.Show("player");
    const Avatar travelling = traveller->Data();
    cast.Wait(traveller->Equip(FindRecord<Equipment>(CATALOGUE + "equipment:shoes-rubber"), {}));
    const Avatar inOtherShoes = traveller->Data();
    for (const auto& [offer, look, shoes] :
         {std::tuple("gala", travelling, "shoes-brogues"), std::tuple("gala", inOtherShoes, "shoes-brogues"),
          std::tuple("wardrobe", inOtherShoes, "shoes-rubber")}) {
        configuration.IncludeEquipmentTags = std::make_shared<Texts>(Texts{offer});
        model.InitialAvatar = look;
        cast.Wait(mirror.InstantiateInitialAvatar({}));
        const auto& worn = model.RuntimeAvatar.Value()->Data().Equipments;
        EXPECT_EQ(worn.At(CATALOGUE + "equipmentslot:shoes").EquipmentTRN, CATALOGUE + "equipment:" + shoes) << offer;
    }
    model = {};
}

}  // namespace
}  // namespace game
