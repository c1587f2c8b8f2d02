#include <gtest/gtest.h>

#include "../../avatar/Cast.h"
#include "avatar/model/AvatarCreatorConfig.h"
#include "avatar/model/AvatarCreatorConfigurationModel.h"
#include "avatar/model/FindRecord.h"
#include "avatar/model/Tags.h"
#include "ui/creator/parts/AvatarCreatorSubcategoryPanel.h"

namespace game {
namespace {

/** The closet offers no underwear, and an update lacks the tights. */
TEST(Undressing, NobodyStandsThereNakedOrLosesWhatTheyKeepOn) {
    Cast cast(60, 120, 1.0 / 60, {"AvatarCreatorConfig"});
    const auto data = Locator::Get<IDataManager>();
    const std::string catalogue = "trn:game:1:data:", legs = catalogue + "equipmentslot:legs";
    const auto tights = FindRecord<Equipment>(catalogue + "equipment:legs-tights");
    Model<AvatarCreatorConfigurationModel>().AvailableEquipments = std::make_shared<Records<Equipment>>(
        TaggableExtensions::FilterByTags(data->GetByType<Equipment>(), {"wardrobe"}, {"underwear"}));
    const auto avatar = cast.Show("player");
    cast.Wait(avatar->Equip(tights, {}));
    data->RemoveData(std::shared_ptr(data->GetByTRN<Equipment>(tights->TRN)));
    const Equipments before = avatar->Data().Equipments;

    const SubCategory stockings{.ContentTRN = legs, .StripsCharacter = true};
    cast.Wait(AvatarCreatorSubcategoryPanel::DressFor(stockings, *avatar));
    const auto bottom =
        FindRecord<Equipment>(avatar->Data().Equipments.At(catalogue + "equipmentslot:bottom").EquipmentTRN);
    EXPECT_TRUE(Contains(bottom->Tags, AvatarCreatorConfig::UnderwearTag()));
    cast.Wait(AvatarCreatorSubcategoryPanel::DressAgain(*avatar));
    const Equipments& after = avatar->Data().Equipments;
    EXPECT_EQ(after.Count(), before.Count());
    for (const auto& [slot, worn] : before) EXPECT_EQ(ToJson(after.At(slot)), ToJson(worn));
}

TEST(Undressing, AHeadscarfIsOnlyOutOfSightWhileHairIsChosen) {
    Cast cast(60, 60, 1.0 / 60, {"AvatarCreatorConfig"});
    const std::string catalogue = "trn:game:1:data:", hat = catalogue + "equipmentslot:hat";
    const auto avatar = cast.Show("player");
    avatar->SetTimescale(0);
    // Above the mouth, which moves all the same.
    cast.Look({0, 9.7f}, 0.4f);
    const auto look = [&] {
        cast.Run(1);
        const Picture picture = cast.Screen().Capture();
        return std::vector(picture.Pixels().begin(), picture.Pixels().end());
    };
    const auto putOn = [&](const std::string& piece) {
        cast.Wait(avatar->Equip(FindRecord<Equipment>(catalogue + "equipment:" + piece), {}));
        return look();
    };
    const auto bald = putOn("hair-bald"), covered = putOn("hat-shawl");
    const SubCategory hair{.ContentTRN = catalogue + "equipmentslot:hair"};
    cast.Wait(AvatarCreatorSubcategoryPanel::DressFor(hair, *avatar));
    EXPECT_EQ(look(), bald);
    EXPECT_NE(putOn("hair-afro"), bald);
    EXPECT_EQ(AvatarCreatorSubcategoryPanel::Dressed(avatar->Data()).Equipments.At(hat).EquipmentTRN,
              catalogue + "equipment:hat-shawl");
    putOn("hair-bald");
    cast.Wait(AvatarCreatorSubcategoryPanel::DressAgain(*avatar));
    EXPECT_EQ(look(), covered);
}

}  // namespace
}  // namespace game
