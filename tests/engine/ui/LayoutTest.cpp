/*
 * Checks where layout puts elements by building small trees from JSON, running frames and
 * comparing the edges of their boxes. A test makes its tree with Make, lets the fixture's engine
 * run a frame or calls Layout::RebuildNow to place things at once, and reads the result through
 * Box. The last test has no expected numbers: it changes trees at random and demands that a forced
 * rebuild after a frame moves nothing. Where a root's pivot is [0, 1], its top edge lies at 0, so
 * what it holds has negative y values.
 */
#include "engine/ui/Layout.h"

#include <gmock/gmock.h>

#include <random>

#include "engine/core/Files.h"
#include "engine/scene/Engine.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/Template.h"

using namespace engine;

namespace {

// Carries the result out of Reader's coroutine, since the component is created from JSON and the
// test holds no pointer to it.
float widthAtFirst = 0;

class Reader : public Component {
  public:
    void OnCreate() override { Read().Forget(); }

  private:
    Task<> Read() {
        // By the time this wait ends the row must have widened the element from its own 10 to 300.
        co_await WaitFrame();
        widthAtFirst = Element::On(Object())->Width();
    }
};
REGISTER_COMPONENT(Reader)

struct LayoutTest : testing::Test {
    SceneObject* Make(const std::string& json) {
        return Instantiate(Assets::Add(std::make_unique<Template>(ParseJson(json, "test"))));
    }
    // The path must lead to an object that has an Element; "." is the root itself.
    static Rect Box(SceneObject* root, const char* path) { return Element::On(*root->Find(path))->Bounds(); }
    Engine engine{0.02};
};

// Edges come in the order left, bottom, right, top, and each may be off by 0.01, which absorbs
// float rounding.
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
        {"name": "Bar", "components": {"Element": {"Anchor": "StretchBottom", "Margins": [10, 5, 30, -20], "Pivot": [0.5, 0]}},
         "children": [{"name": "In", "components": {"Element": {"Anchor": "Stretch", "Size": 0}}}]}]})");
    // The pivot is the element's top right corner, 5 in from the root's corner at (200, 100):
    // right 195, top 95, and the size of 20 by 10 gives the rest.
    EXPECT_THAT(Box(root, "Corner"), Is(175, 85, 195, 95));
    // In fills Bar, so its box shows Bar's. Margins run left, bottom, right, top: 10, 5, 200 - 30
    // = 170, and a top of -20 that lifts the edge to 20 above the bottom line to which both
    // vertical anchors are tied.
    EXPECT_THAT(Box(root, "Bar/In"), Is(10, 5, 170, 20));
    // No frame runs between this and the checks, so anchored boxes have to follow a new parent
    // size at once.
    Element::On(*root)->Size = {300, 100};
    EXPECT_THAT(Box(root, "Corner"), Is(275, 85, 295, 95));
    EXPECT_THAT(Box(root, "Bar/In"), Is(10, 5, 270, 20));
    // Moving the object must be written back into the element: the anchor is now at (300, 100), so
    // a pivot at (50, 50) means a Position of (-250, -50).
    root->Find("Corner")->SetPosition({50, 50, 0});
    EXPECT_EQ(Element::On(*root->Find("Corner"))->Position, Vec2(-250, -50));
}

TEST_F(LayoutTest, SizesCanBeReadAfterANewScenesFirstFrame) {
    // The process id keeps test processes that run side by side from sharing the file.
    const auto file = std::filesystem::temp_directory_path() / ("layout-" + std::to_string(getpid()) + ".json");
    WriteFile(
        file,
        R"({"objects": [{"name": "Row", "components": {"Element": {"Size": [300, 50]}, "Row": {"FillWidth": true}},
        "children": [{"name": "A", "components": {"Element": {"Size": [10, 10]}, "Reader": {}}}]}]})");
    Scenes::Load(file);
    for (int i = 0; i < 3; ++i) engine.RunFrame();
    EXPECT_EQ(widthAtFirst, 300);
    std::filesystem::remove(file);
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
    // Of the 210, padding takes 20 and two gaps take 20, which leaves 170. A takes 40 and C 30,
    // the wider of its two children, so the flexible B grows from 40 to 100. Off is inactive and
    // takes neither room nor a gap.
    EXPECT_THAT(Box(root, "A"), Is(10, -30, 50, -10));
    EXPECT_THAT(Box(root, "B"), Is(60, -90, 160, -10));
    // C's height is fitted to its column: 10 + 5 + 10 = 25, down from -10 to -35.
    EXPECT_THAT(Box(root, "C"), Is(170, -35, 200, -10));
    EXPECT_THAT(Box(root, "C/2"), Is(170, -35, 190, -25));

    // The count is a running total, so only its growth over a frame tells whether anything was
    // placed again.
    const auto before = Layout::PlacedCount();
    engine.RunFrame();
    EXPECT_EQ(Layout::PlacedCount(), before) << "nothing changed";

    root->Find("Off")->SetActive(true);
    root->Find("A")->Destroy();
    // Rebuilding directly must already count Off in and A out, without a frame in between. Off
    // takes 100 and C 30 of the 170, so B is left with just its preferred 40.
    Layout::RebuildNow(*Element::On(*root));
    EXPECT_THAT(Box(root, "B"), Is(10, -90, 50, -10));
    EXPECT_THAT(Box(root, "Off"), Is(60, -90, 160, -10));
}

TEST_F(LayoutTest, WhatHadToShrinkGrowsAgain) {
    SceneObject* const root = Make(
        R"({"name": "Root", "components": {"Element": {"Pivot": [0, 0], "Size": [200, 50]}, "Row": {}}, "children": [
        {"name": "A", "components": {"Element": {"Size": [300, 50]}}}, {"name": "B", "components": {"Element": {"Size": [100, 50]}}}]})");
    engine.RunFrame();
    // A second pass over boxes that have already shrunk must give the same result, so the shrunken
    // sizes must not be taken for the wanted ones.
    Layout::RebuildNow(*Element::On(*root));
    // The items want 300 + 100 in a room of 200, so each gets half: 150 and 50.
    EXPECT_THAT(Box(root, "B"), Is(150, 0, 200, 50));
    Element::On(*root)->Size = {400, 50};
    engine.RunFrame();
    // With room for 400 both get their full sizes back. Had 150 and 50 replaced the wishes, B
    // would still end at 200.
    EXPECT_THAT(Box(root, "B"), Is(300, 0, 400, 50));
}

TEST_F(LayoutTest, WhatIsSwitchedOffIgnoresNothing) {
    SceneObject* const root = Make(
        R"({"name": "Root", "components": {"Element": {"Pivot": [0, 0], "Size": [200, 50]}, "Row": {}}, "children": [
        {"name": "A", "components": {"Element": {"Size": [80, 50]}, "LayoutItem": {"Ignore": true}}},
        {"name": "B", "components": {"Element": {"Size": [100, 50]}}}]})");
    engine.RunFrame();
    EXPECT_THAT(Box(root, "B"), Is(0, 0, 100, 50));
    // A disabled LayoutItem loses its Ignore as well, so A takes its 80 again and pushes B to the
    // right.
    root->Find("A")->Need<LayoutItem>().SetEnabled(false);
    engine.RunFrame();
    EXPECT_THAT(Box(root, "B"), Is(80, 0, 180, 50));
}

TEST_F(LayoutTest, GridsFillLineByLine) {
    SceneObject* const root =
        Make(R"({"name": "Root", "components": {"Element": {"Pivot": [0, 1], "Size": [110, 0]}, "SizeToContent": {},
        "Grid": {"CellSize": [50, 20], "Spacing": [10, 5], "Align": "Top"}}, "children": [
        {"name": "1", "components": {"Element": {}}}, {"name": "2", "components": {"Element": {}}}, {"name": "3", "components": {"Element": {}}}]})");
    engine.RunFrame();
    // Two cells and a gap, 50 + 10 + 50, just fill the width of 110, so three cells need two
    // lines: 20 + 5 + 20 = 45 high.
    EXPECT_THAT(Box(root, "."), Is(0, -45, 110, 0));
    EXPECT_THAT(Box(root, "2"), Is(60, -20, 110, 0));
    // The last line holds one cell, which "Top" centres: (110 - 50) / 2 = 30.
    EXPECT_THAT(Box(root, "3"), Is(30, -45, 80, -25));
}

TEST_F(LayoutTest, ItemsThatFitTheirContentKeepInLine) {
    SceneObject* const root = Make(
        R"({"name": "Root", "components": {"Element": {"Pivot": [0, 1], "Size": [400, 0]}, "SizeToContent": {}, "Column": {"FitHeight": false}}, "children": [
        {"name": "Bubble", "components": {"Element": {}, "SizeToContent": {"Horizontal": true, "Largest": [200, 0]}, "Column": {}}, "children": [
            {"name": "In", "components": {"Element": {}, "LayoutItem": {"PreferredSize": [300, 60]}}}]},
        {"name": "Next", "components": {"Element": {"Size": [50, 50]}}},
        {"name": "Later", "active": false, "components": {"Element": {"Size": [50, 10]}, "SizeToContent": {}, "LayoutItem": {"Ignore": true}}}]})");
    engine.RunFrame();
    // Bubble's 60 and Next's 50 make 110; Later is switched off and adds nothing.
    EXPECT_THAT(Box(root, "."), Is(0, -110, 400, 0));
    // In would like 300, but Bubble may be no wider than 200. The 0 in Largest sets no limit on
    // the height, which reaches 60.
    EXPECT_THAT(Box(root, "Bubble/In"), Is(0, -60, 200, 0));
    EXPECT_THAT(Box(root, "Next"), Is(0, -110, 50, -60));

    SceneObject* const row = Make(
        R"({"name": "Root", "components": {"Element": {"Pivot": [0, 0], "Size": [200, 50]}, "Row": {}}, "children": [
        {"name": "Text", "components": {"Element": {}, "LayoutItem": {"PreferredSize": [300, 50]}}},
        {"name": "Badge", "components": {"Element": {}, "SizeToContent": {"Horizontal": true}, "LayoutItem": {"PreferredSize": [60, 50]}}}]})");
    engine.RunFrame();
    // Shrinking both in proportion would leave Badge about 33 of its 60. An item fitted to its
    // content keeps its width instead, and Text comes down from 300 to 140.
    EXPECT_THAT(Box(row, "Badge"), Is(140, 0, 200, 50)) << "the others give way first";

    SceneObject* const later = root->Find("Later");
    later->Get<LayoutItem>()->PreferredSize = {50, 30};
    // This frame passes while the object is inactive, so the change must still be noticed once it
    // is switched on.
    engine.RunFrame();
    later->SetActive(true);
    engine.RunFrame();
    EXPECT_EQ(Element::On(*later)->Height(), 30) << "it changed while it was switched off";
}

TEST_F(LayoutTest, RelativeMotionsArriveWhereLayoutWantsThem) {
    SceneObject* const root = Make(
        R"({"name": "Root", "components": {"Element": {"Pivot": [0, 1], "Size": [400, 100]}, "Column": {"FitHeight": false, "Align": "TopRight"}}, "children": [
        {"name": "1", "components": {"Element": {"Size": [50, 50]}}},
        {"name": "2", "components": {"Element": {"Size": [50, 50]}, "TweenPlayer": {"Relative": true, "From": [100, 0], "To": 0, "Seconds": 0.2}}}]})");
    engine.RunFrame();
    // At rest the left edge would be at 350; the motion's offset still holds it further right.
    EXPECT_GT(Box(root, "2").Min.X, 350);
    // The target moves in mid-motion. The offset must run out against the new place, 300 - 50 =
    // 250, not the one where the motion began.
    Element::On(*root)->Size = {300, 100};
    for (int i = 0; i < 20; ++i) engine.RunFrame();
    EXPECT_THAT(Box(root, "2"), Is(250, -100, 300, -50));
}

/** Groups in groups, of all kinds, that come, go, move and change between frames. */
TEST_F(LayoutTest, NothingIsLeftToPlaceAfterAFrame) {
    // A fixed seed repeats the same changes, so the round and step in a failure message can be
    // reached again.
    std::mt19937 random(1);
    const auto below = [&](size_t most) { return static_cast<int>(random() % most); };
    for (int round = 0; round < 500; ++round) {
        SceneObject* const root = Make(R"({"name": "Root", "components": {"Element": {"Size": 700}}})");
        for (int step = 0; step < 40; ++step) {
            const auto elements = root->GetAllInChildren<Element>(true);
            SceneObject& object = elements[below(elements.size())]->Object();
            SceneObject& other = elements[below(elements.size())]->Object();
            // The root only ever gets children. It must not be destroyed, moved or switched off,
            // as later steps and the end of the round still use it.
            const int change = &object == root ? 0 : below(8);
            if (change <= 2) {
                SceneObject* const made = SceneObject::Create("Made", &object);
                made->Add<Element>()->Size = Vec2(20 + below(200), 20 + below(100));
                if (below(2))
                    made->Add<Column>()->FitHeight = below(2) == 0;
                else if (below(2))
                    made->Add<Row>()->FitWidth = below(2) == 0;
                if (below(3) == 0) made->Add<SizeToContent>()->Horizontal = below(2) == 0;
            } else if (change == 3) {
                object.Destroy();
            } else if (change == 4) {
                object.SetActive(!object.IsActiveSelf());
            } else if (change == 5) {
                // Walks up from the new parent. Meeting the object on the way means it would be
                // hung below itself, so that move is left out; this also covers both picks being
                // the same object.
                const SceneObject* above = &other;
                while (above && above != &object) above = above->Parent();
                if (!above) object.SetParent(&other);
            } else if (change == 6) {
                object.SetSiblingIndex(below(4));
            } else if (auto* const fitter = object.Get<SizeToContent>()) {
                fitter->SetEnabled(!fitter->IsEnabled());
            }
            // About two steps in three go on without a frame, so several changes pile up before
            // layout has to deal with them together.
            if (below(3) > 0) continue;

            engine.RunFrame();
            std::vector<std::pair<Element*, Rect>> placed;
            // Inactive elements are left out here, unlike in the pick above, which must reach them
            // to switch them on again.
            for (Element* const element : root->GetAllInChildren<Element>())
                placed.emplace_back(element, element->Bounds());
            // Places everything afresh from the root. A box that moves now was left stale by the
            // frame.
            Layout::RebuildNow(*Element::On(*root));
            for (const auto& [element, box] : placed) {
                const Rect now = element->Bounds();
                // Adds up how far both corners moved, so a change of size counts as well as a
                // shift.
                ASSERT_LT((now.Min - box.Min).Length() + (now.Max - box.Max).Length(), 0.1f)
                    << element->Object().Path() << " in round " << round << ", step " << step;
            }
        }
        // All rounds share one engine, so each clears its tree away before the next.
        root->Destroy();
    }
}

}  // namespace
