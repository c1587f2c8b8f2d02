/*
 * Loads small skeletons written as JSON, fills a DrawList from each and checks what would be
 * drawn. The cases cover how squares are gathered into batches and parts, how the colours of slot,
 * attachment and skeleton combine, and how a clipping polygon cuts triangles. The pictures come
 * from the two-page atlas of Load.h, so the choice of picture also chooses the page.
 */
#include "skeleton/DrawList.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "Load.h"

namespace skeleton {
namespace {

using testing::ElementsAre;
using testing::FloatNear;

/** Slots that show squares of 2 by 2 around the origin. */
std::string Squares(std::initializer_list<const char*> slots, const std::string& more = {}) {
    // The slot names decide what breaks a batch: "glow" blends additively and "c" takes its
    // picture from the second page, while the others share the first.
    std::string list, attachments;
    for (const std::string slot : slots) {
        const std::string comma = list.empty() ? "" : ",";
        const std::string blend = slot == "glow" ? R"(,"blend":"additive")" : "";
        const std::string picture = slot == "c" ? "c" : "a";
        list += comma + R"({"name":")" + slot + R"(","bone":"root","attachment":"x")" + blend + "}";
        // Clipping slots get no square; the caller passes their attachments in "more", which
        // begins with a comma. The comma follows the slot list, so a clipping slot must not come
        // first, or the attachments would start with one.
        if (slot != "cut" && slot != "cut2") {
            attachments += comma + "\"" + slot + R"(":{"x":{"width":2,"height":2,"path":")" + picture + "\"}}";
        }
    }
    return R"({"bones":[{"name":"root"}],"slots":[)" + list + R"(],"skins":[{"name":"default","attachments":{)" +
           attachments + more + "}}]}";
}

/** The area of a part of the drawing. */
float AreaOf(const DrawList& list, std::uint32_t firstIndex, std::uint32_t count) {
    // Half the cross product of two edges is a triangle's area with a sign, so a triangle wound
    // the other way would lower the sum. The count must be a multiple of 3.
    float area = 0;
    for (std::uint32_t i = firstIndex; i < firstIndex + count; i += 3) {
        const Point a = list.Vertices[list.Indices[i]].Position;
        area +=
            Cross(list.Vertices[list.Indices[i + 1]].Position - a, list.Vertices[list.Indices[i + 2]].Position - a) / 2;
    }
    return area;
}

TEST(DrawList, JoinsNeighboursAndSplitsAtSeparators) {
    const auto data = Load(Squares({"a", "a2", "c", "a3", "glow", "a4", "a5"}));
    DrawList list;
    // Two separators make three parts, even though -1 names no slot.
    list.Fill(Skeleton(data), std::array{data->FindSlot("a5"), -1});
    std::vector<std::uint32_t> counts;
    // A square is two triangles, which is six indices.
    for (const Batch& batch : list.Batches) counts.push_back(batch.IndexCount / 6);
    // a4 and a5 share page and blend mode, so just the separator keeps them apart.
    EXPECT_THAT(counts, ElementsAre(2, 1, 1, 1, 1, 1)) << "a a2 | c | a3 | glow | a4 || a5";
    EXPECT_EQ(list.Batches[3].Blend, Blend::Additive);
    EXPECT_NE(list.Batches[0].Material, list.Batches[1].Material);
    ASSERT_EQ(list.Parts.size(), 3u);
    EXPECT_EQ(list.Parts[0].BatchCount, 5u);
    EXPECT_EQ(list.Parts[1].BatchCount, 1u);
    EXPECT_EQ(list.Parts[2].BatchCount, 0u) << "a slot that the skeleton lacks leaves its part empty";
}

TEST(DrawList, MultipliesColours) {
    const auto data = Load(R"({ "bones": [ { "name": "root" } ],
        "slots": [ { "name": "s", "bone": "root", "attachment": "a", "color": "ff804080", "dark": "ff0000" } ],
        "skins": [ { "name": "default", "attachments": { "s": { "a": { "width": 1, "height": 1, "color": "80ffffff" } } } } ] })");
    Skeleton skeleton(data);
    skeleton.Tint = {1, 1, 0, 1};
    DrawList list;
    // Fills the list anew on each call, so that a changed PremultiplyColors takes effect, and
    // reads the packed colour as bytes in the order red, green, blue, alpha.
    const auto bytes = [&](std::uint32_t Vertex::*color) {
        list.Fill(skeleton);
        return std::bit_cast<std::array<std::uint8_t, 4>>(list.Vertices[0].*color);
    };
    // The slot gives 255, 128, 64, 128, the attachment halves red, and the tint takes blue away.
    // The dark colour keeps its 255, although the attachment halves red.
    EXPECT_THAT(bytes(&Vertex::Light), ElementsAre(128, 128, 0, 128));
    EXPECT_THAT(bytes(&Vertex::Dark), ElementsAre(255, 0, 0, 0));
    list.PremultiplyColors = true;
    // Colour times alpha: 128 * 128 / 255 is 64. Alpha itself stays.
    EXPECT_THAT(bytes(&Vertex::Light), ElementsAre(64, 64, 0, 128));
}

TEST(DrawList, CutsToAPolygonUpToItsEnd) {
    // An L that leaves out the upper right quarter of the squares, listed clockwise. The second polygon, inside the
    // span of the first, does not count.
    const std::string polygon = R"("type":"clipping","vertexCount":6,"vertices":[-1,-1,-1,1,0,1,0,0,1,0,1,-1])";
    const auto data = Load(Squares({"a", "cut", "c", "cut2", "glow", "a2"},
                                   R"(,"cut":{"x":{"end":"glow",)" + polygon + R"(}},"cut2":{"x":{"end":"a",)" +
                                       R"("type":"clipping","vertexCount":3,"vertices":[0,0,0.1,0,0,0.1]}})"));
    DrawList list;
    list.Fill(Skeleton(data));
    std::vector<float> areas;
    for (const Batch& batch : list.Batches) areas.push_back(AreaOf(list, batch.FirstIndex, batch.IndexCount));
    // The L covers 4 - 1 = 3 of each square. "c" and "glow" are cut, the end slot included; "a"
    // comes before the polygon and "a2" after its end, so both stay whole.
    EXPECT_THAT(areas, ElementsAre(FloatNear(4, 1e-4f), FloatNear(3, 1e-4f), FloatNear(3, 1e-4f), FloatNear(4, 1e-4f)));
    // Corners that the cut creates need texture places of their own: the inner corner of the L at
    // (0, 0) must get (0.25, 0.25).
    for (const Vertex& vertex : list.Vertices) {
        // Picture a and c lie at (0, 0) to (0.5, 0.5) on their pages; v runs down.
        EXPECT_THAT(vertex.Uv.X, FloatNear((vertex.Position.X + 1) / 4, 1e-4f));
        EXPECT_THAT(vertex.Uv.Y, FloatNear((1 - vertex.Position.Y) / 4, 1e-4f));
    }
}

}  // namespace
}  // namespace skeleton
