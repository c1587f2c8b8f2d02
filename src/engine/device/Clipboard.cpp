#include "engine/device/Clipboard.h"

#include <SDL.h>

namespace engine {

static std::string ownText;

std::string Clipboard::Text() {
    if (!SDL_WasInit(SDL_INIT_VIDEO)) return ownText;
    char* const text = SDL_GetClipboardText();
    const std::string copy = text ? text : "";
    SDL_free(text);
    return copy;
}

void Clipboard::SetText(const std::string& text) {
    ownText = text;
    if (SDL_WasInit(SDL_INIT_VIDEO)) SDL_SetClipboardText(text.c_str());
}

}  // namespace engine
