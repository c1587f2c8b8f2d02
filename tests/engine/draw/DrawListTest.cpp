#include "DrawingTest.h"
#include "engine/draw/Material.h"

using namespace engine;

using DrawListTest = DrawingTest;

TEST_F(DrawListTest, SortsByPlaceAndThenByTime) {
    DrawList list;
    const auto add = [&](const DrawPlace& place, Color32 color) {
        list.SetPlace(place);
        Fill(list, 0, 0, 100, 100, color);
        return Draw(list).At(50, 50);
    };
    EXPECT_EQ(add({0, 0, 0}, Red), Red);
    EXPECT_EQ(add({0, 0, 0}, Green), Green);
    EXPECT_EQ(add({0, 0, 5}, Blue), Green);
    EXPECT_EQ(add({0, 1, 9}, Blue), Blue);
    EXPECT_EQ(add({-1, 9, 0}, Red), Blue);
    EXPECT_EQ(add({1, -9, 0}, Red), Red);
}

TEST_F(DrawListTest, BlendsLikeLightAndPaint) {
    const Color32 half(200, 100, 0, 128);
    const struct {
        BlendMode Blend;
        Color32 OnWhite, OnNothing;
    } cases[] = {
        {BlendMode::Normal, {227, 177, 127}, half},
        {BlendMode::Additive, {255, 255, 255}, half},
        {BlendMode::Multiply, {227, 177, 127}, Clear},
        {BlendMode::Screen, {255, 255, 255}, half},
        {BlendMode::Replace, half, half},
    };
    for (const auto& [blend, onWhite, onNothing] : cases) {
        SCOPED_TRACE(EnumName(blend));
        DrawList list;
        Fill(list, 0, 0, 100, 100, half, {.Blend = blend});
        EXPECT_THAT(Draw(list, {1, 1, 1, 1}).At(50, 50), IsNear(onWhite, 1));
        EXPECT_THAT(Draw(list).At(50, 50), IsNear(onNothing, 1));
    }
}

TEST_F(DrawListTest, TintsDarkAndLightApart) {
    const auto grey = Plain({128, 128, 128});
    DrawList list;
    Fill(list, 0, 0, 100, 100, Blue);
    const std::span<Vertex> corners = list.AddVertices(4);
    const Vec2 places[] = {{0, 0}, {0, 100}, {100, 100}, {100, 0}};
    for (int i = 0; i < 4; ++i) corners[i] = {places[i], {}, {200, 0, 0}, {0, 100, 0}};
    list.AddTriangles({grey}, std::array<uint32_t, 3>{0, 1, 2});
    list.AddTriangles({}, std::array<uint32_t, 3>{0, 2, 3});
    const Picture picture = Draw(list);
    EXPECT_THAT(picture.At(20, 20), IsNear(Color32(100, 50, 0), 1));
    EXPECT_EQ(picture.At(80, 80), Color32(200, 0, 0));
}

TEST_F(DrawListTest, ClipsToPixels) {
    DrawList list;
    list.BeginClip({{10, 20}, {60, 60}});
    list.BeginClip({{0, 0}, {50, 100}});
    Fill(list, 0, 0, 100, 100, Red);
    list.End();
    list.End();
    Fill(list, 90, 90, 100, 100, Blue);
    const Picture picture = Draw(list);
    int red = 0;
    for (const Color32 pixel : picture.Pixels()) red += pixel == Red;
    EXPECT_EQ(red, 40 * 40);
    EXPECT_EQ(picture.At(10, 99 - 20), Red);
    EXPECT_EQ(picture.At(95, 5), Blue);
}

TEST_F(DrawListTest, MasksBySoftShapesInEachOther) {
    const auto half = Plain({0, 0, 0, 128});
    DrawList list;
    const auto addMasked = [&](float x) {
        list.BeginMask();
        Fill(list, x, 0, x + 30, 50, White);
        Fill(list, x, 50, x + 30, 100, White, {half});
        list.BeginMasked();
        Fill(list, 0, 0, 100, 100, Red);
        list.BeginMask();
        Fill(list, x + 10, 0, 100, 100, White, {half});
        list.BeginMasked();
        Fill(list, 0, 0, 100, 100, Blue, {.Blend = BlendMode::Additive});
        list.End();
        list.End();
    };
    addMasked(0);
    addMasked(40);
    const Picture picture = Draw(list, {0, 0, 0, 1});
    for (const int x : {0, 40}) {
        SCOPED_TRACE(x);
        EXPECT_EQ(picture.At(x + 5, 75), Red);
        EXPECT_THAT(picture.At(x + 5, 25), IsNear(Color32(128, 0, 0), 1));
        EXPECT_THAT(picture.At(x + 20, 75), IsNear(Color32(255, 0, 128), 1));
        EXPECT_THAT(picture.At(x + 20, 25), IsNear(Color32(128, 0, 64), 1));
        EXPECT_EQ(picture.At(x + 35, 75), Black);
    }
}

TEST_F(DrawListTest, LeavesOutWhatWasDestroyed) {
    const auto texture = Plain(Red);
    DrawList kept;
    Fill(kept, 0, 0, 100, 100, White, {texture});
    EXPECT_EQ(Draw(kept).At(50, 50), Red);
    Assets::Destroy(texture);
    EXPECT_EQ(Draw(kept).At(50, 50), Clear);
}

TEST_F(DrawListTest, KeepsListsOnTheGpu) {
    DrawList kept;
    kept.BeginClip({{0, 0}, {10, 10}});
    Fill(kept, 0, 0, 20, 10, White);
    kept.End();

    DrawList list;
    list.Add(kept, Affine::Of({50, 50}, 0, {2, 2}), {1, 0, 0, 0.5f});
    list.Add(kept);
    const Picture picture = Draw(list);
    EXPECT_THAT(picture.At(65, 99 - 65), IsNear(Color32(255, 0, 0, 128), 1));
    EXPECT_EQ(picture.At(75, 99 - 65), Clear);
    EXPECT_EQ(picture.At(5, 99 - 5), White);

    const auto before = Display::Get()->GetRenderer().GetCounts();
    list.Clear();
    list.Add(kept, Affine::Of({30, 0}, 0, {1, 1}));
    EXPECT_EQ(Draw(list).At(35, 99 - 5), White);
    EXPECT_EQ(Display::Get()->GetRenderer().GetCounts().NewVertices, before.NewVertices);
}
