/*
 * Checks which entries two dependency lists drop, in what order and with what notice to their
 * listeners, and which pictures the avatar creator asks for. The list tests share a fixture:
 * Listen collects removed names in `removed`, and Make builds a limited list that ranks its
 * entries by `importance`, so a test steers evictions by filling that map. The creator test stands
 * apart: it fills a DataManager, offers it through the Locator and compares exact, ordered results
 * for three ways of opening the creator.
 */
#include <gmock/gmock.h>

#include "avatar/look/AvatarPictures.h"
#include "avatar/model/AvatarSettings.h"
#include "content/data/DataManager.h"
#include "flow/dependencies/PersistentDependencies.h"

namespace game {
namespace {

using testing::ElementsAre;

struct DependenciesTest : testing::Test {
    std::vector<std::string> removed;
    std::map<std::string, int> importance;

    // `size` is the general limit, while SMALL gets 0. The ranking reads the map through `this`,
    // so the list must not outlive the fixture, and a name missing from the map counts as 0.
    QueueablePersistentDependencies Make(int size) {
        return {size, {{"SMALL", 0}}, [this](const std::string& trn, const std::string&) { return importance[trn]; }};
    }
    // The handler refers to the list and the fixture, so both have to live as long as the returned
    // connection is in use.
    template <class List>
    Connection Listen(List& list) {
        return list.OnDependencyRemoved.Subscribe([&](const std::string& trn, const std::string&) {
            // Listeners ask the list before they unload the asset.
            EXPECT_FALSE(list.Contains(trn));
            removed.push_back(trn);
        });
    }
};

TEST_F(DependenciesTest, AFullListLosesWhatMattersLeast) {
    auto list = Make(2);
    const Connection listening = Listen(list);
    EXPECT_TRUE(list.Add("used", "AVATAR"));
    EXPECT_FALSE(list.Add("used", "AVATAR"));
    EXPECT_TRUE(list.Add("near", "AVATAR"));
    importance = {{"used", 2}, {"near", 1}, {"next", 1}};
    // Both places are taken, by used (2) and near (1). far is not in the map and ranks 0, below
    // both, so it is refused and nobody is evicted.
    EXPECT_FALSE(list.Add("far", "AVATAR"));
    EXPECT_TRUE(removed.empty());
    // next ties with near at 1, and the tie goes to the newcomer.
    EXPECT_TRUE(list.Add("next", "AVATAR"));
    EXPECT_THAT(removed, ElementsAre("near"));

    EXPECT_FALSE(list.Add("any", "SMALL"));
    EXPECT_FALSE(list.Add(" ", "AVATAR"));
    // next (1) goes before used (2), although used was added first.
    list.RemoveAll();
    EXPECT_THAT(removed, ElementsAre("near", "next", "used"));
}

TEST_F(DependenciesTest, PersistentOnesStayUntilTheyAreRemoved) {
    PersistentDependencies list;
    const Connection listening = Listen(list);
    list.Add("a", "TEXTURE");
    list.Add("b", "SFX");
    list.Add("c", "SFX");
    list.Remove("b");
    // An unknown name is passed over without a notice.
    list.Remove("unknown");
    EXPECT_THAT(removed, ElementsAre("b"));
    list.RemoveAll();
    EXPECT_THAT(removed, ElementsAre("b", "a", "c"));
}

TEST(AvatarPicturesTest, TheCreatorNeedsWhatItOffers) {
    const auto data = std::make_shared<DataManager>(DataManagerConfig());
    Locator::Register<IDataManager>(data);
    Locator::Register(std::make_shared<RandomizerConfig>());
    data->UpdateData(FromJsonText<Records<BodyType>>(R"({
        "a": {"BodyTypeTag": "body-a", "Tags": ["look"], "IconTRNs": {"body-a": "icon-a"}, "BodyTypeEquipmentTRN": "skin-a"},
        "b": {"BodyTypeTag": "body-b", "Tags": ["secret"], "IconTRNs": {"body-b": "icon-b"}}})",
                                                     "bodies"));
    data->UpdateData(
        FromJsonText<Records<EquipmentSlot>>(R"({"body": {}, "top": {"IsOutfitPiece": true}, "hair": {}})", "slots"));
    data->UpdateData(FromJsonText<Records<EquipmentType>>(
        R"({"body": {"EquipmentSlotTRN": "body"}, "top": {"EquipmentSlotTRN": "top"}, "hair": {"EquipmentSlotTRN": "hair"}})",
        "types"));
    data->UpdateData(FromJsonText<Records<Equipment>>(R"({
        "skin-a": {"TypeTRN": "body", "Tags": ["look"], "SpritesTRN": ["skin"]},
        "tee": {"TypeTRN": "top", "Tags": ["look"], "SpritesTRN": ["tee"], "IconTRNs": {"body-a": "icon-tee", "body-b": "-"}},
        "bob": {"TypeTRN": "hair", "Tags": ["look"], "SpritesTRN": ["bob"], "IconTRNs": {"body-a": " "}},
        "cape": {"TypeTRN": "top", "Tags": ["secret"], "SpritesTRN": ["cape"]}})",
                                                      "pieces"));
    data->UpdateData(FromJsonText<Records<TexturePaint>>(
        R"({"red": {"TextureTRN": "red", "Tags": ["look"]}, "gold": {"TextureTRN": "gold", "Tags": ["secret"]}})",
        "paints"));
    // No category lists "unlisted", so tab-unlisted must not turn up in the results below.
    data->UpdateData(FromJsonText<Records<SubCategory>>(R"({
        "tops": {"SubcategoryType": 1, "ContentTRN": "top", "SelectedIconTRN": "tab-tops"},
        "hair": {"SubcategoryType": 1, "ContentTRN": "hair", "SelectedIconTRN": "tab-hair"},
        "unlisted": {"SubcategoryType": 1, "ContentTRN": "top", "SelectedIconTRN": "tab-unlisted"}})",
                                                        "subcategories"));
    data->UpdateData(FromJsonText<Records<Category>>(R"({
        "clothes": {"CategoryType": 1, "SubcategoriesTRN": ["tops"], "SelectedIconTRN": "tab-clothes"},
        "head": {"CategoryType": 1, "SubcategoriesTRN": ["hair"], "SelectedIconTRN": "tab-head"}})",
                                                     "categories"));

    // These kinds get empty tables, so the paints expected below can come from the TexturePaint
    // records alone.
    data->UpdateData(Records<FloatParametersPaint>());
    data->UpdateData(Records<TexturesFloatParametersPaint>());
    data->UpdateData(Records<EquipmentSet>());

    const auto player = std::make_shared<Avatar>(Avatar{.BodyTypeTRN = SubscribableValue<std::string>("a")});
    AvatarPictures few, all, wardrobe;
    // Without the second argument set, tee and bob stay out. The skin still comes, as body a names
    // it for its own equipment.
    few.AddCreator({.IncludeTags = {"look"}}, false);
    EXPECT_THAT(few.TRNs(), ElementsAre("icon-a", "tab-clothes", "tab-head", "tab-tops", "tab-hair", "skin", "red"));
    // Now the pieces come too, an icon ahead of its sprite. The blank icon of bob is dropped while
    // its sprite stays.
    all.AddCreator({.IncludeTags = {"look"}}, true);
    EXPECT_THAT(all.TRNs(), ElementsAre("icon-a", "tab-clothes", "tab-head", "tab-tops", "tab-hair", "skin", "icon-tee",
                                        "tee", "bob", "red"));
    // In editor mode the body icon goes, and so do the hair tabs: top is marked as an outfit piece
    // and hair is not.
    wardrobe.AddCreator({.InitialAvatar = player, .IncludeTags = {"look"}, .IsInAvatarEditorMode = true}, false);
    EXPECT_THAT(wardrobe.TRNs(), ElementsAre("tab-clothes", "tab-tops", "skin", "red"));
    Locator::Clear();
}

}  // namespace
}  // namespace game
