// What the tests in the browser ask the game.
#include <emscripten/emscripten.h>

#include "../app/parts/Find.h"
#include "engine/core/Screen.h"
#include "engine/net/Http.h"

namespace game {
namespace {

struct Request {
    std::shared_ptr<HttpProgress> Progress = std::make_shared<HttpProgress>();
    CancellationSource Wish;
    std::string End;
} request;

Task<> Send(HttpRequest wanted) {
    try {
        const HttpResponse answer = co_await SendHttp(std::move(wanted), request.Wish.Token());
        request.End = std::to_string(answer.Status) + " " + answer.Body;
    } catch (const std::exception& error) {
        request.End = error.what();
    }
}

}  // namespace
}  // namespace game

extern "C" {

/**
 * The thing's place as parts of the page's width and height, "0.5 0.25". Empty as long as it cannot be seen or, with
 * `isToPress`, as long as something lies over it.
 */
EMSCRIPTEN_KEEPALIVE const char* FindThing(const char* thing, bool isToPress) {
    using namespace game;
    static std::string place;
    place.clear();
    SceneObject* const object = Find(thing);
    if (object && (!isToPress || FindPlace(*object))) {
        const Vec2 pixels = Element::On(*object)->Bounds().Center() * Canvas::Of(*object)->PixelScale();
        place = std::to_string(pixels.X / Screen::Size().X) + " " + std::to_string(1 - pixels.Y / Screen::Size().Y);
    }
    return place.c_str();
}

/** Sends a request, with `text` in a form if there is one. */
EMSCRIPTEN_KEEPALIVE void SendRequest(const char* address, const char* text, double timeout, double stallTimeout) {
    game::request = {};
    engine::HttpRequest wanted(address, *text ? engine::HttpMethod::Post : engine::HttpMethod::Get);
    if (*text) wanted.Form = {{.Name = "text", .Content = text, .FileName = "a \"name\".txt"}};
    wanted.Timeout = timeout;
    wanted.StallTimeout = stallTimeout;
    wanted.Progress = game::request.Progress;
    game::Send(std::move(wanted)).Forget();
}
EMSCRIPTEN_KEEPALIVE void CancelRequest() { game::request.Wish.Cancel(); }
EMSCRIPTEN_KEEPALIVE const char* RequestEnd() { return game::request.End.c_str(); }
EMSCRIPTEN_KEEPALIVE int RequestProgress() {
    const auto& progress = *game::request.Progress;
    return progress.Total ? static_cast<int>(100 * progress.Received / progress.Total) : -1;
}
}
