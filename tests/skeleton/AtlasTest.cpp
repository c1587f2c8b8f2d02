/*
 * Reads small atlas texts and checks three things: the pages and regions that come out, the way
 * from a pixel of a picture to its pixel on the page, and the refusal of damaged texts. Each text
 * goes to the constructor as a string. The name beside it comes back at the front of error
 * messages.
 */
#include "skeleton/Atlas.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "json/FileError.h"

namespace skeleton {
namespace {

using testing::HasSubstr;

TEST(Atlas, ReadsPagesAndRegions) {
    const auto material = std::make_shared<int>();
    // Materials go to the pages in order. The first brings no size, since its page states 64 by
    // 32; the second brings the 200 by 100 that "two.png" leaves open.
    const std::vector<PageMaterial> materials{{nullptr, 0, 0}, {material, 200, 100}};
    // The second page follows without an empty line and leaves its size to the picture.
    const Atlas atlas("a.atlas",
                      "\n  one.png \nsize: 64,32\npma: true\nleaf\nbounds:8,4,10,6\nmood: sad\nleaf\nindex:2\n"
                      "two.png\nfilter: MipMap, Linear\nrepeat: xy\nbranch\n",
                      materials);
    ASSERT_EQ(atlas.Pages().size(), 2u);
    EXPECT_TRUE(atlas.Pages()[0]->Premultiplied);
    EXPECT_EQ(atlas.Pages()[0]->Material, nullptr);
    EXPECT_EQ(atlas.Pages()[1]->Material, material);
    EXPECT_EQ(atlas.Pages()[1]->Width, 200);
    EXPECT_EQ(atlas.Pages()[1]->EnlargeFilter, "Linear");
    EXPECT_TRUE(atlas.Pages()[1]->RepeatY);
    EXPECT_EQ(atlas.Find("branch")->Page, atlas.Pages()[1]);
    EXPECT_EQ(atlas.Find("leaf")->Index, -1) << "the first of that name";
    EXPECT_EQ(atlas.Find("lea"), nullptr);
}

TEST(Atlas, FindsPixelsOfTurnedPictures) {
    // A picture of 10 by 6 pixels at (8, 4): its top left corner, and the one 2 to the right and 1 down.
    struct {
        const char* Turn;
        // At 90 the region covers 6 by 10 pixels of the page, so the corner is (8, 4 + 10). Going
        // 2 right and 1 down in the picture is 2 up and 1 right on the page: (9, 12).
        Point Corner, Inside;
    } const cases[] = {
        {"false", {8, 4}, {10, 5}}, {"90", {8, 14}, {9, 12}}, {"180", {18, 10}, {16, 9}}, {"270", {14, 4}, {13, 6}}};
    for (const auto& [turn, corner, inside] : cases) {
        const Atlas atlas("a.atlas", std::string("p\nsize:1,1\nr\nbounds:8,4,10,6\nrotate:") + turn, {});
        EXPECT_EQ(atlas.Find("r")->OnPage({0, 0}), corner) << turn;
        EXPECT_EQ(atlas.Find("r")->OnPage({2, 1}), inside) << turn;
    }
}

TEST(Atlas, RefusesDamagedTexts) {
    // Lines and places count from 1. The text "nan" does pass as a number; it is the range check
    // that refuses it.
    const char* const cases[][2] = {{"size: 1,1", "line 1: a property that belongs to no page"},
                                    {"page\n\nregion", "page 'page': neither the text nor a picture gives its size"},
                                    {"p\nsize:1,1\nr\nbounds:1,2,x,4", "line 4: 'bounds' needs a number at place 3"},
                                    {"p\nsize:1,1\nr\nbounds:1,2,nan,4", "line 4: 'bounds' is out of range"},
                                    {"p\nsize:1,1\nr\nrotate:45", "line 4: pictures turn by quarters"}};
    for (const auto& [text, message] : cases) {
        try {
            Atlas("a.atlas", text, {});
            ADD_FAILURE() << "accepted: " << text;
        } catch (const jsontext::FileError& error) {
            EXPECT_THAT(error.what(), HasSubstr(std::string("a.atlas: ") + message));
        }
    }
}

}  // namespace
}  // namespace skeleton
