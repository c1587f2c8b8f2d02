#include "engine/ui/Layout.h"

#include <gmock/gmock.h>

#include "engine/scene/Engine.h"
#include "engine/scene/Template.h"

using namespace engine;

namespace {

struct LayoutTest : testing::Test {
    SceneObject* Make(const std::string& json) {
        return Instantiate(Assets::Add(std::make_unique<Template>(ParseJson(json, "test"))));
    }
    static Rect Box(SceneObject* root, const char* path) { return Element::On(*root->Find(path))->Bounds(); }
    Engine engine{0.02};
};

testing::Matcher<Rect> Is(float left, float bottom, float right, float top) {
    const auto near = [](float value) { return testing::FloatNear(value, 0.01f); };
    return testing::AllOf(testing::ResultOf([](const Rect& r) { return r.Min.X; }, near(left)),
                          testing::ResultOf([](const Rect& r) { return r.Min.Y; }, near(bottom)),
                          testing::ResultOf([](const Rect& r) { return r.Max.X; }, near(right)),
                          testing::ResultOf([](const Rect& r) { return r.Max.Y; }, near(top)));
}

TEST_F(LayoutTest, ElementsFollowTheirAnchorsAndTheirObjects) {
    SceneObject* const root =
        Make(R"({"name": "Root", "components": {"Element": {"Pivot": [0, 0], "Size": [200, 100]}}, "children": [
        {"name": "Corner", "components": {"Element": {"Anchor": "TopRight", "Pivot": [1, 1], "Position": [-5, -5], "Size": [20, 10]}}},
        {"name": "Bar", "components": {"Element": {"Anchor": "StretchBottom", "Pivot": [0.5, 0], "Margins": [10, 5, 30, -20]}},
         "children": [{"name": "In", "components": {"Element": {"Anchor": "Stretch", "Size": 0}}}]}]})");
    EXPECT_THAT(Box(root, "Corner"), Is(175, 85, 195, 95));
    EXPECT_THAT(Box(root, "Bar/In"), Is(10, 5, 170, 20));
    Element::On(*root)->Size = {300, 100};
    EXPECT_THAT(Box(root, "Corner"), Is(275, 85, 295, 95));
    EXPECT_THAT(Box(root, "Bar/In"), Is(10, 5, 270, 20));
    root->Find("Corner")->SetPosition({50, 50, 0});
    EXPECT_EQ(Element::On(*root->Find("Corner"))->Position, Vec2(-250, -50));
}

TEST_F(LayoutTest, RowsAndColumnsShareTheirRoom) {
    SceneObject* const root = Make(
        R"({"name": "Root", "components": {"Element": {"Pivot": [0, 1], "Size": [210, 100]}, "Row": {"Padding": 10, "Spacing": 10}}, "children": [
        {"name": "A", "components": {"Element": {}, "LayoutItem": {"PreferredSize": [40, 20]}}},
        {"name": "B", "components": {"Element": {}, "LayoutItem": {"PreferredSize": [40, 20], "Flexible": [1, 1]}}},
        {"name": "Off", "active": false, "components": {"Element": {}}},
        {"name": "C", "components": {"Element": {"Size": 0}, "SizeToContent": {}, "Column": {"Spacing": 5, "FitWidth": false}}, "children": [
            {"name": "1", "components": {"Element": {"Size": [30, 10]}}}, {"name": "2", "components": {"Element": {"Size": [20, 10]}}}]}]})");
    engine.RunFrame();
    EXPECT_THAT(Box(root, "A"), Is(10, -30, 50, -10));
    EXPECT_THAT(Box(root, "B"), Is(60, -90, 160, -10));
    EXPECT_THAT(Box(root, "C"), Is(170, -35, 200, -10));
    EXPECT_THAT(Box(root, "C/2"), Is(170, -35, 190, -25));

    const auto before = Layout::PlacedCount();
    engine.RunFrame();
    EXPECT_EQ(Layout::PlacedCount(), before) << "nothing changed";

    root->Find("Off")->SetActive(true);
    root->Find("A")->Destroy();
    Layout::RebuildNow(*Element::On(*root));
    EXPECT_THAT(Box(root, "B"), Is(10, -90, 50, -10));
    EXPECT_THAT(Box(root, "Off"), Is(60, -90, 160, -10));
}

TEST_F(LayoutTest, GridsFillLineByLine) {
    SceneObject* const root =
        Make(R"({"name": "Root", "components": {"Element": {"Pivot": [0, 1], "Size": [110, 0]}, "SizeToContent": {},
        "Grid": {"CellSize": [50, 20], "Spacing": [10, 5], "Align": "Top"}}, "children": [
        {"name": "1", "components": {"Element": {}}}, {"name": "2", "components": {"Element": {}}}, {"name": "3", "components": {"Element": {}}}]})");
    engine.RunFrame();
    EXPECT_THAT(Box(root, "."), Is(0, -45, 110, 0));
    EXPECT_THAT(Box(root, "2"), Is(60, -20, 110, 0));
    EXPECT_THAT(Box(root, "3"), Is(30, -45, 80, -25));
}

}  // namespace
