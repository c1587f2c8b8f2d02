#include "web/Page.h"

#include <emscripten/emscripten.h>

#include <set>
#include <utility>

#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/Loop.h"
#include "engine/input/Input.h"
#include "engine/net/Http.h"
#include "engine/ui/Label.h"
#include "engine/ui/TextPages.h"

namespace game {
namespace {

constexpr int MOST_TRIES = 10;
constexpr double SECONDS_BETWEEN_TRIES = 3;

/** Answers whether there is no use in trying again. */
Task<bool> TryToFetch(std::string address, std::string file) {
    try {
        const HttpResponse answer = co_await SendHttp(address);
        if (answer.IsSuccess()) WriteFile(file, answer.Body, false);
        if (answer.IsSuccess()) Label::ForgetFonts();
        co_return true;
    } catch (const HttpError& error) {
        LogWarning(std::string("Some letters have still to come. ") + error.what());
    }
    co_return false;
}

Task<> FetchFont(std::string address, std::string file) {
    for (int i = 0; i < MOST_TRIES && !co_await TryToFetch(address, file); ++i) {
        co_await WaitDelay(SECONDS_BETWEEN_TRIES);
    }
}

/** The page comes with the letters that everybody needs. Those of other scripts lie beside it. */
void ExpectFonts(const std::string& page) {
    const std::string place = page.substr(0, page.substr(0, page.find_first_of("?#")).rfind('/'));
    TextPages::Get().Fonts.Expect(ReadFile("/fonts/later.txt").value_or(""),
                                  [place, asked = std::set<std::string>()](const std::string& file) mutable {
                                      if (asked.insert(file).second) FetchFont(place + file, file).Forget();
                                  });
}

/** Phones show their keyboard for a field of the page only, so the page has one, and tells what was typed there. */
void FollowKeyboard() {
    static bool isOpen = false;
    if (std::exchange(isOpen, Input::WantsKeyboard()) != isOpen) EM_ASM({ Module.showKeyboard($0); }, isOpen);
}

/** A log that a tester asks for is left in the game's own folder. The browser saves it where the tester finds it. */
void OfferLog() {
    const auto file = GetDirectories().Persistent / "log.txt";
    std::error_code error;
    if (!std::filesystem::exists(file, error)) return;
    const std::string text = ReadFile(file).value_or("");
    std::filesystem::remove(file, error);
    EM_ASM({ Module.download("log.txt", HEAPU8.slice($0, $0 + $1)); }, text.data(), text.size());
}

}  // namespace

extern "C" {
EMSCRIPTEN_KEEPALIVE void TypeOnPage(int deleted, const char* text) {
    for (; deleted > 0; --deleted) {
        Input::Feed({.What = InputEvent::Kind::KeyDown, .Key = Key::Backspace});
        Input::Feed({.What = InputEvent::Kind::KeyUp, .Key = Key::Backspace});
    }
    if (*text) Input::Feed({.What = InputEvent::Kind::Text, .Text = text});
}
EMSCRIPTEN_KEEPALIVE void ReturnOnPage() {
    Input::Feed({.What = InputEvent::Kind::KeyDown, .Key = Key::Return});
    Input::Feed({.What = InputEvent::Kind::KeyUp, .Key = Key::Return});
}
}

void PlayOnPage(const AppOptions& options) {
    static App* app = nullptr;
    app = new App(options);
    ExpectFonts(options.Page);
    emscripten_set_main_loop(
        [] {
            std::string reason;
            try {
                const bool goesOn = app->RunFrame();
                FollowKeyboard();
                OfferLog();
                if (goesOn) return;
                delete app;
            } catch (const std::exception& error) {
                reason = error.what();
            }
            emscripten_cancel_main_loop();
            EM_ASM({ Module.showEnd(UTF8ToString($0)); }, reason.c_str());
        },
        0, false);
}

}  // namespace game
