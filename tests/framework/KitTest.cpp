/*
 * Builds small scenes from JSON text, runs an engine for a given number of 0.1 second frames, and
 * checks what the interface components have done by then. A scene goes from text to a registered
 * template to an instance, whose parts are then reached by name and component type. Frame counts
 * are chosen to land before, during or after an animation, so a change of step, delay or duration
 * moves the checks. Callbacks named in the JSON report through one global string, which the
 * fixture empties before a test body runs.
 */
#include <gmock/gmock.h>

#include "engine/core/Files.h"
#include "engine/core/Screen.h"
#include "engine/device/Preferences.h"
#include "engine/draw/Display.h"
#include "engine/scene/Engine.h"
#include "framework/Debug.h"
#include "framework/ui/Bind.h"
#include "framework/ui/ViewList.h"
#include "framework/ui/kit/ButtonTweener.h"
#include "framework/ui/kit/CustomToggle.h"
#include "framework/ui/kit/DraggablePanel.h"
#include "framework/ui/kit/EngineExtensions.h"
#include "framework/ui/kit/LayoutTweener.h"
#include "framework/ui/kit/LineBetweenObjects.h"
#include "framework/ui/kit/PositionTweeners.h"
#include "framework/ui/kit/PressButtons.h"
#include "framework/ui/kit/SafeArea.h"
#include "framework/ui/kit/SequenceTweener.h"
#include "framework/ui/kit/SpriteStretch.h"
#include "framework/ui/kit/ToggleSpriteSwap.h"

using namespace game;
using testing::ElementsAre;
using testing::FloatNear;
using testing::Pointwise;

namespace {

// Shared by every Bell: "b" for a begin and "e" for an end, so the order of callbacks reads as one
// word.
std::string rings;

class Bell : public Component {
  public:
    void Begin() { rings += "b"; }
    void End() { rings += "e"; }
};
// Describing Begin and End makes them reachable by name, which a JSON callback such as
// "..:Bell.Begin" needs.
BOOST_DESCRIBE_STRUCT(Bell, (Component), (Begin, End))
REGISTER_COMPONENT(Bell)

class Cleaner : public Component {
  public:
    // Destroys children while its own object is being destroyed, a nested case that
    // ListsScrollInProportion ends with.
    void OnDestroy() override { DestroyAllChildren(Object()); }
};
REGISTER_COMPONENT(Cleaner)

struct KitTest : testing::Test {
    // Members are built before this body runs, so the engine already exists when the debug
    // settings are replaced.
    KitTest() {
        rings.clear();
        Debug::Configure({});
    }
    void Frames(int count) {
        while (count-- > 0) engine.RunFrame();
    }
    // Assets owns the template from here on and the scene holds the instance, so callers keep a
    // plain pointer and delete nothing.
    static SceneObject* Make(const std::string& json) {
        return Instantiate(Assets::Add(std::make_unique<Template>(ParseJson(json, "test"))));
    }
    Engine engine{0.1};
};

// Checks that the list makes, reuses and replaces copies as the number of values changes.
// "Heading" has no Label, so it adds nothing to the text that is read back.
TEST_F(KitTest, ListsShowTheirValuesOnCopiesOfATemplate) {
    SceneObject* const list = Make(R"({"name": "List", "children": [{"name": "Heading"}]})");
    const Ref<Template> row =
        Assets::Add(std::make_unique<Template>(ParseJson(R"({"name": "Row", "components": {"Label": {}}})", "row")));
    ViewList<Label> rows;
    // Writes the place before the name and then reads the labels back from the scene, not from the
    // ViewList. A wrong order, a wrong index or a leftover row would therefore show in the string.
    const auto show = [&](const std::vector<std::string>& names) {
        rows.Show(*list, row, names,
                  [](Label& label, const std::string& name, int place) { label.Text = std::to_string(place) + name; });
        std::string seen;
        for (Label* label : list->GetAllInChildren<Label>()) seen += label->Text.Get() + " ";
        return seen;
    };
    EXPECT_EQ(show({"Ana", "Bo", "Cy"}), "0Ana 1Bo 2Cy ");
    const Ref<Label> first = rows.All()[0];
    EXPECT_EQ(show({"Di"}), "0Di ");
    EXPECT_EQ(rows.All()[0], first) << "copies are used again";
    // One copy is destroyed behind the list's back, and a frame passes for that to take effect.
    // The next Show has to notice the dead copy and still deliver two working rows.
    rows.All()[0]->Object().Destroy();
    Frames(1);
    EXPECT_EQ(show({"Ed", "Flo"}), "0Ed 1Flo ");
    // The row template has a Label but no Button, so a list of Buttons cannot find its view on the
    // copy and throws.
    EXPECT_THROW(ViewList<Button>().Show(*list, row, std::vector{1}, [](Button&, int) {}), std::logic_error);
}

TEST_F(KitTest, WidgetsFollowWhatTheyAreBoundTo) {
    SceneObject* const panel = Make(R"({"name": "Panel", "components": {"Label": {}, "Toggle": {}},
                                        "children": [{"name": "Badge"}]})");
    const Ref<Toggle> toggle = panel->Get<Toggle>();
    SubscribableValue<int> coins(3);
    SubscribableValue<bool> isNew(false), isOn(true);
    // Declared after the values, so it is destroyed before them and the bindings end while their
    // sources still exist.
    Connections connections;
    connections += Bind(panel->Get<Label>(), coins, [](int count) { return std::to_string(count) + " coins"; });
    connections += Bind(panel->Find("Badge"), isNew);
    connections += Bind(toggle, isOn);
    EXPECT_EQ(panel->Get<Label>()->Text.Get(), "3 coins");
    EXPECT_FALSE(panel->Find("Badge")->IsActive());
    EXPECT_TRUE(toggle->IsOn);
    // No frame runs between this change and the checks, so a binding has to pass a new value on at
    // once.
    coins = 4, isNew = true;
    EXPECT_EQ(panel->Get<Label>()->Text.Get(), "4 coins");
    EXPECT_TRUE(panel->Find("Badge")->IsActive());
    // The toggle binding works both ways: submitting turns the toggle from on to off, and isOn
    // follows.
    toggle->Submit();
    EXPECT_FALSE(isOn) << "the player sets the value";
    panel->Destroy();
    Frames(1);
    // The widgets are gone but the connections still stand. Nothing is expected here except that
    // the new values do not reach for a destroyed label or toggle.
    coins = 5, isOn = true;
}

// The spawn animation takes 1 second, about ten frames, and must end at the scale of 2 from the
// JSON, not at 1. After one frame it is still under 1.5, after thirteen it is done.
TEST_F(KitTest, ButtonsPopUpToTheirOwnScale) {
    SceneObject* const button =
        Make(R"({"name": "Play", "scale": 2, "components": {"ButtonTweener": {"spawnAnimationDuration": 1}}})");
    Frames(1);
    EXPECT_LT(button->LocalScale().X, 1.5f);
    Frames(11);
    EXPECT_EQ(button->LocalScale(), Vec2(2, 2));
    // The press animation dips below 1 and comes back to exactly 1, whatever scale the button had
    // before. Six frames are enough for its task to be done.
    const auto pressing = button->Get<ButtonTweener>()->FadeOutButtonAnimation({});
    Frames(2);
    EXPECT_LT(button->LocalScale().X, 1);
    Frames(4);
    EXPECT_TRUE(pressing.IsDone());
    EXPECT_EQ(button->LocalScale(), Vec2(1, 1));
}

TEST_F(KitTest, ChildrenGrowInTurn) {
    SceneObject* const row = Make(R"({"name": "Row", "components": {"SequenceTweener": {"animationDuration": 0.3}},
                                      "children": [{"name": "A"}, {"name": "B"}]})");
    // After 0.2 of A's 0.3 seconds, A has grown past 0.92 while B still waits at the starting
    // scale, 1 / 1.1 or about 0.909. Two turns of 0.3 seconds are over well within the eight
    // frames run in total.
    Frames(2);
    EXPECT_GT(row->Find("A")->LocalScale().X, 0.92f);
    EXPECT_FLOAT_EQ(row->Find("B")->LocalScale().X, 1 / 1.1f);
    Frames(6);
    EXPECT_EQ(row->Find("B")->LocalScale(), Vec2(1, 1));
}

// Adds a list of three children whose resting places differ on both axes, so that a mix-up of
// items or axes shows in the numbers.
struct Slides : KitTest {
    // The type is spliced into the JSON between two raw strings. Calling this again builds a
    // second list and points "list" at it; the earlier one stays in the scene.
    void Start(const std::string& type) {
        list =
            Make(R"({"name": "List", "components": {"CanvasGroup": {}, "LayoutTweener": {"animationType": ")" + type +
                 R"(", "canvasGroup": ".", "animationTime": 0.2, "itemDelaySeconds": 0.1, "startOffset": 100}},
                       "children": [{"name": "A"}, {"name": "B", "position": [5, -50]}, {"name": "C", "position": [9, -100]}]})");
    }
    // Local positions in child order, x when across is true and y otherwise.
    std::vector<float> Places(bool across) const {
        std::vector<float> places;
        for (const auto& child : list->Children()) {
            places.push_back(across ? child->LocalPosition().X : child->LocalPosition().Y);
        }
        return places;
    }
    float Alpha() const { return list->Get<CanvasGroup>()->Alpha; }
    SceneObject* list = nullptr;
};

TEST_F(Slides, ComeFromTheirOffsetOneAfterTheOther) {
    Start("SlideUp");
    // The group is invisible until the first frame has put the items at their starting places, so
    // they are not seen at rest before they slide in.
    EXPECT_EQ(Alpha(), 0);
    Frames(1);
    EXPECT_EQ(Alpha(), 1);
    EXPECT_THAT(Places(false), ElementsAre(-100, -200, -200));
    // Items start 0.1 seconds apart, so A is already moving while C, with 0.2 seconds to wait, has
    // not left its start.
    Frames(2);
    EXPECT_GT(Places(false)[0], -100);
    EXPECT_EQ(Places(false)[2], -200);
    Frames(6);
    EXPECT_THAT(Places(false), ElementsAre(0, -50, -100));

    Start("SlideRight");
    Frames(1);
    // Each start is the resting x less the offset of 100: 0 - 100, 5 - 100 and 9 - 100.
    EXPECT_THAT(Places(true), ElementsAre(-100, -95, -91));
    Frames(2);
    // Triggered in the middle of a slide. The run has to measure its offset from the resting
    // places; measured from where the items are now, the starts would drift with each trigger.
    list->Get<LayoutTweener>()->TriggerLayoutTweener();
    Frames(1);
    EXPECT_THAT(Places(true), ElementsAre(-100, -95, -91)) << "a second run begins where the first one did";
    Frames(8);
    EXPECT_THAT(Places(true), ElementsAre(0, 5, 9));
}

TEST_F(Slides, LeaveWhenInversed) {
    Start("SlideLeft");
    Frames(8);
    // SlideLeft comes in from the right, so leaving ends at the resting x plus 100: 100, 105 and
    // 109. The group stays visible while items are on their way and turns transparent once they
    // are out.
    list->Get<LayoutTweener>()->InvertedLayoutTweener();
    Frames(3);
    EXPECT_EQ(Alpha(), 1);
    Frames(6);
    EXPECT_THAT(Places(true), ElementsAre(100, 105, 109));
    EXPECT_EQ(Alpha(), 0);
}

// A move takes 0.1 seconds of delay and 0.2 of motion, three frames in all. The second trigger
// comes after two frames, so the first move is replaced before it can complete.
TEST_F(KitTest, OnlyTheLatestMoveCompletes) {
    SceneObject* const root = Make(R"({"name": "Root", "components": {"Bell": {}, "Element": {}}, "children": [
        {"name": "Goal", "components": {"Element": {"Anchor": "Right", "Position": [-10, 5]}}},
        {"name": "Card", "components": {"Element": {"Anchor": "Left"}, "AnchorPositionTweener": {"tween": ".",
         "target": "../Goal", "duration": 0.2, "delay": 0.1, "onStart": "..:Bell.Begin", "onComplete": "..:Bell.End"}}},
        {"name": "Coin", "position": [7, 7], "components": {"MoveTweener": {"tween": ".", "playOnAwake": true,
         "localMove": true, "vectorPosition": [3, 4], "duration": 0.1}}}]})");
    auto* const tweener = root->Find("Card")->Get<AnchorPositionTweener>();
    tweener->TriggerTween();
    Frames(2);
    tweener->TriggerTween();
    Frames(6);
    // Two starts but one end: the replaced move must not ring.
    EXPECT_EQ(rings, "bbe");
    EXPECT_EQ(Element::On(*root->Find("Card"))->Position, Vec2(-10, 5));
    EXPECT_EQ(root->Find("Coin")->LocalPosition(), Vec3(3, 4, 0));
    // The root goes right after the third trigger. That start still rings, but the end must not,
    // since the objects it would move and call are gone.
    tweener->TriggerTween();
    root->Destroy();
    Frames(6);
    EXPECT_EQ(rings, "bbeb");
}

TEST_F(KitTest, PressedButtonsStayPressed) {
    SceneObject* const root = Make(R"({"name": "Root", "children": [
        {"name": "Lamp"}, {"name": "Switch", "components": {"Button": {}, "Animator": {"Clips": {"Pressed": {}, "Normal": {}}},
         "PressButtonToggle": {"pressButton": ".", "objectToToggle": "../Lamp"}, "PressButtonAnimation": {"pressButton": "."}}}]})");
    Button& button = *root->Find("Switch")->Get<Button>();
    // The lamp and the animation are driven by two separate components on the same button, so both
    // are read together to see that they agree.
    const auto state = [&] {
        return std::pair(root->Find("Lamp")->IsActive(), button.Object().Get<Animator>()->Playing());
    };
    button.Click();
    EXPECT_EQ(state(), std::pair(true, std::string("Pressed")));
    button.Click();
    EXPECT_EQ(state(), std::pair(false, std::string("Normal")));
    // A click on a button that is not interactable changes nothing, yet SetPressedState still
    // works from code.
    button.Interactable = false;
    button.Click();
    EXPECT_FALSE(state().first);
    button.Object().Get<PressButtonToggle>()->SetPressedState(true);
    EXPECT_TRUE(state().first);
}

TEST_F(KitTest, TogglesShowTheirState) {
    // Created inactive so that both sprites can be assigned before the components wake and show
    // the first state. In the Animator, the "isOn" pair lists the clip for false first and the one
    // for true second.
    SceneObject* const toggle =
        Make(R"({"name": "Sound", "active": false, "components": {"Image": {}, "ToggleSpriteSwap": {},
        "CustomToggle": {"IsOn": true}, "Animator": {"Bools": {"isOn": ["Off", "On"]}, "Clips": {"Off": {}, "On": {}}}}})");
    auto& swap = *toggle->Get<ToggleSpriteSwap>();
    swap.onSprite = Assets::Add(std::make_unique<Sprite>());
    swap.offSprite = Assets::Add(std::make_unique<Sprite>());
    toggle->SetActive(true);
    EXPECT_EQ(toggle->Get<Image>()->Sprite, swap.onSprite);
    EXPECT_EQ(toggle->Get<Animator>()->Playing(), "On");
    // The starting state is on, so one submit must move both the image and the clip to off.
    toggle->Get<Toggle>()->Submit();
    EXPECT_EQ(toggle->Get<Image>()->Sprite, swap.offSprite);
    EXPECT_EQ(toggle->Get<Animator>()->Playing(), "Off");
}

TEST_F(KitTest, PanelsAreFoundWhereTheyWereLeft) {
    // The process id keeps test processes that run at the same time out of each other's stored
    // preferences.
    const auto folder = std::filesystem::temp_directory_path() / ("kit-" + std::to_string(getpid()));
    SetDirectories({.Persistent = folder});
    const std::string json =
        R"({"name": "Panel", "position": [10, 20, 3], "components": {"DraggablePanel": {"panelId": "log"}}})";
    SceneObject* const panel = Make(json);
    EXPECT_EQ(panel->Position(), Vec3(10, 20, 3));
    auto& handler = *panel->Get<DraggablePanel>();
    // The panel is gripped 2 to the right of its position, and that distance is kept: a pointer at
    // 50 puts it at 48, and one at 102 at 100. The depth of 3 stays during the drag.
    handler.OnDragBegin({.Position = {12, 20}});
    handler.OnDrag({.Position = {50, 50}});
    EXPECT_EQ(panel->Position(), Vec3(48, 50, 3));
    handler.OnDragEnd({.Position = {102, 100}});
    // A new panel with the same panelId takes the place stored at the end of the drag instead of
    // the JSON position. Its depth comes back as 0, not 3.
    EXPECT_EQ(Make(json)->Position(), Vec3(100, 100, 0));
    // Flushed before the folder goes, so the stored place is not still waiting to be written
    // there.
    Preferences::Get().Flush();
    std::filesystem::remove_all(folder);
}

TEST_F(KitTest, LinesJoinTheirPoints) {
    SceneObject* const root = Make(R"({"name": "Root", "children": [
        {"name": "A", "position": [100, 100]}, {"name": "B", "position": [40, 20]},
        {"name": "Line", "components": {"Element": {}, "LineBetweenObjects": {"point1": "../A", "point2": "../B"}}}]})");
    SceneObject& line = *root->Find("Line");
    Frames(1);
    // The line sits halfway between (100, 100) and (40, 20). The difference of (60, 80) gives a
    // length of 100 and an angle of atan(80 / 60), about 53.13 degrees.
    EXPECT_EQ(line.Position(), Vec3(70, 60, 0));
    EXPECT_NEAR(line.Rotation(), 53.13f, 0.01f);
    EXPECT_THAT((std::array{Element::On(line)->Width(), Element::On(line)->Height()}),
                Pointwise(testing::FloatEq(), {100, 5}));
    // With one end inactive the line stays as it was. Had it followed B to the origin, its middle
    // would be (50, 50).
    root->Find("A")->SetActive(false);
    root->Find("B")->SetPosition({0, 0, 0});
    Frames(1);
    EXPECT_EQ(line.Position(), Vec3(70, 60, 0));
}

TEST_F(KitTest, ElementsKeepClearOfCutOuts) {
    // The usable area runs from y 100 to 1800 on a screen 2000 high, which makes the anchors 0.05
    // and 0.9.
    Screen::Set({1000, 2000}, {{0, 100}, {1000, 1800}});
    SceneObject* const root = Make(R"({"name": "Root", "components": {"Element": {"Anchor": "Stretch"}, "SafeArea": {}},
        "children": [{"name": "Bar", "components": {"Element": {"Anchor": "Stretch"}, "SafeAreaExtended": {"anchorMaxY": true}}},
                     {"name": "Foot", "components": {"Element": {"Anchor": "StretchBottom"}, "SafeAreaExtended": {"anchorMinY": true}}}]})");
    // References to the live fields, so the last check reads the value after the second
    // Screen::Set. Bar takes over just the upper edge, while Foot lifts both its y anchors from 0
    // to 0.05 to keep its height.
    const Field<Anchors>&all = Element::On(*root)->Anchor, &top = Element::On(*root->Find("Bar"))->Anchor;
    EXPECT_EQ(Element::On(*root->Find("Foot"))->Anchor, (Anchors{{0, 0.05f}, {1, 0.05f}})) << "as high as before";
    EXPECT_EQ(all, (Anchors{{0, 0.05f}, {1, 0.9f}}));
    EXPECT_EQ(top, (Anchors{{0, 0}, {1, 0.9f}}));
    // Without a second argument the whole screen is usable, so the anchors return to the full
    // range.
    Screen::Set({2000, 1000});
    EXPECT_EQ(all, (Anchors{{0, 0}, {1, 1}}));
}

TEST_F(KitTest, ListsScrollInProportion) {
    SceneObject* const view =
        Make(R"({"name": "View", "components": {"Element": {"Size": [100, 100]}, "ScrollView": {"Content": "List"}},
        "children": [{"name": "List", "components": {"Element": {"Anchor": "StretchTop", "Pivot": [0.5, 1], "Size": 0}, "SizeToContent": {}, "Column": {}},
        "children": [{"name": "1", "components": {"Element": {}}}, {"name": "2", "components": {"Element": {}}},
                     {"name": "3", "components": {"Element": {}}}, {"name": "4", "components": {"Element": {}}}]}]})");
    ScrollView& scroll = *view->Get<ScrollView>();
    SceneObject& list = *view->Find("List");
    // The four rows make a list 400 high. The middle of row 2 lies 150 below the top, which gives
    // 1 - 150 / 400 = 0.625, while the first and last rows go right to the ends, 1 and 0.
    for (const auto& [name, place] : {std::pair("4", 0.0f), {"2", 1 - 150 / 400.0f}, {"1", 1.0f}}) {
        ScrollTo(scroll, *Element::On(list), *Element::On(*list.Find(name)));
        EXPECT_FLOAT_EQ(scroll.NormalizedPosition().Y, place) << name;
    }
    // The children leave the list at once, without a frame in between.
    DestroyAllChildren(list);
    EXPECT_TRUE(list.Children().empty());

    SceneObject::Create("5", &list);
    const Ref<Cleaner> cleaner = list.Add<Cleaner>();
    view->Destroy();
    Frames(1);
    EXPECT_FALSE(cleaner);
}

TEST_F(KitTest, SpritesFillTheirSpace) {
    // The window is twice as wide as it is high, and the stretch below depends on that shape.
    const auto display = Display::OpenHidden(200, 100);
    const Ref<Sprite> sprite = ConvertToSprite(Assets::Add(std::make_unique<Texture>(1000, 500)));
    // 1000 by 500 pixels become 10 by 5 units around the centre, which is 100 pixels to a unit.
    EXPECT_EQ(sprite->Bounds(), (Rect{{-5, -2.5f}, {5, 2.5f}}));
    EXPECT_FALSE(ConvertToSprite({}));

    SceneObject* const back = Make(R"({"name": "Back", "components": {"SpriteRenderer": {},
        "SpriteStretch": {"spriteRenderer": ".", "spriteWidthMarginPercentage": 0.1, "stretchOnStart": true}}})");
    // The sprite and the camera are both in place before the first frame, in which the stretch on
    // start happens.
    back->Get<SpriteRenderer>()->Sprite = sprite;
    Camera& camera = *SceneObject::Create("Camera")->Add<Camera>();
    Frames(1);
    // The result fits a view of 20 by 10 units: the margin of 0.1 counts the sprite's width as 9,
    // so x is 20 / 9, and y is 10 / 5.
    EXPECT_THAT((std::array{back->LocalScale().X, back->LocalScale().Y}),
                Pointwise(FloatNear(1e-4f), {20 / 9.0f, 2.0f}));
    back->Get<SpriteStretch>()->keepAspectRatio = true;
    // Width asks for 18 / 9 = 2 and height for 9 / 5 = 1.8. With the aspect ratio kept, the larger
    // one serves both axes, so the space is filled with no gap.
    back->Get<SpriteStretch>()->StretchSprite({18, 9});
    EXPECT_THAT((std::array{back->LocalScale().X, back->LocalScale().Y}), Pointwise(FloatNear(1e-4f), {2.0f, 2.0f}));

    const Ref<Texture> picture = TakeScreenShot(camera, 30, 20);
    EXPECT_EQ(picture->Width(), 30);
    EXPECT_THAT(picture->Name, testing::StartsWith("Screenshot 20"));
    // Destroys the assets while the display is still open, as the display closes when the test
    // returns.
    Assets::DestroyAll();
}

}  // namespace
