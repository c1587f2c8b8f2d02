#include <gmock/gmock.h>

#include "engine/core/Until.h"
#include "engine/scene/Engine.h"
#include "framework/localization/LocalizationManager.h"
#include "framework/ui/ModalView.h"

using namespace game;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

/** Takes a few frames to come and to go. */
class Stage : public Component, public IScreen {
  public:
    static inline std::string trace;
    Task<> Show(CancellationToken token) override {
        trace += "+" + Object().Name;
        // Tied to the object's lifetime as well as to the token, so the wait does not outlast a
        // screen that is destroyed while it is still appearing.
        co_await Until(WaitFrames(2, token), Lifetime());
    }
    Task<> Close(CancellationToken token) override {
        trace += "-" + Object().Name;
        co_await WaitFrames(2, token);
    }
};

struct Handler : IScreenHandler {
    std::map<std::string, Ref<SceneObject>> Instances;
    // Decides which component serves as the screen; ModalTest puts its own view here.
    std::function<Ref<IScreen>(SceneObject&)> Make = [](SceneObject& object) { return object.Add<Stage>(); };

    // The entry stays after the object is destroyed and its Ref then tests false, which a test
    // relies on. An id that was never created makes at() throw.
    void DisposeScreen(const std::string& id) override { Instances.at(id)->Destroy(); }
    Ref<IScreen> GetScreen(const std::string& id, SceneObject& parent) override {
        // An id for which no screen can be provided, to reach the manager's error path.
        if (id == "Missing") return {};
        SceneObject* const object = SceneObject::Create(id, &parent);
        Instances[id] = object;
        return Make(*object);
    }
};

struct ScreensTest : testing::Test {
    ScreensTest() {
        Debug::Configure({.LogType = LogType::Warning});
        Debug::AddOutput(std::make_shared<PlatformLogOutput>());
        Stage::trace.clear();
        SceneObject* const object = SceneObject::Create("canvas");
        object->Add<Element>();
        screens->Init(handler, object->Add<Canvas>());
    }
    ~ScreensTest() { Locator::Clear(); }
    void Frames(int count) {
        while (count-- > 0) engine.RunFrame();
    }
    // Gives up after 100 frames instead of hanging. Result() then throws the task's own error,
    // which Error turns into text.
    void Wait(const Task<>& task) {
        for (int i = 0; i < 100 && !task.IsDone(); ++i) engine.RunFrame();
        task.Result();
    }
    std::string Error(const Task<>& task) {
        try {
            Wait(task);
        } catch (const std::exception& error) {
            return error.what();
        }
        return "none";
    }
    // Empties the trace before and after, so the result holds just what this clearing did.
    std::string Clear(CancellationToken token = {}) {
        Stage::trace.clear();
        Wait(screens->Clear(token));
        return std::exchange(Stage::trace, "");
    }

    Engine engine{0.02};
    const std::shared_ptr<Handler> handler = std::make_shared<Handler>();
    const std::shared_ptr<IScreenManager> screens = std::make_shared<ScreenManager>();
    std::vector<std::string> log;
    // Comes after log, so it is disconnected before the list is destroyed.
    const Connection listening = OnLogMessage([this](const LogMessage& message) { log.push_back(message.Text); });
};

TEST_F(ScreensTest, AnIdIsOpenFromShowToClose) {
    std::vector<std::string> shown;
    const auto subscription = screens->OnScreenShown.Subscribe([&](const std::string& id) { shown.push_back(id); });
    // Not awaited: the id counts as open from the call on, before the screen has finished
    // appearing.
    const auto showing = screens->ShowScreen("A");
    EXPECT_TRUE(screens->IsScreenOpened("A"));
    // Asking again ends with a warning and does not wait for the first request, so OnScreenShown
    // has not fired yet.
    Wait(screens->ShowScreen("A"));
    EXPECT_THAT(log, ElementsAre(HasSubstr("Unable to show screen of id 'A' because is already active")));
    EXPECT_TRUE(shown.empty());
    Wait(showing);
    EXPECT_THAT(shown, ElementsAre("A"));

    // The open screen is closed before the new one is made, hence "-A" before "+B".
    Wait(screens->CloseAndShowScreen("B"));
    EXPECT_EQ(Stage::trace, "+A-A+B");
    EXPECT_FALSE(handler->Instances["A"]);
    EXPECT_FALSE(screens->IsScreenOpened("A"));
    // Takes effect without a frame, so the next close finds nothing open and fails.
    screens->CloseScreenImmediately("B");
    EXPECT_EQ(Error(screens->CloseScreen("B")), "Trying to close a closed screen");
    EXPECT_EQ(Error(screens->ShowScreen("Missing")),
              "Unable to show screen of id 'Missing' because the provider returned null");
    // A failed show must give the id back, or it could not be asked for again.
    EXPECT_FALSE(screens->IsScreenOpened("Missing"));
    EXPECT_EQ(Error(screens->ShowScreen("")), "Cannot Show screen. Provided screen id is null");
}

TEST_F(ScreensTest, ClearTakesTheLastPlaceFirst) {
    for (const char* const id : {"A", "B", "C"}) Wait(screens->ShowScreen(id));
    Wait(screens->CloseScreen("B"));
    Wait(screens->ShowScreen("D"));
    // Closing B frees the middle place and D takes it, giving A, D, C. Clearing runs from the last
    // place to the first.
    EXPECT_EQ(Clear(), "-C-D-A") << "D stands where B was";

    for (const char* const id : {"A", "B"}) Wait(screens->ShowScreen(id));
    CancellationSource source;
    source.Cancel();
    Clear(source.Token());
    // The token is cancelled before the call. One screen still goes and then the clearing stops,
    // so exactly one of the two is open.
    EXPECT_TRUE(screens->IsScreenOpened("A") != screens->IsScreenOpened("B"));
}

TEST_F(ScreensTest, ClearPassesOverWhatAnotherScreenClosed) {
    Wait(screens->ShowScreen("Tab"));
    Wait(screens->ShowScreen("Popup"));
    const auto clearing = screens->Clear();
    // Clearing is still busy with Popup when Tab goes. It must skip Tab when its turn comes and
    // not fail on a closed screen.
    screens->CloseScreenImmediately("Tab");
    EXPECT_EQ(Error(clearing), "none");
}

TEST_F(ScreensTest, WhoAskedForAScreenGoesOnWhenThatGoesEarly) {
    const auto showing = screens->ShowScreen("A");
    // The screen goes while it is still appearing, and whoever awaits the show must get a normal
    // end and no error.
    screens->CloseScreenImmediately("A");
    EXPECT_EQ(Error(showing), "none");
}

TEST_F(ScreensTest, ALateCloseSparesTheNewScreen) {
    Wait(screens->ShowScreen("A"));
    // This close is still waiting when its screen is removed and a new one opens under the same
    // id. When it resumes it has to recognise that the open screen is not its own, or it would
    // dispose of the new one.
    const auto closing = screens->CloseScreen("A");
    screens->CloseScreenImmediately("A");
    Wait(screens->ShowScreen("A"));
    Wait(closing);
    EXPECT_TRUE(screens->IsScreenOpened("A"));
}

TEST_F(ScreensTest, ASecondLeaveDoesNotStartTheFarewellAgain) {
    Wait(screens->ShowScreen("A"));
    // Closing takes two frames, so some calls come while A is leaving and others after it has
    // gone. Neither may add a second "-A".
    for (int i = 0; i < 8; ++i) {
        screens->Leave("A");
        Frames(1);
    }
    EXPECT_EQ(Stage::trace, "+A-A");
    EXPECT_FALSE(screens->IsScreenOpened("A"));
}

TEST_F(ScreensTest, AScreenMayGoWithItsParent) {
    SceneObject* const menu = SceneObject::Create("menu");
    Wait(screens->ShowScreen("Tab", menu));
    // The screen is destroyed with its parent and not through the manager, which must notice and
    // free the id for the next show.
    menu->Destroy();
    Frames(1);
    EXPECT_FALSE(screens->IsScreenOpened("Tab"));
    Wait(screens->ShowScreen("Tab"));
    EXPECT_TRUE(screens->IsScreenOpened("Tab"));
}

struct ModalTest : ScreensTest {
    ModalTest() {
        // No loader is needed, since the texts are added directly.
        const auto texts = std::make_shared<LocalizationManager>(nullptr, Languages::en_US, true, Languages::en_US);
        texts->AddFile(Languages::en_US, {{{"Ask", "Stay?"}, {"Why", "It is late."}, {"Yes", "Yes!"}, {"No", "No."}}});
        Locator::Register<ILocalizationManager>(texts);
        Locator::Register(std::make_shared<ModalModel>());
        const auto service = std::make_shared<ModalService>(Locator::Get<ModalModel>(), screens);
        Locator::Register<IModalService>(service);
        // Keeps the view created last, so a test can tell a reused dialog from a new one.
        handler->Make = [this](SceneObject& object) {
            view = object.Add<View>();
            return view;
        };
    }

    /** Notes what a player would see: the texts, and the buttons. */
    class View : public Component, public IScreen, public IModalView {
      public:
        std::string Seen;
        std::string Name() const override { return "Modal"; }
        Task<> Show(CancellationToken token) override { co_await WaitFrames(2, token); }
        Task<> Close(CancellationToken token) override { co_await WaitFrames(2, token); }
        void SetupForDecision(const std::string& title, const std::string& description, const std::string& positive,
                              const std::string& negative) override {
            // The number of parts tells the kind of request: four for a decision, three for a
            // notification and two for loading.
            Seen = title + "|" + description + "|" + positive + "|" + negative;
        }
        void SetupForNotification(const std::string& title, const std::string& description,
                                  const std::string& confirm) override {
            Seen = title + "|" + description + "|" + confirm;
        }
        void SetupForLoading(const std::string& title, const std::string& description) override {
            Seen = title + "|" + description;
        }
        // The presenter is joined to the view on creation, which is why Seen is already filled
        // before the first frame.
        void OnCreate() override { presenter_->Init(*this); }
        void OnDestroy() override { presenter_->Shutdown(); }

      private:
        const std::shared_ptr<ModalPresenter> presenter_ = std::make_shared<ModalPresenter>();
    };
    std::function<void()> Say(std::string word) {
        // The word is captured by value, as the callback runs long after this call has returned.
        return [this, word] { said += word; };
    }

    Ref<View> view;
    std::string said;
    IModalService& Modal() { return *Locator::Get<IModalService>(); }
};

TEST_F(ModalTest, TheFirstAnswerCounts) {
    Modal().ShowDecision("Ask", "Why", "Yes", "No", Say("yes"),
                         [this] { said += screens->IsScreenOpened("Modal") ? "too early" : "no"; });
    EXPECT_EQ(view->Seen, "Stay?|It is late.|Yes!|No.");
    Frames(3);
    view->OnBackgroundButtonClick.Notify();
    Frames(5);
    EXPECT_TRUE(screens->IsScreenOpened("Modal")) << "nothing is asked for beside the dialog";
    view->OnNegativeButtonClick.Notify();
    Frames(1);
    // The dialog is still leaving one frame after the first answer, so this click reaches a live
    // view and must be ignored.
    view->OnPositiveButtonClick.Notify();
    Frames(5);
    EXPECT_EQ(said, "no");
}

TEST_F(ModalTest, ANewRequestReplacesTheOld) {
    Modal().ShowLoading("Ask", "Why");
    Frames(3);
    const Ref<View> first = view;
    Modal().ShowNotification("Why", "Late", "Yes", Say("confirmed"));
    // An open dialog is filled anew instead of being closed and shown again. "Late" has no text,
    // hence the placeholder.
    EXPECT_EQ(view, first);
    EXPECT_EQ(view->Seen, "It is late.|MISSING:Late|Yes!");

    view->OnPositiveButtonClick.Notify();
    Frames(1);
    // One frame into the closing, the old view can no longer be used. The request needs a fresh
    // one, which must survive the end of that closing.
    Modal().ShowDecision("Ask", "Why", "Yes", "No", Say("yes"));
    EXPECT_NE(view, first) << "the old one was leaving";
    Frames(5);
    EXPECT_TRUE(screens->IsScreenOpened("Modal"));
    view->OnPositiveButtonClick.Notify();
    Frames(5);
    EXPECT_EQ(said, "confirmedyes");

    Modal().ShowLoading("Ask", "Why");
    Frames(3);
    // The same race, but started by clearing all screens and not by an answer. The clearing has to
    // end without taking the new dialog with it.
    const Task<> clearing = screens->Clear();
    Frames(1);
    Modal().ShowNotification("Why", "Late", "Yes", Say("!"));
    Frames(5);
    EXPECT_TRUE(clearing.IsDone());
    EXPECT_TRUE(screens->IsScreenOpened("Modal")) << "asked for while the last one was leaving with all others";
    view->OnPositiveButtonClick.Notify();
    Frames(5);
    EXPECT_EQ(said, "confirmedyes!");
    EXPECT_EQ(
        std::count_if(log.begin(), log.end(), [](auto& line) { return line.find("already active") != line.npos; }), 0);
}

}  // namespace
