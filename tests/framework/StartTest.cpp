/*
 * Starts an application from JSON files in a temporary folder and checks in which order its
 * modules start, finish, fail and shut down. The fixture writes the settings and scenes, and Start
 * adds a context template, loads the first scene and runs one frame. Modules created from that
 * template write "+name" when they begin, "!name" when they are ready and "-name" when they shut
 * down into one shared trace. Tests then run further frames, which let waiting modules go on, and
 * compare the trace.
 */
#include <gmock/gmock.h>

#include "engine/core/Files.h"
#include "engine/scene/Engine.h"
#include "engine/scene/Scenes.h"
#include "framework/services/Bootstrapper.h"
#include "framework/services/Context.h"

using namespace game;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// Modules are created from JSON and cannot be handed a reference to the fixture, so they report
// through this shared list. The fixture empties it before each test.
std::vector<std::string> trace;

class Module : public Component, public IInitializableAsync, public IShutdowneable {
  public:
    int Frames = 0;
    bool Fails = false, FailsAtTheEnd = false;
    // The "+" is written before the wait and the "!" after it, so a module with Frames at 0 writes
    // both in one go, while one that waits lets others write in between. A failing module never
    // writes its "!".
    Task<> Init(CancellationToken token) override {
        trace.push_back("+" + Object().Name);
        co_await WaitFrames(Frames, token);
        if (Fails) throw std::runtime_error(Object().Name + " failed");
        trace.push_back("!" + Object().Name);
    }
    void Shutdown() override {
        // Written before the throw, so the trace also shows a shutdown that fails.
        trace.push_back("-" + Object().Name);
        if (FailsAtTheEnd) throw std::runtime_error(Object().Name + " does not end");
    }
};
BOOST_DESCRIBE_STRUCT(Module, (Component), (Frames, Fails, FailsAtTheEnd))
REGISTER_COMPONENT(Module)

struct StartTest : testing::Test {
    StartTest() {
        trace.clear();
        // The member initialisers have already run here, so the engine exists before the
        // directories are set and the files are written. What matters is that both happen before
        // Start loads a scene.
        SetDirectories({.Assets = folder, .Persistent = folder});
        WriteFile(folder / "game.json", R"({"Scenes": ["Boot"]})");
        WriteFile(folder / "scenes/Boot.json", R"({"objects": []})");
        WriteFile(folder / "scenes/Later.json", R"({"objects": []})");
        WriteFile(folder / "settings/ZephrinSettings.json",
                  R"({"scenes": ["Boot"], "logSettings": {"LogType": "Info", "StacktraceLogType": "Exception"}})");
    }
    ~StartTest() {
        // The engine goes first, because destroying it may still shut modules down, and they
        // should find the locator and their files in place.
        engine.reset();
        Locator::Clear();
        std::filesystem::remove_all(folder);
    }
    void Start(const std::string& modules, const std::string& stages) {
        // The template switches off the context's own initialisation and registration. The tests
        // can still fetch it from the locator as "ProjectContext" after Start, so both are left to
        // the application start.
        WriteFile(
            folder / "templates/ProjectContext.json",
            R"({"name": "Project", "components": {"Context": {"initializeOnCreate": false, "registerOnLocator": false,
                      "initializationStages": )" +
                stages + R"(}}, "children": )" + modules + "}");
        // The application starts from within the creation of the scene, so the subscription has to
        // exist before Load. It is dropped after the first frame, or the later load of another
        // scene would start the application a second time.
        starting =
            Scenes::Creating().Subscribe([](const std::string&) { ApplicationBootstrapper::StartApplication(); });
        Scenes::Load(0);
        Frames(1);
        starting.Disconnect();
    }
    void Frames(int count) {
        while (count-- > 0) engine->RunFrame();
    }

    // The process id keeps test processes that run side by side out of each other's files. Tests
    // within one process share the path, which is why the destructor removes the folder.
    const std::filesystem::path folder =
        std::filesystem::temp_directory_path() / ("start-test-" + std::to_string(getpid()));
    // Held by pointer so that a test can destroy the engine early and look at what its end does.
    std::unique_ptr<Engine> engine = std::make_unique<Engine>(0.02);
    Connection starting;
    std::vector<std::string> log;
    // Declared after log, so the subscription ends before the list it writes to is destroyed.
    Connection listening = OnLogMessage([this](const LogMessage& message) { log.push_back(message.Text); });
};

// A waits three frames while B, from the same stage, is ready at once. C belongs to the next stage
// and must not begin before A is ready, so "!A" comes before "+C".
TEST_F(StartTest, StagesFollowEachOtherAndEndInReverse) {
    Start(R"([{"name": "A", "components": {"Module": {"Frames": 3}}}, {"name": "B", "components": {"Module": {}}},
              {"name": "C", "components": {"Module": {}}}])",
          R"([{"modules": ["A", "B"]}, {"modules": ["C"]}])");
    EXPECT_THAT(trace, ElementsAre("+A", "+B", "!B"));
    const auto context = Locator::Get<Context>("ProjectContext");
    Frames(4);
    EXPECT_THAT(trace, ElementsAre("+A", "+B", "!B", "!A", "+C", "!C"));
    EXPECT_TRUE(context->IsInitialized());
    EXPECT_THAT(log, testing::Contains("<b>[ApplicationBootstrapper.SetupProjectContext]</b> [Info] [Initialization]: "
                                       "Instantiating ProjectContext"));
    // B comes first in the report although the stage names A first; it was ready frames earlier.
    EXPECT_THAT(log, testing::Contains(HasSubstr(
                         "Context Project initialization finished. Report:\nModule B initialization time: ")));

    trace.clear();
    Scenes::Load("Later");
    Frames(1);
    // The shutdown happens within this call, in reverse order of the start and before another
    // frame runs. The new start follows in the next frame, although the subscription made by Start
    // is long gone.
    ApplicationBootstrapper::RelaunchApplication();
    EXPECT_THAT(trace, ElementsAre("-C", "-B", "-A"));
    Frames(1);
    EXPECT_THAT(trace, ElementsAre("-C", "-B", "-A", "+A", "+B", "!B"));
    Frames(5);
    EXPECT_TRUE(Locator::Get<Context>("ProjectContext")->IsInitialized());
    // The old context is still held by the local pointer, so its address cannot be reused and
    // different pointers really mean different contexts.
    EXPECT_NE(Locator::Get<Context>("ProjectContext"), context);
}

TEST_F(StartTest, AFailureIsReportedAndLaterStagesNeverStart) {
    std::string reason;
    // Subscribed before Start, because A waits for no frames and can fail during it. The name
    // hides the fixture's own connection, which goes on filling log.
    const auto listening = ApplicationBootstrapper::StartFailed().Subscribe([&](const auto& why) { reason = why; });
    Start(R"([{"name": "A", "components": {"Module": {"Fails": true}}}, {"name": "B", "components": {"Module": {}}},
              {"name": "C", "components": {"Module": {}}}])",
          R"([{"modules": ["A", "B"]}, {"modules": ["C"]}])");
    Frames(2);
    // The failure of A does not keep B, from the same stage, from getting ready, but the stage as
    // a whole has failed and C never begins.
    EXPECT_THAT(trace, ElementsAre("+A", "+B", "!B"));
    EXPECT_THAT(log, testing::Contains("A failed"));
    EXPECT_EQ(reason, "A failed");
}

TEST_F(StartTest, ADestroyedContextShutsItsModulesDown) {
    Start(R"([{"name": "A", "components": {"Module": {}}}, {"name": "B", "components": {"Module": {}}}])",
          R"([{"modules": ["A", "B"]}])");
    trace.clear();
    engine.reset();
    EXPECT_THAT(trace, ElementsAre("-B", "-A"));
}

TEST_F(StartTest, AModuleThatDoesNotEndLeavesNoOtherRunning) {
    Start(
        R"([{"name": "A", "components": {"Module": {}}}, {"name": "B", "components": {"Module": {"FailsAtTheEnd": true}}},
              {"name": "C", "components": {"Module": {}}}])",
        R"([{"modules": ["A", "B"]}, {"modules": ["C"]}])");
    trace.clear();
    const auto context = Locator::Get<Context>("ProjectContext");
    EXPECT_THROW(context->Shutdown(), std::runtime_error);
    // The exception of B must not leave A running or make the second call repeat work: over both
    // calls each module shuts down once, and the second call does not throw.
    context->Shutdown();
    EXPECT_THAT(trace, ElementsAre("-C", "-B", "-A"));
}

TEST_F(StartTest, AContextThatIsLeftStartsNothingMoreUntilItBeginsAgain) {
    Start(R"([{"name": "A", "components": {"Module": {"Frames": 2}}}, {"name": "B", "components": {"Module": {}}}])",
          R"([{"modules": ["A"]}, {"modules": ["B"]}])");
    const auto context = Locator::Get<Context>("ProjectContext");
    // A is still waiting for its two frames here. It may finish, which gives "!A", but the stage
    // with B is not started afterwards. The Init below begins again with the first stage, so A
    // runs a second time before B.
    context->Shutdown();
    Frames(5);
    EXPECT_THAT(trace, ElementsAre("+A", "!A"));
    context->Init().Forget();
    Frames(5);
    EXPECT_THAT(trace, ElementsAre("+A", "!A", "+A", "!A", "+B", "!B"));
}

TEST_F(StartTest, ADestroyedContextStartsNothingMore) {
    Start(R"([{"name": "A", "components": {"Module": {"Frames": 2}}}, {"name": "B", "components": {"Module": {}}}])",
          R"([{"modules": ["A"]}, {"modules": ["B"]}])");
    // Destroyed while A is still waiting. The pending wait comes to its end during the following
    // frames, but the context no longer moves on to B.
    Locator::Get<Context>("ProjectContext")->Object().Destroy();
    Locator::Unregister<Context>("ProjectContext");
    Frames(5);
    EXPECT_THAT(trace, ElementsAre("+A", "!A"));
}

}  // namespace
