#include <gmock/gmock.h>

#include <filesystem>

#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/Loop.h"
#include "engine/scene/Builder.h"
#include "engine/scene/Engine.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/Template.h"

using namespace engine;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

std::vector<std::string> trace;

struct Speaker {
    virtual ~Speaker() = default;
    virtual std::string Speak() = 0;
};

/** Writes down its hooks, and does in one of them what `Act` says. */
class Tracer : public Component, public Speaker {
  public:
    std::string Word = "?";
    std::string Act, ActIn;
    Ref<SceneObject> Victim;
    Ref<Speaker> Friend;
    std::vector<Ref<Tracer>> Others;
    Calls OnCall;

    void OnCreate() override { Note("create"); }
    void OnEnable() override { Note("enable"); }
    void OnStart() override { Note("start"); }
    void OnUpdate() override { Note("update"); }
    void OnLateUpdate() override { Note("late"); }
    void OnDisable() override { Note("disable"); }
    void OnDestroy() override { Note("destroy"); }
    std::string Speak() override { return Word; }
    void Call() { Note("called"); }

  private:
    void Note(const std::string& hook) {
        trace.push_back(Word + " " + hook);
        if (hook != ActIn) return;
        if (Act == "destroy" && Victim) Victim->Destroy();
        if (Act == "hide" && Victim) Victim->SetActive(false);
        if (Act == "throw") throw std::runtime_error("as asked");
        if (Act == "add") SceneObject::Create("added")->Add<Tracer>()->Word = "added";
    }
};
BOOST_DESCRIBE_STRUCT(Tracer, (Component), (Word, Act, ActIn, Victim, Friend, Others, OnCall, Call))
REGISTER_COMPONENT(Tracer)

class First : public Tracer {};
BOOST_DESCRIBE_STRUCT(First, (Tracer), ())
REGISTER_COMPONENT(First, -2000)

/** Requires its friend, and fails without its home. */
class Guest : public Component {
  public:
    Required<Tracer> Friend;
    Ref<SceneObject> Home;
    void OnStart() override { Home->SetActive(true); }
    void OnUpdate() override { Object().Need<First>().Word = "found"; }
};
BOOST_DESCRIBE_STRUCT(Guest, (Component), (Friend, Home))
REGISTER_COMPONENT(Guest)

class Idle : public Component {};
REGISTER_COMPONENT(Idle)

struct SceneTest : testing::Test {
    SceneTest() {
        SetDirectories({.Assets = folder, .Persistent = folder});
        trace.clear();
    }
    ~SceneTest() {
        engine.reset();
        std::filesystem::remove_all(folder);
    }
    void Write(const std::string& file, const std::string& text) { WriteFile(folder / file, text); }
    SceneObject* Make(const std::string& json) {
        return Instantiate(Assets::Add(std::make_unique<Template>(ParseJson(json, "test"))));
    }

    const std::filesystem::path folder =
        std::filesystem::temp_directory_path() / ("scene-test-" + std::to_string(getpid()));
    std::unique_ptr<Engine> engine = std::make_unique<Engine>(0.02);
    std::vector<std::string> log;
    Connection listening = OnLogMessage([this](const LogMessage& message) { log.push_back(message.Text); });
};

TEST_F(SceneTest, HooksRunInTheirOrder) {
    SceneObject* const parent = Make(R"({"name": "P", "components": {"Tracer": {"Word": "parent"}}, "children": [
        {"name": "A", "components": {"Tracer": {"Word": "a"}}},
        {"name": "B", "active": false, "components": {"Tracer": {"Word": "b"}}},
        {"name": "C", "components": {"First": {"Word": "first"}}}]})");
    EXPECT_THAT(trace,
                ElementsAre("first create", "a create", "parent create", "first enable", "a enable", "parent enable"));
    trace.clear();
    engine->RunFrame();
    EXPECT_THAT(trace, ElementsAre("first start", "a start", "parent start", "first update", "a update",
                                   "parent update", "first late", "a late", "parent late"));
    trace.clear();
    parent->Find("B")->SetActive(true);
    parent->Find("A")->Destroy();
    EXPECT_EQ(parent->Find("A"), nullptr);
    parent->Find("C")->SetActive(false);
    EXPECT_THAT(trace, ElementsAre("b create", "b enable", "first disable"));
    trace.clear();
    engine->RunFrame();
    EXPECT_THAT(trace, ElementsAre("b start", "a update", "parent update", "b update", "a late", "parent late",
                                   "b late", "a disable", "a destroy"));
}

TEST_F(SceneTest, WhatWaitsEndsBeforeWhatItTouches) {
    Make(R"({"name": "A", "components": {"Tracer": {"Word": "a"}}})");
    struct Guard {
        ~Guard() { trace.push_back("guard"); }
    };
    []() -> Task<> {
        const Guard guard;
        co_await WaitFrames(1000);
    }()
                .Forget();
    engine.reset();
    EXPECT_THAT(trace, ElementsAre("a create", "a enable", "guard", "a disable", "a destroy"));
}

TEST_F(SceneTest, AnythingCanHappenInAnyHook) {
    for (const std::string act : {"destroy", "hide", "throw", "add"}) {
        for (const std::string hook : {"create", "enable", "start", "update", "late", "disable", "destroy"}) {
            for (const std::string victim : {".", "..", "../Next", "Below"}) {
                const Ref<SceneObject> root =
                    Make(R"({"name": "Root", "children": [
                    {"name": "Acting", "components": {"Tracer": {"Act": ")" +
                         act + R"(", "ActIn": ")" + hook + R"(", "Victim": ")" + victim +
                         R"("}}, "children": [{"name": "Below", "components": {"Tracer": {}}}]},
                    {"name": "Next", "components": {"Tracer": {}}}]})");
                engine->RunFrame();
                engine->RunFrame();
                if (root) root->Destroy();
                engine->RunFrame();
                EXPECT_FALSE(root);
            }
        }
    }
    EXPECT_THAT(log, testing::Each(testing::EndsWith(": as asked")));
}

TEST_F(SceneTest, DestructionInTheMiddleOfEveryWait) {
    const auto waiting = [](Ref<SceneObject> object, int kind, int& ended) -> Task<> {
        const auto life = object->Get<Tracer>()->Lifetime();
        if (kind == 0) co_await WaitFrames(100, life);
        if (kind == 1) co_await WaitDelay(100, life);
        if (kind == 2) co_await WaitUntil([] { return false; }, life);
        std::vector<Task<>> both;
        for (int i = 0; kind == 3 && i < 2; ++i) both.push_back(WaitFrames(100 + i, life));
        co_await AwaitAll(both);
        EXPECT_FALSE(object);
        ++ended;
    };
    int ended = 0;
    for (int kind = 0; kind < 4; ++kind) {
        SceneObject* const object = SceneObject::Create("waiting");
        object->Add<Tracer>();
        waiting(object, kind, ended).Forget();
        engine->RunFrame();
        object->Destroy();
        engine->RunFrame();
        engine->RunFrame();
    }
    EXPECT_EQ(ended, 4);
}

TEST_F(SceneTest, TemplatesCanBeVariedAndReferTheirOwnObjects) {
    Write("templates/button.json", R"({"name": "Button", "components": {"Tracer": {"Word": "press", "Friend": "Label"}},
        "children": [{"name": "Label", "components": {"Tracer": {"Word": "label"}}}, {"name": "Icon"}]})");
    Write(
        "templates/dialog.json",
        R"({"name": "Dialog", "components": {"Tracer": {"Others": ["Yes", "No"], "OnCall": "Yes:Tracer.Call"}}, "children": [
        {"template": "button", "name": "Yes", "children": [{"name": "Label", "components": {"Tracer": {"Word": "yes"}}}]},
        {"template": "button", "name": "No", "position": [1, 2], "children": [{"name": "Badge"}]}]})");
    const auto* dialog = Instantiate<Tracer>("dialog");
    EXPECT_EQ(dialog->Others[0]->Friend->Speak(), "yes");
    EXPECT_EQ(dialog->Others[1]->Friend->Speak(), "label");
    EXPECT_EQ(dialog->Others[1]->Object().Children().size(), 3u);
    EXPECT_EQ(dialog->Object().Find("No")->Position(), Vec3(1, 2, 0));
    trace.clear();
    dialog->OnCall();
    EXPECT_THAT(trace, ElementsAre("press called"));

    Write("templates/warning.json", R"({"template": "dialog", "name": "Warning", "children": [
        {"name": "Yes/Label", "components": {"Tracer": {"Word": "leave"}}}]})");
    const auto* warning = Instantiate<Tracer>("warning");
    EXPECT_EQ(warning->Others[0]->Friend->Speak(), "leave");
    EXPECT_EQ(warning->Object().Children().size(), 2u);
}

TEST_F(SceneTest, TheStyleGivesColoursAlsoTransparent) {
    Write("style.json", R"({"color": {"rose": "#FF5C7A"}, "size": 3})");
    EXPECT_EQ(PrepareNode(ParseJson(R"({"a": ["$color.rose", "$color.rose/80", "$size"]})", "test")),
              ParseJson(R"({"a": ["#FF5C7A", "#FF5C7A80", 3]})", "test"));
    EXPECT_THROW(PrepareNode(ParseJson(R"({"a": "$size/80"})", "test")), JsonError);
}

TEST_F(SceneTest, MistakesNameTheirPlaceAndLeaveNothing) {
    const auto error = [this](const std::string& file, const std::string& text) -> std::string {
        Write("templates/" + file + ".json", text);
        try {
            Instantiate(file);
        } catch (const std::exception& error) {
            return error.what();
        }
        return "none";
    };
    EXPECT_EQ(error("a", R"({"name": "A", "children": [{"name": "B", "components": {"Tracer": {"Word": 5}}}]})"),
              "Template a: A/B: Tracer.Word: expected a text, found 5");
    EXPECT_THAT(error("b", R"({"name": "A", "components": {"Trcer": {}}})"), HasSubstr("there is no component Trcer"));
    EXPECT_THAT(error("c", R"({"name": "A", "components": {"Tracer": {"Victim": "X"}}})"), HasSubstr("found \"X\""));
    EXPECT_THAT(error("d", R"({"name": "A", "components": {"Tracer": {"Wrd": "X"}}})"), HasSubstr("no field \"Wrd\""));
    EXPECT_EQ(error("g", R"({"name": "A", "components": {"Guest": {}}})"),
              "Template g: A: Guest.Friend: has to be set");
    EXPECT_THAT(error("e", R"({"template": "e"})"), HasSubstr("e contains itself"));
    EXPECT_THAT(error("h", R"({"template": "a", "children": [{"name": "B/Labl"}]})"), HasSubstr("found \"B/Labl\""));
    Write("templates/screen.json", R"({"components": {"Element": {}}, "children": [{"name": "Title"}]})");
    EXPECT_THAT(error("i", R"({"template": "screen", "children": [{"name": "Titel", "components": {"Label": {}}}]})"),
                HasSubstr("found \"Titel\""));
    EXPECT_THAT(error("f", "{\n  \"name\": ,}"), HasSubstr("f.json:2:"));
    EXPECT_TRUE(Scenes::Roots().empty());
    EXPECT_TRUE(trace.empty());
}

TEST_F(SceneTest, WhatIsMissingInAHookIsNamed) {
    Make(R"({"name": "A", "children": [{"name": "B", "components": {"Guest": {"Friend": "."}, "Tracer": {}}}]})");
    engine->RunFrame();
    EXPECT_THAT(log,
                ElementsAre("Guest.OnStart of A/B, where these are not set: Home: There is no SceneObject (any more) "
                            "where one is needed",
                            "Guest.OnUpdate of A/B: There is no First on A/B"));
}

TEST_F(SceneTest, ScenesReplaceEachOther) {
    Write("game.json", R"({"Scenes": ["one", "two"]})");
    Write("scenes/one.json", R"({"objects": [{"name": "X", "components": {"Tracer": {"Word": "one"}}}]})");
    Write("scenes/two.json", R"({"objects": [{"name": "Y", "components": {"Tracer": {"Word": "two", "Victim": "/Z/W"}}},
                                             {"name": "Z", "children": [{"name": "W"}], "components": {"First": {"Word": "early"}}}]})");
    Write("scenes/bad.json", R"({"objects": [{"nme": "Y"}]})");
    const auto loaded = Scenes::Loaded().Subscribe([](const std::string& name) { trace.push_back("loaded " + name); });
    SceneObject* const kept = SceneObject::Create("Kept");
    Scenes::Keep(*kept);
    Scenes::Load(0);
    engine->RunFrame();
    trace.clear();
    Scenes::Load("bad");
    engine->RunFrame();
    EXPECT_EQ(Scenes::Active(), "one");
    EXPECT_THAT(log, ElementsAre(HasSubstr("bad.json: nme: an object has no such member")));
    trace.clear();
    Scenes::Load("two");
    engine->RunFrame();
    EXPECT_THAT(trace, ElementsAre("one update", "one late", "one disable", "one destroy", "early create", "two create",
                                   "early enable", "two enable", "loaded two"));
    EXPECT_TRUE(kept->IsAlive());
    EXPECT_EQ(Scenes::Of(*kept), "");
}

TEST_F(SceneTest, PlacesFollowTheirParents) {
    SceneObject* const parent = SceneObject::Create("parent");
    parent->SetLocalPosition({10, 0, 1});
    parent->SetLocalRotation(90);
    parent->SetLocalScale({2, 2});
    SceneObject* const child = SceneObject::Create("child", parent);
    child->SetLocalPosition({1, 0, 1});
    EXPECT_NEAR(child->Position().X, 10, 1e-5);
    EXPECT_NEAR(child->Position().Y, 2, 1e-5);
    EXPECT_EQ(child->Position().Z, 2);
    child->SetParent(nullptr);
    EXPECT_NEAR(child->LocalPosition().Y, 2, 1e-5);
    EXPECT_NEAR(child->LocalRotation(), 90, 1e-5);
    EXPECT_NEAR(child->LocalScale().X, 2, 1e-5);
    child->SetParent(parent, KeepPlace::Local);
    EXPECT_NEAR(child->Position().Y, 20, 1e-5);
    EXPECT_THROW(parent->SetParent(child), std::invalid_argument);
}

}  // namespace
