/*
 * Checks how groups of buttons are linked for movement by keys or pad, how scroll views follow the
 * selection, and how controller hints appear. The fixture builds a group of numbered buttons from
 * JSON, and Ways writes a button's four links as a short string such as "-1B-", so whole layouts
 * can be compared at a glance. Input is fed as events that the next frame handles; it is global,
 * as is the Locator, so both are reset around a test.
 */
#include "framework/ui/navigation/NavigationService.h"

#include <gmock/gmock.h>

#include "engine/core/Screen.h"
#include "engine/scene/Engine.h"
#include "framework/ui/navigation/ControllerGuideline.h"
#include "framework/ui/navigation/ScrollToSelected.h"

using namespace game;
using testing::ElementsAre;

namespace {

struct NavigationTest : testing::Test {
    NavigationTest() { Input::Reset(); }
    ~NavigationTest() override { Locator::Clear(); }

    /** Buttons "0", "1" ... under a parent with these components. */
    void Make(int count, const std::string& components) {
        // Writes one object per button, with a comma before each but the first.
        std::string children;
        for (int i = 0; i < count; ++i) {
            children += (i ? ", " : "") + ("{\"name\": \"" + std::to_string(i)) +
                        R"(", "components": {"Element": {}, "Button": {}}})";
        }
        const std::string json =
            R"({"name": "Root", "components": {"Element": {"Size": [350, 250]}, "Column": {"FillWidth": true}},
            "children": [{"name": "Group", "components": {)" +
            components + "}, \"children\": [" + children + "]}]}";
        root = Instantiate(Assets::Add(std::make_unique<Template>(ParseJson(json, "test"))));
        // Child order makes buttons[i] the button named i. The list is added to and not cleared,
        // so a test calls Make once.
        for (const auto& child : root->Find("Group")->Children()) buttons.push_back(child->Get<Selectable>());
    }
    /** Left, right, up and down of a button; "-" for nowhere. */
    std::string Ways(int index) {
        std::string names;
        for (const auto direction : {Direction::Left, Direction::Right, Direction::Up, Direction::Down}) {
            const auto& way = buttons[index]->Neighbour(direction);
            names += way ? way->Object().Name : "-";
        }
        return names;
    }
    Ref<Selectable> Other(const char* name) { return SceneObject::Create(name, root)->Add<Button>(); }
    void Press(Key key) {
        // The event must be fed before the frame that is to handle it.
        Input::Feed({.What = InputEvent::Kind::KeyDown, .Key = key});
        engine.RunFrame();
    }

    Engine engine{0.1};
    SceneObject* root = nullptr;
    std::vector<Ref<Selectable>> buttons;
};

TEST_F(NavigationTest, LinesRememberWhereThePlayerWas) {
    Make(3, R"("Element": {})");
    // The second argument is the index selected first. Rows do not wrap around: 0 has nothing on
    // its left and 2 nothing on its right.
    HorizontalGroupNavItem row(buttons, 0);
    const auto bar = std::make_shared<SelectableNavItem>(Other("B"));
    EXPECT_THAT((std::array{Ways(0), Ways(1), Ways(2)}), ElementsAre("-1--", "02--", "1---"));
    // The ways are given as left, right, up, down, so all three buttons now lead up to the bar.
    row.SetNavigation({}, {}, bar->Selectable(), {}, false);
    EXPECT_THAT((std::array{Ways(0), Ways(1), Ways(2)}), ElementsAre("-1B-", "02B-", "1-B-"));

    row.Select();
    Press(Key::Right);
    Press(Key::Right);
    // One press more than there are steps: from 0 the selection reaches 2 and stays there.
    Press(Key::Right);
    EXPECT_EQ(row.SelectableIndex(), 2);
    Press(Key::Up);
    EXPECT_TRUE(bar->Selectable()->IsSelected());
    // row.Selectable() is the button last selected, so going down returns to 2 and not to the
    // first one.
    bar->SetNavigation({}, {}, {}, row.Selectable(), false);
    Press(Key::Down);
    EXPECT_TRUE(buttons[2]->IsSelected());
    // With the last argument true, empty ways clear the links that were set before.
    bar->SetNavigation({}, {}, {}, {}, true);
    EXPECT_FALSE(bar->Selectable()->Down);

    // The column replaces the links between the same buttons and drops those to the sides. The way
    // up from its first button to B stays.
    const VerticalGroupNavItem column(buttons, 1);
    EXPECT_THAT((std::array{Ways(0), Ways(1), Ways(2)}), ElementsAre("--B1", "--02", "--1-"));
    EXPECT_THROW(VerticalGroupNavItem(buttons, 3), std::out_of_range);

    enum class Places { Bar, Row };
    NavigationService<Places> service;
    service.RegisterNavItem(Places::Bar, bar);
    // Records do not need a registered item, and a place without one answers 0.
    service.AddSelectionRecord(Places::Row, 2);
    EXPECT_EQ(service.GetNavItem(Places::Bar), bar);
    EXPECT_EQ(service.GetSelectionRecord(Places::Row), 2);
    EXPECT_EQ(service.GetSelectionRecord(Places::Bar), 0);
    service.UnregisterNavItem(Places::Bar);
    // Nothing was registered here, and removing it is allowed.
    service.UnregisterNavItem(Places::Row);
    EXPECT_EQ(service.GetNavItem(Places::Bar), nullptr);
}

TEST_F(NavigationTest, GridsFollowTheirColumns) {
    Make(7, R"("Element": {"Size": 10}, "Grid": {"CellSize": [100, 50], "Spacing": [20, 0]})");
    // The group is 350 wide. Three cells need 3 * 100 + 2 * 20 = 340 and a fourth does not fit, so
    // the rows are 0 1 2, 3 4 5 and 6. There is nothing below 4, since 7 does not exist.
    GridNavItem grid(buttons, root->Find("Group")->Get<Grid>(), 0);
    EXPECT_THAT((std::array{Ways(0), Ways(2), Ways(4), Ways(5), Ways(6)}),
                ElementsAre("-1-3", "1--5", "351-", "4-2-", "--3-"));
    const auto outside = Other("X");
    grid.SetNavigation(outside, outside, outside, outside, false);
    EXPECT_THAT((std::array{Ways(0), Ways(6)}), ElementsAre("-1X3", "--3-"));
    // Without the flag, just the way up from button 0 leads outside among the two checked. With
    // it, their other open ways do so too: "-1X3" becomes "X1X3" and "--3-" becomes "XX3X".
    grid.SetNavigation(outside, outside, outside, outside, true);
    EXPECT_THAT((std::array{Ways(0), Ways(2), Ways(6)}), ElementsAre("X1X3", "1XX5", "XX3X"));

    // Two cells need 220 and no longer fit into 200, which leaves one column. The links are
    // rebuilt on the change of screen, before any frame, and the outer ways given earlier are
    // kept.
    Element::On(*root)->Size = {200, 250};
    Screen::Set({500, 500});
    EXPECT_THAT((std::array{Ways(0), Ways(1), Ways(6)}), ElementsAre("XXX1", "XX02", "XX5X"));
}

TEST_F(NavigationTest, ViewsFollowTheSelection) {
    Make(8, R"("Element": {}, "Column": {})");
    SceneObject& content = *root->Find("Group");
    // The root's own column would resize the content, whose size is set by hand below.
    root->Get<LineLayout>()->SetEnabled(false);
    root->Add<ScrollView>()->Content = Element::On(content);
    Element::On(content)->SetSize({100, 800});
    root->Get<ScrollView>()->SetNormalizedPosition({0, 1});
    root->Add<ScrollToSelected>()->scrollRect = root->Get<ScrollView>();
    // The distance scrolled from the top. The content is 800 high and the view 250, so 550 is the
    // furthest it can go, and the normalized position runs from 1 at the top to 0.
    const auto top = [&] { return (1 - root->Get<ScrollView>()->NormalizedPosition().Y) * 550; };
    const auto select = [&](int index) {
        buttons[index]->Select();
        // Three seconds, so that the scrolling has come to rest before it is measured.
        for (int i = 0; i < 30; ++i) engine.RunFrame();
    };
    select(1);
    EXPECT_NEAR(top(), 0, 0.01f);
    // Button 3 ends at 400; with a margin of 20 below it, the view has to start at 170. Button 7
    // would need 800 + 20 - 250 = 570 and is held at 550.
    select(3);
    EXPECT_NEAR(top(), 400 + 20 - 250, 0.01f);
    select(7);
    EXPECT_NEAR(top(), 550, 0.01f);
    // A selection outside the content does not move the view.
    Other("Elsewhere")->Select();
    engine.RunFrame();
    EXPECT_NEAR(top(), 550, 0.01f);

    // Turned off so that following the selection does not work against the keys. A press moves by
    // 200, and the second Down is held at the end.
    root->Get<ScrollToSelected>()->SetEnabled(false);
    root->Add<ScrollByKeys>();
    for (const auto& [key, place] : {std::pair(Key::Up, 350), {Key::Down, 550}, {Key::Down, 550}}) {
        Press(key);
        EXPECT_NEAR(top(), place, 0.01f);
    }
}

TEST_F(NavigationTest, GuidelinesAreThereWithAController) {
    SceneObject::Create("Ticks")->Add<TickManager>()->Init();
    Locator::Register<IControllerInputService, GamepadInputService>();
    SceneObject* const hint = SceneObject::Create("Hint");
    hint->Add<ControllerGuideline>();
    EXPECT_FALSE(hint->IsActive());
    // The hint has to come back after it has switched itself off, so it must hear of a controller
    // while its object is inactive.
    for (const bool plugged : {true, false, true}) {
        Input::Feed({.What = plugged ? InputEvent::Kind::PadAdded : InputEvent::Kind::PadRemoved, .Text = "Pad"});
        engine.RunFrame();
        EXPECT_EQ(hint->IsActive(), plugged);
    }
    const auto service = Locator::Get<IControllerInputService>();
    EXPECT_EQ(service->ControllersCount(), 1);
    // The pad event waits for the frame that Press runs, so both inputs count for the same frame.
    // They are reported as down for that frame and no longer.
    Input::Feed({.What = InputEvent::Kind::PadDown, .Button = 7});
    Press(Key::B);
    EXPECT_TRUE(service->GetBButtonDown());
    EXPECT_TRUE(service->GetStartButtonDown());
    EXPECT_FALSE(service->GetAButtonDown());
    engine.RunFrame();
    EXPECT_FALSE(service->GetBButtonDown());
}

}  // namespace
