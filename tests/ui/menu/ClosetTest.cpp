#include <gtest/gtest.h>

#include "content/data/DataManager.h"
#include "framework/Debug.h"
#include "ui/menu/people/AvatarEditing.h"

using namespace game;

TEST(ClosetTest, KeepsWhatOutfitsWear) {
    const auto catalogue = std::make_shared<DataManager>(DataManagerConfig());
    Locator::Register<IDataManager>(catalogue);
    IDataManager& data = *catalogue;
    data.UpdateData(FromJsonText<Records<BodyType>>(R"({"tall": {"BodyTypeTag": "tall"}})", "bodies"));
    data.UpdateData(FromJsonText<Records<Equipment>>(R"({
        "coat": {"Tags": ["wardrobe"]},
        "gift": {"Tags": ["reward"]},
        "pyjamas": {"Tags": ["wardrobe", "night"]},
        "slip": {"Tags": ["underwear"]},
        "crown": {"Tags": ["reward"]}})",
                                                     "pieces"));
    Avatar avatar;
    avatar.Outfits = {
        {"Gala", {{"top", {"gift", ""}}, {"under", {"slip", ""}}, {"hat", {"lost", ""}}, {"coat", {"coat", ""}}}}};
    std::string closet;
    for (const auto& [trn, piece] : ClosetFor(avatar, {"wardrobe"}, {"night"}, {"underwear"})) closet += trn + " ";
    Locator::Clear();
    EXPECT_EQ(closet, "coat gift ");
}
