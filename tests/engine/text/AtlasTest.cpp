#include "engine/text/GlyphAtlas.h"

#include <gmock/gmock.h>

#include <map>

#include "engine/text/FontLibrary.h"
#include "engine/text/TextLayout.h"

using namespace engine;

namespace {

/** What a canvas would hold: pages that know only what was uploaded. */
struct Textures {
    std::map<int, GlyphAtlas::Page> Pages;

    void Upload(GlyphAtlas& atlas) {
        atlas.Upload([&](int number, const GlyphAtlas::Page& page, GlyphAtlas::Rows rows) {
            GlyphAtlas::Page& copy = Pages[number];
            const size_t row = size_t(page.Size) * (page.HasColor ? 4 : 1);
            copy.HasColor = page.HasColor;
            copy.Size = page.Size;
            // Resizing keeps the earlier pixels and only the given rows are copied, so a row that
            // the atlas fails to report stays out of date and the comparison finds it.
            copy.Pixels.resize(page.Pixels.size());
            std::copy(page.Pixels.begin() + rows.Top * row, page.Pixels.begin() + rows.Bottom * row,
                      copy.Pixels.begin() + rows.Top * row);
        });
    }

    std::vector<uint8_t> Read(const TextQuad& quad) const {
        const GlyphAtlas::Page& page = Pages.at(quad.Page);
        const int bytes = page.HasColor ? 4 : 1;
        // Rounds to the nearest pixel, as a coordinate times the page size may land just below a
        // whole number.
        const auto pixel = [&](float uv) { return int(uv * page.Size + 0.5f); };
        std::vector<uint8_t> result;
        for (int y = pixel(quad.Uv.Top); y < pixel(quad.Uv.Bottom); ++y) {
            const auto row = page.Pixels.begin() + size_t(y) * page.Size * bytes;
            result.insert(result.end(), row + pixel(quad.Uv.Left) * bytes, row + pixel(quad.Uv.Right) * bytes);
        }
        return result;
    }
};

TEST(GlyphAtlas, ShowsTheRightLettersHoweverOftenPagesAreEmptied) {
    FontLibrary fonts;
    // The small atlas has to reuse its pages, while the large one serves as the reference. Glyphs
    // lie in different places in the two, so pixels are compared, not coordinates.
    GlyphAtlas small(128, 3), large;
    Textures smallPages, largePages;
    std::vector<TextLayout> layouts;
    for (const char* text : {"abcdefgh", "ijklmnop", "ABCDEFGH", "😀😎🎈", "IJKLMNOP", "qrstuvwx"}) {
        layouts.emplace_back(fonts).SetText(text);
    }
    const int generation = small.Generation();
    for (int frame = 0; frame < 30; ++frame) {
        small.BeginFrame();
        std::vector<std::pair<TextQuad, TextQuad>> pairs;
        // Neighbouring frames share a text: frame 0 shows 0 and 1, frame 1 shows 1 and 2. So
        // glyphs are both kept and replaced.
        for (const int i : {frame % 6, (frame + 1) % 6}) {
            const std::vector<TextQuad> quads = layouts[i].Quads(small, 2);
            const std::vector<TextQuad>& expected = layouts[i].Quads(large, 2);
            ASSERT_EQ(quads.size(), expected.size());
            for (size_t k = 0; k < quads.size(); ++k) pairs.emplace_back(quads[k], expected[k]);
        }
        // Uploading waits until both texts have their quads, since asking for quads is what adds
        // glyphs.
        smallPages.Upload(small);
        largePages.Upload(large);
        for (const auto& [quad, expected] : pairs) {
            ASSERT_EQ(smallPages.Read(quad), largePages.Read(expected)) << frame;
        }
    }
    // Without a new generation no page was emptied, and the comparisons above would prove little.
    EXPECT_NE(small.Generation(), generation);
    EXPECT_LE(smallPages.Pages.size(), 5u);
}

TEST(GlyphAtlas, TakesLettersLargerThanAPage) {
    FontLibrary fonts;
    GlyphAtlas atlas(64);
    TextLayout layout(fonts);
    layout.SetText("﷽");
    const std::vector<TextQuad>& quads = layout.Quads(atlas, 20);
    ASSERT_FALSE(quads.empty());
    Textures pages;
    pages.Upload(atlas);
    // Some pixel must be fully covered, so an empty quad does not pass.
    EXPECT_THAT(pages.Read(quads[0]), testing::Contains(255));
}

}  // namespace
