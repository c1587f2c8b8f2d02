#include "state/models/UserModel.h"

#include <gtest/gtest.h>

#include "content/data/DataManager.h"
#include "content/records/InteractiveFictionConfig.h"

using namespace game;

TEST(UserModel, AnUpdateChangesPeopleAndTakesNothingFromThem) {
    const auto data = std::make_shared<DataManager>(DataManagerConfig());
    data->UpdateData(FromJsonText<Records<Character>>(R"({
        "player": {"NameLocKey": "NEW_NAME"},
        "mira": {"SubjectPronoun": "She"},
        "robin": {"NameLocKey": "NEW_NAME", "OccupationLocKey": "NEW_JOB", "SubjectPronoun": "They"}})",
                                                      "characters"));
    Locator::Register<IDataManager>(data);
    Locator::Register(std::make_shared<InteractiveFictionConfig>(
        InteractiveFictionConfig{.PlayerTRN = "player", .PlayerPartnerTRN = "mira"}));
    UserModel user;
    Character &player = *user.PlayerCharacter, &partner = *user.PartnerCharacter;
    player.TRN = "player";
    player.UnlocalizableName = "Ada";
    player.OccupationLocKey = "BAKER";
    partner.TRN = "robin";
    partner.OccupationLocKey = "OLD_JOB";
    partner.SubjectPronoun = "He";
    user.PutIntoCatalogue();
    const auto told = [](const Character& character) {
        return character.NameLocKey + " " + character.UnlocalizableName + " " + character.OccupationLocKey + " " +
               character.SubjectPronoun;
    };
    EXPECT_EQ(told(*data->GetByTRN<Character>("player")), "NEW_NAME Ada BAKER ");
    EXPECT_EQ(told(*data->GetByTRN<Character>("robin")), "NEW_NAME  NEW_JOB He");
    EXPECT_EQ(user.PartnerCharacter, data->GetByTRN<Character>("robin")) << "Only new journeys have the new partner";

    data->RemoveData(user.PartnerCharacter);
    user.PutIntoCatalogue();
    EXPECT_EQ(told(*user.PartnerCharacter), "   She") << "Nobody else gets Robin's pronouns";
    Locator::Clear();
}
