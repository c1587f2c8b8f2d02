// Plays with clumsy hands, on the real stage with its real screens: quick taps and long ones, two fingers, a slip to
// something else, keys, a controller that comes and goes, settings, home and back, a turn, the background. Every second
// time in the menu they press everything there, too.
//
//     wild-hands [SEED [PAGE]]
//
// With the address of a web page (see --page) it plays the story that stands there, to its end; else the season, for
// ten lives. Tells of errors, a line that does not go on, another line after a death, and keys that have nothing to
// press.
#include <random>

#include "../Lives.h"
#include "app/App.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/Screen.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/Selectable.h"
#include "framework/ScreenOrientation.h"
#include "framework/localization/LocalizationManager.h"
#include "framework/models/Store.h"
#include "state/flow/GameSceneConfig.h"
#include "story/models/DialogueModel.h"

using namespace game;
using Kind = InputEvent::Kind;

namespace {

std::string CurrentLine() {
    if (Scenes::Active() != "Game") return "";
    for (const auto& [layer, model] : Model<DialogueConversationsModel>().Conversations) {
        if (model->PendingDialogue) return model->Text;
    }
    return "";
}

/** A reward's scene is played and forgotten. */
bool IsKept() { return Locator::Get<GameSceneConfig>()->GameSceneType() != GameSceneType::OneShotNoSave; }

/** Whether a finger in the control's middle would touch it. */
bool IsInReach(const Selectable& control) {
    Canvas* const canvas = Canvas::Of(control.Object());
    const Graphic* const hit = canvas ? canvas->Hit(Element::On(control.Object())->Bounds().Center()) : nullptr;
    return hit && hit->Object().GetInParents<Selectable>() == &control;
}

/** Whether this is a scene where everything is pressed. */
bool IsPlaying() { return Scenes::Active() == "Game" || Scenes::Active() == "AvatarCreator"; }

class Hands {
  public:
    explicit Hands(uint32_t seed) : dice_(seed), looks_(Roll(2) * LOOKS) {}

    int Roll(int sides) { return static_cast<int>(dice_() % sides); }
    const std::string& Done() const { return done_; }
    /** Whether the menu is open, and everything is pressed there: also what leads to another place of the story. */
    bool IsLookingRound() const { return !IsPlaying() && looks_ > 0; }

    void Act(App& app) {
        const auto& [name, place] = Choose();
        const bool isAnything = IsPlaying() || IsLookingRound();
        if (!isAnything && !LeadsBack(name)) return;
        looks_ = IsPlaying() ? Roll(2) * LOOKS : looks_ - 1;
        const auto touch = [&, &place = place](Kind what, int finger = 0) {
            Input::Feed({.What = what, .Position = place, .Id = finger});
        };
        if (std::exchange(isDown_, false)) return touch(Kind::PointerUp), Note("up " + name);
        switch (isAnything ? Roll(12) : 0) {
            case 4:
                for (int i = 0; i < 3; ++i) touch(Kind::PointerDown), touch(Kind::PointerUp);
                return Note("three taps " + name);
            case 5:
                touch(Kind::PointerDown);
                isDown_ = true;
                return Note("down " + name);
            case 6:
                touch(Kind::PointerDown, 1), touch(Kind::PointerDown);
                touch(Kind::PointerUp, 1), touch(Kind::PointerUp);
                return Note("two fingers " + name);
            case 7:
            case 8: {
                static constexpr Key keys[] = {Key::Return, Key::Left, Key::Right, Key::Up, Key::Down, Key::Escape};
                const Key key = keys[Roll(6)];
                Input::Feed({.What = Kind::KeyDown, .Key = key});
                Input::Feed({.What = Kind::KeyUp, .Key = key});
                return Note(std::string("key ") + EnumName(key));
            }
            case 9:
                Input::Feed({.What = Kind::PadDown, .Button = Roll(2)});
                return Note("pad");
            case 10:
                Input::Feed({.What = Roll(2) == 0 ? Kind::PadAdded : Kind::PadRemoved, .Text = "Pad"});
                return Note("plug");
            case 11:
                if (Roll(2) == 0) {
                    app.GetDisplay().Resize(app.GetDisplay().Height(), app.GetDisplay().Width());
                    return Note("turn");
                }
                Engine::SetPaused(true);
                Engine::SetPaused(false);
                return Note("background");
            default:
                touch(Kind::PointerDown), touch(Kind::PointerUp);
                Note("tap " + name);
        }
    }

  private:
    static constexpr int LOOKS = 150;

    /** From wherever one is in the menu into the game. */
    static bool LeadsBack(const std::string& name) {
        static constexpr const char* words[] = {"Start", "Continue", "Close",    "Back",
                                                "Home",  "Positive", "Negative", "Tap"};
        return std::ranges::any_of(words, [&](const char* word) { return name.ends_with(word); });
    }
    /** Something that can be pressed, or any place; in pixels. */
    std::pair<std::string, Vec2> Choose() {
        std::vector<Selectable*> controls;
        for (Canvas* const canvas : Canvas::All()) {
            for (Selectable* const control : canvas->Object().GetAllInChildren<Selectable>()) {
                if (control->IsRunning() && IsInReach(*control)) controls.push_back(control);
            }
        }
        const Vec2 size = Screen::Size();
        if (controls.empty() || Roll(6) == 0) {
            return {"a place",
                    {static_cast<float>(Roll(static_cast<int>(size.X))),
                     static_cast<float>(Roll(static_cast<int>(size.Y)))}};
        }
        const SceneObject& object = controls[Roll(static_cast<int>(controls.size()))]->Object();
        return {object.Path(), Element::On(object)->Bounds().Center() * Canvas::Of(object)->PixelScale()};
    }
    void Note(const std::string& what) {
        done_ += "; " + what;
        constexpr size_t most = 600;
        if (done_.size() > most) done_.erase(0, done_.size() - most);
    }

    std::mt19937 dice_;
    /** How often they will still press something in the menu. */
    int looks_;
    bool isDown_ = false;
    std::string done_;
};

/** One life of the game. Only in a process of its own. */
[[noreturn]] void Live(uint32_t seed, int life, const std::string& page, const std::filesystem::path& data) {
    Hands hands(seed * 1000 + life);
    const int length = page.empty() ? 600 + hands.Roll(7200) : std::numeric_limits<int>::max();
    AppOptions options{.Headless = true, .Stepped = true, .Width = 360, .Height = 640, .Page = page, .Data = data};
    if (!page.empty()) options.Platform = "WebGLPlayer";

    int result = died;
    const auto tell = [&](const std::string& problem) {
        std::cout << "seed " << seed << ", life " << life << ", frame " << Time::Frame() << ": " << problem
                  << "\n    after " << hands.Done() << std::endl;
        result = failed;
    };
    const Connection listening = OnLogMessage([&](const LogMessage& message) {
        if (message.Kind == LogKind::Warning || message.Kind == LogKind::Info) return;
        // A single story has the header's stand-ins, which log this.
        if (message.Text.find("Failed to parse VAR") != std::string::npos) return;
        if (message.Text.find("Could not get texture format") == std::string::npos) tell(message.Text.substr(0, 300));
    });
    App app(options);
    auto seen = ReadFile(data / "line");
    std::string line, form, scene;
    for (int frame = 0, since = 0; frame < length && app.RunFrame(); ++frame) {
        if (Scenes::Active() == "End") _exit(result == died ? ended : result);
        if (Locator::GetAll<Store>().empty()) continue;
        if (hands.IsLookingRound()) {
            std::filesystem::remove(data / "line");
            seen.reset(), since = frame;
        }
        // Whoever goes home from the mirror again and again is not stuck.
        if (scene != Scenes::Active()) scene = Scenes::Active(), since = frame;
        const std::string now = CurrentLine();
        if (!now.empty() && now != line) {
            // A line in another language is another text, and one speaks of how the screen is held.
            form = EnumName(Locator::Get<ILocalizationManager>()->CurrentLanguage()) +
                   (IsLying() ? " sideways: " : " upright: ");
            if (line.empty() && seen && seen->starts_with(form) && *seen != form + now) {
                tell("before the last death it was \"" + *seen + "\", now \"" + now + "\"");
            }
            line = now, since = frame;
            // The new line is still being saved, so a game that dies now may go on at the one before.
            std::filesystem::remove(data / "line");
        } else if (now.empty() && IsPlaying()) {
            // Between two lines, the next life may begin with either.
            std::filesystem::remove(data / "line");
        }
        constexpr int second = 60;
        if (!now.empty() && frame - since == second && IsKept()) {
            WriteFile(data / "line", form + line);
        }
        constexpr int patience = 2 * 60 * 60;
        if (frame - since > patience) {
            tell("it does not go on after \"" + line + "\"");
            _exit(failed);
        }
        // Now and then nobody does anything, and then keys must have something to press.
        constexpr int round = 900, rest = 300;
        if (frame % round >= rest) {
            if (hands.Roll(12) == 0) hands.Act(app);
        } else if (frame % round == rest - 1 && Selectable::UsesKeys() && !now.empty() && frame - since > rest) {
            const Selectable* const selected = Selectable::Current();
            if (!selected) tell("nothing is selected");
            if (selected && !IsInReach(*selected)) tell(selected->Object().Path() + " is selected, and covered");
        }
    }
    _exit(result);
}

}  // namespace

int main(int count, char** arguments) {
    const uint32_t seed = count > 1 ? std::atoi(arguments[1]) : 1;
    return PlayLives("wild-hands", seed, 10, [&](int life, const std::filesystem::path& data) {
        Live(seed, life, count > 2 ? arguments[2] : "", data);
    });
}
