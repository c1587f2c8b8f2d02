#include "web/Page.h"

#include <emscripten/emscripten.h>
#include <emscripten/html5.h>

#include <algorithm>
#include <array>
#include <atomic>
#include <new>
#include <set>
#include <utility>

#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/Loop.h"
#include "engine/core/Screen.h"
#include "engine/input/Input.h"
#include "engine/input/WindowEvents.h"
#include "engine/net/Http.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/Label.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/TextPages.h"
#include "framework/localization/LocalizationManager.h"
#include "framework/services/Locator.h"

namespace game {
namespace {

Task<bool> TryToFetch(std::string address, std::string file) {
    try {
        const HttpResponse answer = co_await SendHttp(address);
        if (answer.IsSuccess()) {
            WriteFile(file, answer.Body, false);
            Label::ForgetFonts();
            co_return true;
        }
        LogWarning("Some letters have still to come. " + address + ": " + answer.StatusName());
    } catch (const HttpError& error) {
        LogWarning(std::string("Some letters have still to come. ") + error.what());
    }
    co_return false;
}

Task<> FetchFont(std::string address, std::string file) {
    constexpr double longestPause = 60;
    double pause = 3;
    while (!co_await TryToFetch(address, file)) {
        co_await WaitDelay(std::exchange(pause, std::min(2 * pause, longestPause)));
    }
}

/** The page comes with the letters that everybody needs. Those of other scripts lie beside the content. */
void ExpectFonts() {
    TextPages::Get().Fonts.Expect(ReadFile("/fonts/later.txt").value_or(""),
                                  [asked = std::set<std::string>()](const std::string& file) mutable {
                                      const std::string address = GetDirectories().Streaming.string() + file;
                                      if (asked.insert(file).second) FetchFont(address, file).Forget();
                                  });
}

void Strike(Key key) {
    Input::Feed({.What = InputEvent::Kind::KeyDown, .Key = key});
    Input::Feed({.What = InputEvent::Kind::KeyUp, .Key = key});
}

/** Where on the page somebody writes, as parts of its width and height. */
Vec2 PlaceOfText() {
    const Selectable* const field = Selectable::Current();
    const Element* const element = field ? Element::On(field->Object()) : nullptr;
    const Canvas* const canvas = field ? Canvas::Of(field->Object()) : nullptr;
    if (!element || !canvas) return {};
    const Vec2 place = element->Bounds().Min * canvas->PixelScale() / Screen::Size();
    return {place.X, 1 - place.Y};
}

/**
 * Phones open their keyboard for a field of the page only, and input methods write nowhere else. So the page has one,
 * and tells what was typed there.
 */
void FollowKeyboard() {
    static bool isOpen = false;
    if (std::exchange(isOpen, Input::WantsKeyboard()) == isOpen) return;
    const Vec2 place = PlaceOfText();
    EM_ASM({ Module.showKeyboard($0, $1, $2); }, isOpen, place.X, place.Y);
}

/** In which language the page says its own words, and whether there is something to lose when it is left. */
void TellState() {
    static Languages language = Languages::None;
    static bool hasBegun = false;
    const auto texts = Locator::Find<ILocalizationManager>();
    if (texts && std::exchange(language, texts->TextLanguage()) != texts->TextLanguage()) {
        EM_ASM({ Module.setLanguage(UTF8ToString($0)); }, EnumName(language).c_str());
    }
    if (!hasBegun && Scenes::Active() == "Game") {
        hasBegun = true;
        EM_ASM({ Module.holdPage(); });
    }
}

/** Browsers tell errors and warnings from the rest, but take all of standard error for errors. */
void PrintToConsole(const LogMessage& message) {
    static constexpr std::array functions{"error", "error", "warn", "log", "error"};
    MAIN_THREAD_EM_ASM({ console[UTF8ToString($0)](UTF8ToString($1)); }, functions[static_cast<size_t>(message.Kind)],
                       message.Text.c_str());
}

AppOptions options;
std::unique_ptr<App> app;

/** Browsers take the page's memory on the GPU away when they like. Until they give it back, the game stands still. */
bool HasGpu() { return !app || !emscripten_is_webgl_context_lost(emscripten_webgl_get_current_context()); }

void FollowGpu() {
    constexpr auto canvas = "#canvas";
    // Without this answer they would keep it.
    emscripten_set_webglcontextlost_callback(canvas, nullptr, false,
                                             [](int, const void*, void*) -> EM_BOOL { return true; });
    emscripten_set_webglcontextrestored_callback(canvas, nullptr, false, [](int, const void*, void*) -> EM_BOOL {
        if (app) app->GetDisplay().OnMemoryLost();
        return true;
    });
}

/** Hears of it before SDL does, which listens on the canvas. */
void FollowFingers() {
    emscripten_set_touchcancel_callback(EMSCRIPTEN_EVENT_TARGET_DOCUMENT, nullptr, true,
                                        [](int, const EmscriptenTouchEvent*, void*) -> EM_BOOL {
                                            CancelTouches();
                                            return false;
                                        });
}

/** Whether something has found no memory. A task or a thread may keep it to itself, and the game would wait for it. */
std::atomic<bool> isFull = false;

void RunFrame() {
    if (!HasGpu()) return;
    std::string reason;
    try {
        const bool isFirst = !app;
        if (isFirst) {
            app = std::make_unique<App>(options);
            ExpectFonts();
        }
        const bool goesOn = app->RunFrame();
        FollowKeyboard();
        TellState();
        if (isFirst) EM_ASM({ Module.showGame(); });
        if (isFull) throw std::bad_alloc();
        if (goesOn) return;
        app.reset();
    } catch (const std::bad_alloc&) {
        isFull = true;
    } catch (const std::exception& error) {
        reason = error.what();
    }
    emscripten_cancel_main_loop();
    EM_ASM({ Module.showEnd(UTF8ToString($0), $1); }, reason.c_str(), isFull.load());
}

}  // namespace

extern "C" {
EMSCRIPTEN_KEEPALIVE void TypeOnPage(int deleted, const char* text) {
    for (; deleted > 0; --deleted) Strike(Key::Backspace);
    if (*text) Input::Feed({.What = InputEvent::Kind::Text, .Text = text});
}
EMSCRIPTEN_KEEPALIVE void ReturnOnPage() { Strike(Key::Return); }
EMSCRIPTEN_KEEPALIVE void GoBackOnPage() { Strike(Key::Escape); }
}

void PlayOnPage(const AppOptions& wanted) {
    options = wanted;
    // Only a program with the tools heeds it. A page that has them was made for testers.
    options.Development = true;
    SetConsole(PrintToConsole);
    std::set_new_handler([] {
        isFull = true;
        throw std::bad_alloc();
    });
    FollowGpu();
    FollowFingers();
    emscripten_set_main_loop(&RunFrame, 0, false);
}

}  // namespace game
