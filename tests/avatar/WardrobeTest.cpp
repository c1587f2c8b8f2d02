/*
 * Tests how clothes are put on, remembered, checked and offered, against a tiny catalogue that the
 * fixture registers in the Locator anew for each of its tests. Most of them change the avatar's
 * record directly or through the Wardrobe that is bound to it, then compare the record with what
 * should be worn. Others put saved people into the catalogue, send them through JSON, or ask the
 * filters what the avatar creator has to show. Expected names follow from the slots' rules: a top
 * needs a bottom, and a dress excludes both.
 */
#include "avatar/look/Wardrobe.h"

#include <gmock/gmock.h>

#include "avatar/AvatarElementStateService.h"
#include "avatar/model/AvatarExtensions.h"
#include "avatar/model/AvatarsModel.h"
#include "avatar/model/ElementFilters.h"
#include "avatar/model/Paints.h"
#include "avatar/model/Tags.h"
#include "content/data/DataManager.h"
#include "framework/models/Store.h"
#include "state/Character.h"
#include "state/models/GameStateModel.h"

using namespace game;
using testing::ElementsAre;

namespace {

/** A small catalogue. A piece is named like its slot, and a sign: "top+" goes into "top". */
struct WardrobeTest : testing::Test {
    // The members below are initialised before this body runs, so the Wardrobe already exists when
    // the catalogue is registered; its construction must not depend on the records.
    WardrobeTest() {
        Debug::Configure({.LogType = LogType::Exception});
        const auto catalogue = std::make_shared<DataManager>(DataManagerConfig());
        Locator::Register<IDataManager>(catalogue);
        IDataManager& data = *catalogue;
        // Top and bottom both give way to the dress and the dress to them, while hair conflicts
        // with nothing and is no garment. Only the top has paints, and the first of them, white,
        // is what a new top gets.
        data.UpdateData(FromJsonText<Records<EquipmentSlot>>(R"({
            "hair": {},
            "top": {"EquipmentSlotsTRNToUnequip": ["dress"], "RequiredEquipmentSlotTRN": ["bottom"],
                    "IsGarmentSlot": true, "IsOutfitPiece": true,
                    "Painter": "texture-painter", "SlotPaintsTRN": ["white", "red"]},
            "bottom": {"EquipmentSlotsTRNToUnequip": ["dress"], "IsGarmentSlot": true, "IsOutfitPiece": true},
            "dress": {"EquipmentSlotsTRNToUnequip": ["top", "bottom"], "IsGarmentSlot": true, "IsOutfitPiece": true}})",
                                                             "slots"));
        Records<EquipmentType> types;
        Records<Equipment> pieces;
        for (const auto& [slot, record] : data.GetByType<EquipmentSlot>()) {
            // Each type is named like its slot, so a piece with the type "top" finds its way into
            // the slot "top".
            types.Set(slot, std::make_shared<EquipmentType>(EquipmentType{.EquipmentSlotTRN = slot}));
            for (const char* const sign : {"+", "*"}) {
                pieces.Set(slot + sign, std::make_shared<Equipment>(Equipment{.TypeTRN = slot, .SpritesTRN = {slot}}));
            }
        }
        data.UpdateData(std::move(types));
        data.UpdateData(std::move(pieces));
        // The bodies differ in the slots they list: tall has no dress, small has none at all, and
        // wide has all four but no tag.
        data.UpdateData(FromJsonText<Records<BodyType>>(
            R"({"tall": {"BodyTypeTag": "tall", "EquipmentSlotsTRN": ["hair", "top", "bottom"]},
                "small": {"BodyTypeTag": "small"},
                "wide": {"EquipmentSlotsTRN": ["hair", "top", "bottom", "dress"]}})",
            "bodies"));
    }
    ~WardrobeTest() override { Locator::Clear(); }

    // Joins the names in the order of the record, so the expected strings also tell which slot was
    // entered first. A slot without a piece adds nothing and cannot be seen here.
    std::string Worn() const {
        std::string worn;
        for (const auto& [slot, piece] : avatar.Equipments) worn += piece.EquipmentTRN;
        return worn;
    }
    void PutOn(const std::string& piece) { wardrobe.PutOn(*FindRecord<Equipment>(piece)); }
    /** Removes empty slots from the record, as changing clothes does in the end. */
    void ForgetEmptySlots() {
        // Loops over a copy, because removing entries from the record itself would disturb the
        // loop.
        for (const auto& [slot, worn] : Equipments(avatar.Equipments)) {
            if (worn.EquipmentTRN.empty()) avatar.Equipments.Remove(slot);
        }
    }

    // Has to stand before the wardrobe, which is initialised with it. Tests may replace the
    // avatar's clothes between two calls and the wardrobe works on the new ones.
    Avatar avatar;
    Wardrobe wardrobe{avatar};
};

TEST(Catalogue, OneDamagedGarmentDoesNotCostTheOthers) {
    // Tags should be a list and a record an object, so "hat" and "scarf" cannot be read. Their
    // names stay in the table with a null record, which is why Find is dereferenced here without a
    // check, and "boots" after them is still read.
    const auto clothes = FromJsonText<Records<Equipment>>(
        R"({"hat": {"Tags": 5}, "scarf": 7, "boots": {"TypeTRN": "shoes"}})", "clothes");
    EXPECT_EQ(*clothes.Find("hat"), nullptr);
    EXPECT_EQ(*clothes.Find("scarf"), nullptr);
    EXPECT_EQ((*clothes.Find("boots"))->TypeTRN, "shoes");
}

TEST_F(WardrobeTest, PiecesMakeRoomForEachOtherAndComeBack) {
    // The steps build on each other. In the last one the bottom drives out the dress, and the top
    // that returns is top*, the latest one worn, not the top+ that it replaced earlier.
    const std::pair<const char*, const char*> steps[] = {
        {"hair+", "hair+"},
        {"bottom*", "hair+bottom*"},
        {"top+", "hair+bottom*top+"},
        {"dress+", "hair+dress+"},     // both make room
        {"top*", "hair+bottom*top*"},  // the trousers come back, the old top does not
        {"dress*", "hair+dress*"},
        {"dress+", "hair+dress+"},  // nothing comes back between two dresses
        {"bottom+", "hair+bottom+top*"}};
    for (const auto& [piece, worn] : steps) {
        PutOn(piece);
        EXPECT_EQ(Worn(), worn) << "after " << piece;
    }
}

TEST_F(WardrobeTest, NobodyGoesWithoutTrousers) {
    // The top's slot requires a bottom and none was ever worn, so bottom+, the first in the
    // catalogue, is added after it.
    PutOn("top+");
    EXPECT_EQ(Worn(), "top+bottom+");
    // A slot with a colour but no piece counts as bare. Its entry already stands first in the
    // record, so the trousers are named before the top this time.
    avatar.Equipments = {{"bottom", {"", "blue"}}, {"dress", {"dress+", ""}}};
    PutOn("top*");
    EXPECT_EQ(Worn(), "bottom+top*");
}

TEST_F(WardrobeTest, UnderwearDoesNotComeBackByItself) {
    const auto data = Locator::Get<IDataManager>();
    data->AddOrUpdateData(
        std::make_shared<Equipment>(Equipment{.TRN = "bottom-briefs", .TypeTRN = "bottom", .Tags = {"underwear"}}));
    // The briefs replace bottom* and are then what the dress drives out. With the top, neither
    // returns: the briefs because of their tag, bottom* because it was no longer worn when the
    // dress came. So the bottom slot gets bottom+.
    for (const char* const piece : {"bottom*", "bottom-briefs", "dress+"}) PutOn(piece);
    // Without the leftover entries the order starts afresh, with the top before the bottom.
    ForgetEmptySlots();
    PutOn("top+");
    EXPECT_EQ(Worn(), "top+bottom+");
}

TEST_F(WardrobeTest, PiecesHaveTheColourOfTheirSlot) {
    const auto colour = [&] { return avatar.Equipments.At("top").PaintTRN; };
    PutOn("top+");
    EXPECT_EQ(colour(), "white");
    // The choice of red has to outlast the dress, although the top's entry is then removed from
    // the record's Equipments altogether.
    avatar.Equipments["top"].PaintTRN = "red";
    PutOn("dress+");
    ForgetEmptySlots();
    // A later session, which has no memory but the record, brings pieces back as well.
    Wardrobe(avatar).PutOn(*FindRecord<Equipment>("bottom+"));
    EXPECT_EQ(Worn(), "bottom+top+");
    EXPECT_EQ(colour(), "red");

    // The colour was chosen while nothing was worn there.
    avatar.Equipments = {{"top", {"", "white"}}};
    // Forgets the clothes that were taken off, so that the red top from above has no part in what
    // follows.
    avatar.UnequippedEquipments.clear();
    wardrobe.TidyUp();
    PutOn("top*");
    EXPECT_EQ(colour(), "white");
}

// A piece may bring a paint of its own. The record then keeps an empty PaintTRN, and PaintOf works
// out the colour to show; a paint chosen for the slot goes before the piece's own.
TEST_F(WardrobeTest, PiecesComeInTheirOwnColoursUntilOneIsChosen) {
    const auto data = Locator::Get<IDataManager>();
    for (const auto& [trn, paint] : {std::pair("coat", "navy"), std::pair("cape", "plum")}) {
        data->AddOrUpdateData(std::make_shared<Equipment>(
            Equipment{.TRN = trn, .TypeTRN = "top", .PaintTRN = paint, .SpritesTRN = {trn}}));
    }
    const auto shown = [&] { return AvatarExtensions::PaintOf(avatar.Equipments.At("top")); };
    // The cape comes after the coat and still shows plum: the navy of the coat was never written
    // into the slot, so it is not carried over.
    for (const auto& [piece, colour] : {std::pair("coat", "navy"), std::pair("cape", "plum")}) {
        PutOn(piece);
        EXPECT_EQ(avatar.Equipments.At("top").PaintTRN, "");
        EXPECT_EQ(shown(), colour);
    }
    avatar.Equipments["top"].PaintTRN = "red";
    PutOn("coat");
    EXPECT_EQ(shown(), "red");
    // ChangeInto takes over the outfit's entry with its empty paint, so the red chosen for the
    // slot gives way to the coat's navy. PutOn, just above, kept the red.
    wardrobe.ChangeInto({{"top", {"coat", ""}}});
    EXPECT_EQ(shown(), "navy") << "an outfit keeps its colours";
}

TEST_F(WardrobeTest, WhatDoesNotFitIsTakenOut) {
    avatar.BodyTypeTRN = std::string("tall");
    // Only the hair is in order. The top's slot holds a bottom, the bottom's slot has a colour but
    // no piece, tall people have no slot for dresses, and "wings" is no slot of the catalogue. The
    // red stays on the hair even though its slot lists no paints.
    avatar.Equipments = {{"hair", {"hair+", "red"}},
                         {"top", {"bottom+", ""}},
                         {"bottom", {"", "blue"}},
                         {"dress", {"dress+", ""}},
                         {"wings", {"hair+", ""}}};
    avatar.ActivePainters = {{"SkinSaturation", {}}, {"Light", {}}};
    avatar.Outfits = {{"Gala", avatar.Equipments}};
    avatar.Validate();
    const Equipments valid{{"hair", {"hair+", "red"}}};
    // Outfits are checked by the same rules as the clothes that are worn, so the copy in "Gala"
    // shrinks to the hair as well.
    EXPECT_EQ(avatar.Equipments, valid);
    EXPECT_EQ(avatar.Outfits.At("Gala"), valid);
    EXPECT_EQ(avatar.ActivePainters.Count(), 1u);
}

// Pieces that the catalogue does not know are kept in the record and replaced only in what is
// shown. That is the difference from the test above, where a known piece in the wrong slot is
// thrown out.
TEST_F(WardrobeTest, WhatAnUpdateLacksIsStillTheirs) {
    const auto data = Locator::Get<IDataManager>();
    data->UpdateData(Records<EquipmentSet>());
    // The catalogue does not even know where capes are worn.
    const Equipments own{
        {"hair", {"hair*", "red"}}, {"top", {"top*", ""}}, {"bottom", {"bottom+", ""}}, {"cape", {"cape+", ""}}};
    // The wide body has a slot for dresses, which the steps below need.
    avatar.BodyTypeTRN = std::string("wide");
    avatar.Equipments = own;
    Equipments gala = own;
    gala.Set("cape", {"cape*", ""});
    avatar.Outfits = {{"Gala", gala}};
    for (const char* const piece : {"hair*", "top*"})
        data->RemoveData(std::shared_ptr(data->GetByTRN<Equipment>(piece)));

    const Equipments seen = AvatarExtensions::AsSeen(avatar).Equipments;
    EXPECT_EQ(seen.At("hair"), (EquipmentData{"hair+", "red"}));
    EXPECT_EQ(seen.At("top").EquipmentTRN, "top+");

    // The record is emptied before PutOn runs, and the wardrobe has to fill it again from the set
    // it is given, lost pieces included.
    wardrobe.PutOn(std::exchange(avatar.Equipments, {}));
    PutOn("dress+");
    // The dress drives out top* although that piece has no record any more, which shows that the
    // slot decides here. The cape is left alone.
    EXPECT_EQ(Worn(), "hair*cape+dress+");
    PutOn("bottom+");
    avatar.Validate();
    avatar.UpdateOutfitsWithNonOutfitsEquipments();
    // Compared slot by slot, so further entries or another order would not matter. Here top* is
    // back because bottom+ drove out the dress, and "Gala" still has its own cape*.
    for (const auto& [slot, piece] : own) EXPECT_EQ(avatar.Equipments.At(slot), piece);
    for (const auto& [slot, piece] : gala) EXPECT_EQ(avatar.Outfits.At("Gala").At(slot), piece);

    for (const char* const piece : {"dress+", "dress*"}) data->RemoveData(data->GetByTRN<Equipment>(piece));
    avatar.Equipments = {{"dress", {"dress+", ""}}};
    const Equipments decent = AvatarExtensions::AsSeen(avatar).Equipments;
    EXPECT_EQ(decent.At("top"), (EquipmentData{"top+", "white"})) << "No dress is left";
    EXPECT_EQ(decent.At("bottom").EquipmentTRN, "bottom+");
}

TEST_F(WardrobeTest, OutfitsDecideAboutGarmentsOnly) {
    avatar.Equipments = {{"hair", {"hair+", ""}}, {"top", {"top+", ""}}};
    avatar.Outfits = {{"Gala", {{"hair", {"hair*", ""}}, {"top", {"top*", ""}}}}};
    // Hair is no garment slot, so the hair+ worn now replaces the hair* of "Gala". The top is one,
    // so the outfit keeps top* and does not take over top+.
    avatar.UpdateOutfitsWithNonOutfitsEquipments();
    EXPECT_EQ(avatar.Outfits.At("Gala"), (Equipments{{"top", {"top*", ""}}, {"hair", {"hair+", ""}}}));
}

TEST_F(WardrobeTest, GlassesStayOnWithEveryOutfitThatHasNoneOfItsOwn) {
    avatar.Equipments = {{"glasses", {"round", ""}}, {"top", {"top+", ""}}};
    avatar.Outfits = {{"Gala", {{"top", {"top*", ""}}, {"hat", {"tiara", ""}}}}, {"Rain", {{"hat", {"scarf", ""}}}}};
    // The first argument names the slots to treat, the second what was worn there with the outfits
    // so far. The scarf in "Rain" matches it and goes, as no hat is worn now; the tiara does not
    // match and stays. The top is not among the slots, so "Rain" gets none.
    avatar.WearWithEveryOutfit({"glasses", "hat"}, {{"hat", {"scarf", ""}}});
    EXPECT_EQ(avatar.Outfits.At("Gala"),
              (Equipments{{"top", {"top*", ""}}, {"hat", {"tiara", ""}}, {"glasses", {"round", ""}}}));
    EXPECT_EQ(avatar.Outfits.At("Rain"), (Equipments{{"glasses", {"round", ""}}}));
}

TEST_F(WardrobeTest, SavedPeopleMeetNewerContent) {
    const auto data = Locator::Get<IDataManager>();
    // Cuts the sign off the garment to get its slot: "bottom+" goes into "bottom".
    const auto dress = [](const std::string& hair, const std::string& garment) {
        return Equipments{{garment.substr(0, garment.size() - 1), {garment, ""}}, {"hair", {hair, ""}}};
    };
    for (const char* const trn : {"ana", "ben", "cleo"}) {
        data->AddOrUpdateData(std::make_shared<Character>(Character{.TRN = trn, .AvatarTRN = trn}));
        // In the catalogue all three are small and have the same three outfits, so the differences
        // below come from the saved data and the chosen outfits.
        data->AddOrUpdateData(std::make_shared<Avatar>(Avatar{.TRN = trn,
                                                              .BodyTypeTRN{"small"},
                                                              .Equipments = dress("hair+", "top+"),
                                                              .Outfits = {{"Default", dress("hair+", "top+")},
                                                                          {"Gala", dress("hair+", "bottom+")},
                                                                          {"Ball", dress("hair+", "dress+")}}}));
    }
    AvatarsModel model;
    Locator::Register(std::make_shared<Store>());
    // Ben wears a fixed outfit and Cleo one that is chosen by tags; Ana has no entry. This decides
    // whether saved clothes count for the first two.
    Model<GameStateModel>().CharacterOutfits = {{"ben", "Gala"}, {"cleo", GameStateModel::CHOSEN_BY_TAGS}};
    // Ana was made by the player, the others have only changed clothes.
    model.AddAvatarData({.TRN = "ana",
                         .BodyTypeTRN{"tall"},
                         .Equipments = dress("hair*", "top*"),
                         .Outfits = {{"Default", dress("hair*", "top*")}}});
    for (const char* const trn : {"ben", "cleo"})
        model.AddClothes({.TRN = trn, .BodyTypeTRN{"small"}, .Equipments = dress("hair*", "bottom*")});
    model.PutIntoCatalogue();
    // Looked up after PutIntoCatalogue, so that these are the records as the catalogue holds them
    // now.
    const auto ana = FindRecord<Avatar>("ana"), ben = FindRecord<Avatar>("ben"), cleo = FindRecord<Avatar>("cleo");
    EXPECT_EQ(ana->Outfits.At("Default"), dress("hair*", "top*"));
    // The garment comes from the catalogue's outfit, the hair from the player's own Ana.
    EXPECT_EQ(ana->Outfits.At("Gala"), dress("hair*", "bottom+"));
    EXPECT_EQ(ana->Outfits.At("Ball"), dress("hair*", "top*")) << "Tall people wear no dresses";
    // Ben's named outfit wins over his saved bottom*. Cleo keeps hers, as no outfit is fixed for
    // her. Both have the catalogue's hair+, since for people who have only changed clothes the
    // saved hair* is not taken over.
    EXPECT_EQ(ben->Equipments, (Equipments{{"hair", {"hair+", ""}}, {"bottom", {"bottom+", ""}}}));
    EXPECT_EQ(cleo->Equipments, (Equipments{{"hair", {"hair+", ""}}, {"bottom", {"bottom*", ""}}}));
    EXPECT_EQ(ben->Outfits.Count(), 3u);
}

TEST_F(WardrobeTest, RecordsComeBackFromFilesAsTheyWere) {
    avatar.TRN = "ana";
    avatar.BodyTypeTRN = std::string("tall");
    avatar.Equipments = {{"top", {"top+", "red"}}};
    avatar.MorphTargetValues = {{"waist", 0.3f}};
    avatar.IsStripped = true;
    AvatarsModel model;
    model.AddAvatarData(avatar);
    avatar.Equipments["top"].PaintTRN = "blue";
    // The same TRN again replaces the first entry, so one record is left and it has the blue top.
    model.AddAvatarData(avatar);
    const auto read = FromJsonText<AvatarsModel>(ToJson(model), "avatars");
    ASSERT_EQ(read.AvatarsData.size(), 1u);
    // Equals passes over IsStripped, which is true in the avatar but does not come back from the
    // file.
    EXPECT_TRUE(read.AvatarsData[0].Equals(avatar));
    EXPECT_FALSE(read.AvatarsData[0].IsStripped);
    // Even 0.00001 makes a difference to Equals, so the 0.3 must have come through the text
    // without such a loss.
    avatar.MorphTargetValues["waist"] = 0.30001f;
    EXPECT_FALSE(read.AvatarsData[0].Equals(avatar));
}

TEST_F(WardrobeTest, TagsOfBodiesAreAQuestionOfTheirOwn) {
    // One of the wanted tags is enough, as "light" shows. "tall" and "small" are tags of bodies
    // and are judged apart: "warm" does not make up for the wrong body, and excluding "tall" turns
    // nothing away.
    const struct {
        Texts Include, Exclude, Tags;
        bool Passes;
    } cases[] = {{{}, {}, {}, true},
                 {{"warm"}, {}, {}, false},
                 {{"warm", "tall"}, {}, {"warm", "tall"}, true},
                 {{"warm", "tall"}, {}, {"warm", "small"}, false},
                 {{"warm", "light"}, {}, {"light"}, true},
                 {{}, {"warm"}, {"warm"}, false},
                 {{}, {"tall"}, {"tall"}, true}};
    for (const auto& [include, exclude, tags, passes] : cases) {
        EXPECT_EQ(TagFilter(include, exclude).Passes(tags), passes)
            << testing::PrintToString(include) << testing::PrintToString(exclude) << testing::PrintToString(tags);
    }
}

TEST_F(WardrobeTest, TheCreatorOffersWhatHasSomethingInIt) {
    Locator::Register<IAvatarElementStateService, AvatarElementStateService>();
    const auto data = Locator::Get<IDataManager>();
    // The paint "missing" has no record, so "faded" is all there is to offer for the light.
    data->AddOrUpdateData(std::make_shared<EquipmentSlot>(
        EquipmentSlot{.TRN = "light", .Painter = PainterIds::FLOAT_PARAMETERS, .SlotPaintsTRN = {"faded", "missing"}}));
    data->UpdateData(FromJsonText<Records<FloatParametersPaint>>(R"({"faded": {"Tags": ["look"]}})", "paints"));
    data->UpdateData(FromJsonText<Records<SubCategory>>(R"({
        "hair": {"SubcategoryType": 1, "ContentTRN": "hair"},
        "tops": {"SubcategoryType": 1, "ContentTRN": "top"},
        "secret": {"SubcategoryType": 1, "ContentTRN": "top", "Hide": true},
        "dresses": {"SubcategoryType": 1, "ContentTRN": "dress"},
        "light": {"SubcategoryType": 2, "ContentTRN": "light"},
        "lost": {"SubcategoryType": 1, "ContentTRN": "nowhere"}})",
                                                        "subcategories"));
    // "clothes" names one subcategory for each reason to be left out: "secret" is hidden,
    // "dresses" may not suit the body, "lost" leads to an unknown slot, and "gone" has no record.
    data->UpdateData(FromJsonText<Records<Category>>(R"({
        "bodies": {"CategoryType": 0},
        "head": {"CategoryType": 1, "SubcategoriesTRN": ["hair"]},
        "clothes": {"CategoryType": 1, "SubcategoriesTRN": ["secret", "tops", "dresses", "lost", "gone"],
                    "OrderInAvatarEditorMode": 0},
        "looks": {"CategoryType": 1, "SubcategoriesTRN": ["tops"]},
        "mood": {"CategoryType": 2, "SubcategoriesTRN": ["light"]}})",
                                                     "categories"));
    // With outfits only, "looks" drops out although it has the same tops as "clothes", which alone
    // has an OrderInAvatarEditorMode. The small body has no slots, which leaves the bodies and the
    // light. Excluding "look" takes away the only paint of the light, and the mood with it.
    const struct {
        const char* Body;
        bool OnlyOutfits;
        ElementFilters Filters;
        std::string Offered;
    } cases[] = {{"tall", false, {}, "bodies head(hair) clothes(tops) looks(tops) mood(light) "},
                 {"tall", true, {}, "clothes(tops) "},
                 {"small", false, {}, "bodies mood(light) "},
                 {"tall", false, {.ExcludeTags = {"look"}}, "bodies head(hair) clothes(tops) looks(tops) "}};
    for (const auto& [bodyName, onlyOutfits, filters, expected] : cases) {
        const BodyType& body = *FindRecord<BodyType>(bodyName);
        const auto& pieces = data->GetByType<Equipment>();
        std::string offered;
        // Writes each category with its subcategories in brackets and a space after it, as in
        // "head(hair) ". A category without any is just its name, like "bodies ".
        for (const auto& [trn, category] : filters.Categories(onlyOutfits, body, pieces)) {
            offered += trn;
            for (const auto& [sub, record] : filters.Subcategories(*category, onlyOutfits, body, pieces)) {
                offered += "(" + sub + ")";
            }
            offered += " ";
        }
        EXPECT_EQ(offered, expected) << bodyName << onlyOutfits;
    }
}

}  // namespace
