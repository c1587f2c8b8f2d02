/*
 * Exercises the locator, action router, tick manager, state machine and countdown, using real
 * engine frames where time matters. The fixture owns an engine with a step of 0.25, so every
 * RunFrame call moves time by a known amount and reaches what is registered with a TickManager.
 * Callbacks append to a local string or list, and the tests compare the resulting order with the
 * expected one. Services are reached through static Locator calls, so the fixture has to clear
 * them before the next test begins.
 */
#include <gmock/gmock.h>

#include "engine/scene/Engine.h"
#include "engine/scene/SceneObject.h"
#include "framework/Fsm.h"
#include "framework/services/ActionRouter.h"
#include "framework/services/Timers.h"

using namespace game;
using testing::ElementsAre;

namespace {

struct ServicesTest : testing::Test {
    ServicesTest() { Debug::Configure({}); }
    // Without this, the "spare" horn that the first test leaves registered would still be there
    // for the next test in the same process.
    ~ServicesTest() { Locator::Clear(); }
    Engine engine{0.25};
};

// Returns the text of the exception, or "none" when nothing is thrown, so a call that wrongly
// succeeds shows up as a plain text mismatch. Only exceptions derived from std::exception are
// caught.
std::string Error(auto&& call) {
    try {
        call();
    } catch (const std::exception& error) {
        return error.what();
    }
    return "none";
}

struct ISound {
    virtual ~ISound() = default;
};
struct Horn : ISound {};

TEST_F(ServicesTest, LocatorFindsExactlyWhatWasRegistered) {
    const auto horn = std::make_shared<Horn>();
    Locator::Register<ISound>(horn);
    Locator::Register<ISound>(std::make_shared<Horn>(), "spare");
    EXPECT_EQ(Locator::Get<ISound>(), horn);
    EXPECT_NE(Locator::Get<ISound>("spare"), horn);
    EXPECT_EQ(Locator::GetAll<ISound>().size(), 2u);
    // A service is found by the type it was registered under, not by its dynamic type: the object
    // is a Horn, but asking for Horn finds nothing.
    EXPECT_TRUE(Locator::Find<ISound>() == horn && !Locator::Find<Horn>());
    EXPECT_EQ(Error([&] { Locator::Register<ISound>(horn); }),
              "A service of type (anonymous namespace)::ISound is already registered");
    EXPECT_EQ(Error([&] { Locator::Register<ISound>(std::shared_ptr<ISound>()); }),
              "Trying to register a null service");
    EXPECT_EQ(Error([] { Locator::Get<Horn>("x"); }),
              "There is no service of type (anonymous namespace)::Horn with tag x registered");
    Locator::Unregister<ISound>();
    EXPECT_EQ(Error([] { Locator::Unregister<ISound>(); }),
              "There is no service of type (anonymous namespace)::ISound registered");
}

TEST_F(ServicesTest, ActionsReachTheLatestFirstAndEachOnce) {
    ActionRouter router;
    std::string called;
    // These are declared after the router and the string, so they are destroyed first. The third
    // callback also captures them by reference and must not outlive them.
    Connection a, b, c;
    a = router.Subscribe("Buy", [&](const std::any&) { called += "a"; });
    b = router.Subscribe("Buy", [&](const std::any&) { called += "b"; });
    // The last subscriber runs first, writes "hat " and disconnects both a and itself in the
    // middle of the call. The router must then skip a, which has not been reached yet, and still
    // go on to b, which gives "hat b".
    c = router.Subscribe("Buy", [&](const std::any& what) {
        called += std::any_cast<std::string>(what);
        a.Disconnect();
        c.Disconnect();
    });
    router.Invoke("Buy", std::string("hat "));
    EXPECT_EQ(called, "hat b");
    EXPECT_TRUE(router.IsActionSubscribed("Buy"));
    EXPECT_FALSE(router.IsActionSubscribed("Sell"));
}

struct Ticked : ITickable {
    std::function<void(float)> OnTick;
    void Tick(float deltaTime) override { OnTick(deltaTime); }
};

TEST_F(ServicesTest, TicksFollowTheLiveList) {
    TickManager* const manager = SceneObject::Create("ticks")->Add<TickManager>();
    std::string called;
    const auto make = [&](std::string name) {
        const auto ticked = std::make_shared<Ticked>();
        ticked->OnTick = [&called, name](float) { called += name; };
        return ticked;
    };
    const auto a = make("a"), b = make("b"), c = make("c");
    manager->Register(a);
    // Registering the same object twice must not make it tick twice; the expected string holds a
    // single "0.25".
    manager->Register(a);
    manager->Register(b);
    // Replaces the callback after registration and registers c from inside a tick. As c stands
    // behind the entry now running, it is reached in the same frame: "0.25", then "b", then "c".
    // The number is "0.250000" cut to four characters.
    a->OnTick = [&](float deltaTime) {
        called += std::to_string(deltaTime).substr(0, 4);
        manager->Register(c);
    };
    engine.RunFrame();
    EXPECT_EQ(called, "0.25bc");
    manager->Unregister(a.get());
    called.clear();
    engine.RunFrame();
    EXPECT_EQ(called, "bc");
}

// The values leave a gap between 1 and 4, so the machine cannot treat a state's value as its
// position in a dense list.
enum class Light { Red = 0, Green = 1, Broken = 4 };
BOOST_DESCRIBE_ENUM(Light, Red, Green, Broken)
enum class Push { Go, Hit };
BOOST_DESCRIBE_ENUM(Push, Go, Hit)

TEST_F(ServicesTest, StateMachinesWalkTheirTransitionsInOrder) {
    TickManager* const ticks = SceneObject::Create("ticks")->Add<TickManager>();
    ticks->Init();
    const auto machine = std::make_shared<FSM<Light, Push>>(Light::Red);
    std::string trace;
    // Holds the subscriptions for the whole test; a connection that was dropped here would end its
    // subscription and leave holes in the trace.
    Connections connections;
    for (const Light id : {Light::Red, Light::Green, Light::Broken}) {
        State& state = machine->GetState(id);
        const std::string name = EnumName(id).substr(0, 1);
        connections += state.OnStateEnterEvent.Subscribe([&, name] { trace += "+" + name; });
        connections += state.OnStateExitEvent.Subscribe(
            [&, name] { trace += "-" + name + EnumName(machine->PreviousStateId()).substr(0, 1); });
        connections += state.OnStateUpdateEvent.Subscribe([&] { trace += "."; });
    }
    machine->AddTransition(Light::Red, Light::Green, Push::Go);
    machine->AddTransition(Light::Green, Light::Broken, Push::Go);
    machine->AddTransition(Light::Broken, Light::Broken, Push::Hit);
    EXPECT_EQ(Error([&] { machine->AddTransition(Light::Red, Light::Green, Push::Go); }),
              "Could not add transition, it was already registered");
    machine->Start();
    engine.RunFrame();
    // Red has no transition for Hit, so this call leaves no trace, and Hit is not kept for later
    // either: otherwise the machine would leave Broken again as soon as it got there. The single
    // Go that follows runs Red to Green and on to Broken.
    machine->SetTrigger(Push::Hit);
    machine->SetTrigger(Push::Go);
    EXPECT_EQ(trace, "+R.-RR+G-GG+B") << "a chain that stands in order runs in one call";
    EXPECT_EQ(machine->CurrentStateId(), Light::Broken);
    trace.clear();
    // Broken leads to itself, and such a transition still exits and enters: "-BB+B". Stop then
    // exits once more with "-BB", and the frame after it adds no dot because a stopped machine is
    // not updated.
    machine->SetTrigger(Push::Hit);
    machine->Stop();
    engine.RunFrame();
    EXPECT_EQ(trace, "-BB+B-BB");
    EXPECT_EQ(Error([&] { machine->Stop(); }), "Could not stop FSM, it is not active");
    ticks->Shutdown();
}

TEST_F(ServicesTest, CountdownsEndOnceAndCanBeStartedAgain) {
    SceneObject::Create("ticks")->Add<TickManager>()->Init();
    const auto countdown = std::make_shared<Countdown>(0.6f);
    std::vector<float> times;
    int ended = 0;
    const auto changed = countdown->OnTimeChanged.Subscribe([&](float time) { times.push_back(time); });
    const auto over = countdown->OnCountdownEnded.Subscribe([&] { ++ended; });
    for (int round = 1; round <= 2; ++round) {
        countdown->Start();
        for (int i = 0; i < 5; ++i) engine.RunFrame();
        // From 0.6 in steps of 0.25 the reported times are 0.35, 0.10 and -0.15. The last one is
        // not clamped to zero, and the two remaining frames report nothing. The second round
        // starts from 0.6 again, which makes six reports and two endings.
        EXPECT_EQ(times.size(), 3u * round);
        EXPECT_EQ(ended, round);
    }
    EXPECT_NEAR(times.back(), -0.15, 1e-5);
}

}  // namespace
