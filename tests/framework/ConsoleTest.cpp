/*
 * Checks the typed console, the command queue and the caller names in logged errors. Key presses
 * go in through Input::Feed and take effect when the engine runs a frame. Queued steps report
 * their own end through OnFinish, which lets the queue go on to the next. The fixture resets the
 * input and collects log messages, while `arguments` is global and keeps its text from one command
 * to the next.
 */
#include <gmock/gmock.h>

#include "engine/core/Files.h"
#include "engine/input/Input.h"
#include "engine/scene/Engine.h"
#include "framework/Debug.h"
#include "framework/console/CommandQueue.h"
#include "framework/console/CommandsConsole.h"

using namespace game;
using testing::ElementsAre;
using testing::HasSubstr;

namespace game {
struct Kitchen {
    // Kept out of line, like Cook, so that both have a frame of their own in the stack trace.
    [[gnu::noinline]] static void Burn() { Debug::LogError("Smoke", "Kitchen"); }
    [[gnu::noinline]] void Cook() {
        Burn();
        // The volatile write leaves work to do after the call. Otherwise Burn could become a tail
        // call, and Cook would vanish from the trace.
        IsClean = false;
    }
    volatile bool IsClean = true;
};
}  // namespace game

namespace {

// Global because the command below is registered at namespace scope, where no fixture exists.
std::string arguments;
const ConsoleCommand tell("Tell", [](const auto& words) {
    for (const std::string& word : words) arguments += "[" + word + "]";
});

struct ConsoleTest : testing::Test {
    ConsoleTest() {
        SetDirectories({});
        Input::Reset();
        Debug::Configure(
            {.StacktraceLogType = LogType::Exception, .LogType = LogType::Warning, .UnsupportedPlatforms = {}});
        Debug::AddOutput(std::make_shared<PlatformLogOutput>());
    }
    Engine engine{0.1};
    std::vector<std::string> log;
    const Connection listening = OnLogMessage([this](const LogMessage& message) { log.push_back(message.Text); });
};

TEST_F(ConsoleTest, RunsWhatIsTyped) {
    SceneObject* const object = SceneObject::Create("Console");
    object->Add<CommandsConsole>();
    // The key and its text arrive within one frame, as with real typing.
    const auto press = [&](Key key, const char* text) {
        Input::Feed({.What = InputEvent::Kind::KeyDown, .Key = key});
        if (*text) Input::Feed({.What = InputEvent::Kind::Text, .Text = text});
        engine.RunFrame();
    };
    const auto isShown = [&] { return object->GetInChildren<InputField>() != nullptr; };
    engine.RunFrame();
    EXPECT_TRUE(object->Children().empty());
    press(Key::BackQuote, "`");
    EXPECT_TRUE(isShown());
    // The case of the name does not matter. Two spaces enclose an empty word, hence the [] in the
    // middle.
    press(Key::T, "TELL a  b");
    press(Key::Return, "");
    EXPECT_EQ(arguments, "[a][][b]");
    EXPECT_FALSE(isShown());
    EXPECT_FALSE(Input::KeysAreKept());

    press(Key::BackQuote, "`");
    press(Key::T, "tell c");
    // Closing with the back quote throws the typed line away: tell c does not run, and the field
    // is empty when it opens again.
    press(Key::BackQuote, "`");
    EXPECT_FALSE(isShown());
    press(Key::BackQuote, "`");
    EXPECT_EQ(*object->GetInChildren<InputField>()->Text, "");
    press(Key::N, "nonsense");
    press(Key::Return, "");
    EXPECT_EQ(arguments, "[a][][b]");
    // An unknown command leaves no message either.
    EXPECT_THAT(log, ElementsAre());
}

struct Step : ICommand {
    explicit Step(std::function<void(Step&)> action) : Action(std::move(action)) {}
    // The step hands itself to its action, so the action can announce its end from inside.
    void Execute() override { Action(*this); }
    const std::function<void(Step&)> Action;
};

TEST_F(ConsoleTest, QueuedCommandsFollowEachOther) {
    CommandQueue queue;
    std::string ran;
    const auto add = [&](std::function<void(Step&)> action) {
        auto step = std::make_shared<Step>(std::move(action));
        queue.QueueCommand(step);
        return step;
    };
    // Does not report an end, so the queue stops here until the test notifies it.
    const auto slow = add([&](Step&) { ran += "a"; });
    add([&](Step& step) {
        ran += "b";
        step.OnFinish.Notify(OpResult::Succeeded);
        throw std::runtime_error("too late");
    });
    add([&](Step&) { ran += "c"; });
    // A command that is already waiting cannot be queued twice.
    EXPECT_THROW(queue.QueueCommand(slow), std::invalid_argument);
    EXPECT_THROW(queue.QueueCommand(nullptr), std::invalid_argument);

    queue.Execute();
    EXPECT_EQ(ran, "a");
    // A failure is logged but does not stop the queue. The second step then ends, and its late
    // exception is logged as well.
    slow->OnFinish.Notify(OpResult::Failed);
    EXPECT_EQ(ran, "abc") << "the third one runs, though the second one threw after its end";
    // The third step has not reported an end, yet the queue counts as empty, since nothing waits
    // behind it.
    EXPECT_TRUE(queue.IsQueueEmpty());
    EXPECT_THAT(
        log, ElementsAre(HasSubstr("Command execution failed: (anonymous namespace)::Step."), HasSubstr("too late")));
}

TEST_F(ConsoleTest, ErrorsNameWhoCalled) {
    // The fixture asks for traces on exceptions only; here errors need them too.
    Debug::Configure({.StacktraceLogType = LogType::Error, .LogType = LogType::Error});
    Debug::AddOutput(std::make_shared<PlatformLogOutput>());
    Kitchen().Cook();
    EXPECT_THAT(log, ElementsAre(HasSubstr("at Kitchen.Cook")));
}

}  // namespace
