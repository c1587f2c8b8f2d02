// Clumsy hands on the two screens where a game ends: after the last line, and after an error.
//
//     wild-ends [SEED]
//
// The story is over after its first lines, or fails. Then the buttons are pressed twice at once, one after the other,
// by finger, key and controller, in every fade, sideways and upright, and now and then the game is killed. Each time
// one thing has to happen once, without an error, and the game has to go on.
#include <random>

#include "../Lives.h"
#include "../Player.h"
#include "app/App.h"
#include "engine/core/Log.h"
#include "engine/core/Screen.h"
#include "engine/input/Input.h"
#include "engine/ui/Selectable.h"
#include "state/flow/FatalErrorModel.h"

using namespace game;
using Kind = InputEvent::Kind;

namespace {

/** One life of the game. Only in a process of its own. */
class Life {
  public:
    // Seed and life together fix the dice, so that a life can be played again: seed 2, life 3
    // gives 2003.
    Life(uint32_t seed, int life, const std::filesystem::path& data)
        : name_("seed " + std::to_string(seed) + ", life " + std::to_string(life)),
          dice_(seed * 1000 + life),
          player_(seed),
          app_({.Headless = true, .Stepped = true, .Width = 360, .Height = 640, .Data = data}) {}

    // About one life in three gets a length of 0 to 5999 frames and is cut off wherever it then
    // stands; the others get 20000. Each way out is _exit, so no destructor runs and the game has
    // no orderly end.
    [[noreturn]] void Run() {
        const int length = Roll(3) == 0 ? Roll(6000) : 20000;
        for (int frame = 0; frame < length; ++frame) {
            const std::string before = Scenes::Active();
            // Quitting is accepted only from the error screen; anywhere else it is told as a
            // problem.
            if (!app_.RunFrame()) {
                if (Scenes::Active() != "FatalError") Tell("it has quit");
                _exit(result_);
            }
            const std::string now = Scenes::Active();
            if (now != before) since_ = 0, done_ += "; " + now;
            constexpr int patience = 60 * 60;
            // The count starts anew when the scene changes, so one scene may last just under 3600
            // frames before the life ends as failed.
            if (++since_ == patience) Tell("it does not go on"), _exit(failed);
            if (now == "MainMenu") player_.Act();
            if (now == "Game") EndStory();
            if (now == "End" || now == "FatalError") Press();
        }
        _exit(result_);
    }

  private:
    int Roll(int sides) { return static_cast<int>(dice_() % sides); }

    // The failed result sticks, but the life goes on unless the caller ends it, so later problems
    // are told too. Only the last 300 characters of the history are printed.
    void Tell(const std::string& problem) {
        std::cout << name_ << ", frame " << Time::Frame() << ": " << problem << "\n    after "
                  << done_.substr(done_.size() > 300 ? done_.size() - 300 : 0) << std::endl;
        result_ = failed;
    }

    void EndStory() {
        const auto& lines = Model<DialogueConversationsModel>().Conversations;
        const bool isTold =
            std::any_of(lines.begin(), lines.end(), [](const auto& line) { return line.second->PendingDialogue; });
        if (!isTold || Roll(100) != 0) return;
        // starts_ grows with each load of Game and goes back to 0 here, so since the last ending
        // it should be 1; a double press that loads the scene twice makes it 2.
        if (starts_ > 1) Tell("the story has begun " + std::to_string(starts_) + " times");
        starts_ = 0;
        if (Roll(3) == 0) {
            FatalError::Show(std::make_exception_ptr(std::runtime_error("The train is lost")));
        } else {
            Locator::Get<RuntimeSceneService>()->OnCompleteScene.Notify();
        }
    }

    void Press() {
        // A quarter of the frames is skipped and of the rest one in twenty is used, so a press
        // comes in about 3.75 of 100 frames.
        if (Roll(4) == 0) return;
        std::vector<Selectable*> controls;
        for (Canvas* const canvas : Canvas::All()) {
            for (Selectable* const control : canvas->Object().GetAllInChildren<Selectable>())
                controls.push_back(control);
        }
        if (controls.empty() || Roll(20) != 0) return;
        const SceneObject& object = controls[Roll(static_cast<int>(controls.size()))]->Object();
        // The centre is in canvas units; the pixel scale turns it into the pixels that the pointer
        // events carry.
        const Vec2 place = Element::On(object)->Bounds().Center() * Canvas::Of(object)->PixelScale();
        const auto tap = [&] {
            Input::Feed({.What = Kind::PointerDown, .Position = place});
            Input::Feed({.What = Kind::PointerUp, .Position = place});
        };
        const auto strike = [](Key key) {
            Input::Feed({.What = Kind::KeyDown, .Key = key});
            Input::Feed({.What = Kind::KeyUp, .Key = key});
        };
        static constexpr Key keys[] = {Key::Return, Key::Left, Key::Right, Key::Up, Key::Down, Key::Escape};
        const int way = Roll(9);
        const Key key = keys[Roll(6)];
        const int times = 1 + Roll(2);
        // No frame runs between the two rounds, so the second press arrives before the screen can
        // react to the first.
        for (int i = 0; i < times; ++i) {
            if (way < 4) tap();
            if (way == 4 || way == 5) strike(key);
            if (way == 6) Input::Feed({.What = Kind::PadDown, .Button = Roll(2)});
        }
        if (way == 7) app_.GetDisplay().Resize(app_.GetDisplay().Height(), app_.GetDisplay().Width());
        if (way == 8) Engine::SetPaused(true), Engine::SetPaused(false);
        static const char* const names[] = {"tap", "tap", "tap", "tap", "key", "key", "pad", "turn", "background"};
        done_ += std::string("; ") + names[way] + " " +
                 (way < 4   ? object.Name
                  : way < 6 ? EnumName(key)
                            : "") +
                 (times > 1 ? " twice" : "") + " @" + std::to_string(Time::Frame());
    }

    const std::string name_;
    std::mt19937 dice_;
    Player player_;
    int result_ = died, since_ = 0, starts_ = 0;
    std::string done_;
    // Stands before app_, as members are built in the order of declaration, so errors logged while
    // the App starts are heard as well. The error that EndStory() raises itself is expected and
    // passed over.
    const Connection listening_ = OnLogMessage([this](const LogMessage& message) {
        if (message.Kind == LogKind::Warning || message.Kind == LogKind::Info) return;
        if (message.Text.find("The train is lost") == std::string::npos) Tell(message.Text.substr(0, 300));
    });
    App app_;
    const Connection counting_ = Scenes::Loaded().Subscribe([this](const std::string& scene) {
        if (scene == "Game") ++starts_;
    });
};

}  // namespace

int main(int count, char** arguments) {
    const uint32_t seed = count > 1 ? std::atoi(arguments[1]) : 1;
    // Run() ends the process, so the temporary Life is never destroyed.
    return PlayLives("wild-ends", seed, 6,
                     [&](int life, const std::filesystem::path& data) { Life(seed, life, data).Run(); });
}
