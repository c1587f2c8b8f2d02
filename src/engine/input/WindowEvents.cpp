#include "engine/input/WindowEvents.h"

#include <SDL.h>

#include <map>

#include "engine/core/Screen.h"
#include "engine/input/Input.h"
#include "engine/scene/Engine.h"

namespace engine {
namespace {

using Kind = InputEvent::Kind;

Key ToKey(SDL_Keycode code) {
    static const std::map<SDL_Keycode, Key> special{
        {SDLK_ESCAPE, Key::Escape},       {SDLK_AC_BACK, Key::Escape},   {SDLK_RETURN, Key::Return},
        {SDLK_KP_ENTER, Key::Return},     {SDLK_TAB, Key::Tab},          {SDLK_SPACE, Key::Space},
        {SDLK_BACKSPACE, Key::Backspace}, {SDLK_DELETE, Key::Delete},    {SDLK_BACKQUOTE, Key::BackQuote},
        {SDLK_LEFT, Key::Left},           {SDLK_RIGHT, Key::Right},      {SDLK_UP, Key::Up},
        {SDLK_DOWN, Key::Down},           {SDLK_HOME, Key::Home},        {SDLK_END, Key::End},
        {SDLK_PAGEUP, Key::PageUp},       {SDLK_PAGEDOWN, Key::PageDown}};
    const auto offset = [](Key first, int steps) { return static_cast<Key>(static_cast<int>(first) + steps); };
    if (code >= SDLK_a && code <= SDLK_z) return offset(Key::A, code - SDLK_a);
    if (code >= SDLK_0 && code <= SDLK_9) return offset(Key::Digit0, code - SDLK_0);
    const auto found = special.find(code);
    return found == special.end() ? Key::None : found->second;
}

/** Crosses and sticks act as arrow keys. */
Key ToArrow(int button) {
    switch (button) {
        case SDL_CONTROLLER_BUTTON_DPAD_LEFT:
            return Key::Left;
        case SDL_CONTROLLER_BUTTON_DPAD_RIGHT:
            return Key::Right;
        case SDL_CONTROLLER_BUTTON_DPAD_UP:
            return Key::Up;
        case SDL_CONTROLLER_BUTTON_DPAD_DOWN:
            return Key::Down;
        default:
            return Key::None;
    }
}

/** The button's number as joysticks count: A, B, X, Y, and 7 for start. */
int ToPadButton(int button) {
    switch (button) {
        case SDL_CONTROLLER_BUTTON_A:
            return 0;
        case SDL_CONTROLLER_BUTTON_B:
            return 1;
        case SDL_CONTROLLER_BUTTON_X:
            return 2;
        case SDL_CONTROLLER_BUTTON_Y:
            return 3;
        case SDL_CONTROLLER_BUTTON_START:
            return 7;
        default:
            return 20 + button;
    }
}

/** What SDL has no event for. The fingers that lift right after it were taken away. */
constexpr uint32_t TOUCHES_CANCELLED = SDL_USEREVENT;

void FeedArrow(Key key, bool down) { Input::Feed({.What = down ? Kind::KeyDown : Kind::KeyUp, .Key = key}); }

/** A stick that is pushed far enough is one press of an arrow. */
void FeedStick(int axis, int value) {
    static Key held[2] = {Key::None, Key::None};
    if (axis != SDL_CONTROLLER_AXIS_LEFTX && axis != SDL_CONTROLLER_AXIS_LEFTY) return;
    const bool vertical = axis == SDL_CONTROLLER_AXIS_LEFTY;
    constexpr int pushed = 20000, released = 10000;
    Key& key = held[vertical];
    if (key != Key::None && std::abs(value) < released) FeedArrow(std::exchange(key, Key::None), false);
    if (key != Key::None || std::abs(value) < pushed) return;
    key = vertical ? (value < 0 ? Key::Up : Key::Down) : (value < 0 ? Key::Left : Key::Right);
    FeedArrow(key, true);
}

}  // namespace

void ReadWindowEvents(SDL_Window* window) {
    static const int controllers = SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER);
    (void)controllers;
    int width = 1, height = 1;
    SDL_GetWindowSize(window, &width, &height);
    const Vec2 screen = Screen::Size();
    const auto place = [&](float x, float y) { return Vec2(x / width * screen.X, screen.Y - y / height * screen.Y); };

    static bool areCancelled = false;
    SDL_Event event;
    while (SDL_PollEvent(&event)) {
        switch (event.type) {
            case SDL_QUIT:
                Engine::Quit();
                break;
            case SDL_APP_WILLENTERBACKGROUND:
                Engine::SetPaused(true);
                break;
            case SDL_APP_DIDENTERFOREGROUND:
                Engine::SetPaused(false);
                break;
            case SDL_MOUSEBUTTONDOWN:
            case SDL_MOUSEBUTTONUP:
                // Fingers arrive by themselves, too.
                if (event.button.which == SDL_TOUCH_MOUSEID || event.button.button != SDL_BUTTON_LEFT) break;
                Input::Feed({.What = event.type == SDL_MOUSEBUTTONDOWN ? Kind::PointerDown : Kind::PointerUp,
                             .Position = place(event.button.x, event.button.y)});
                break;
            case SDL_MOUSEMOTION:
                if (event.motion.which == SDL_TOUCH_MOUSEID) break;
                Input::Feed({.What = Kind::PointerMove, .Position = place(event.motion.x, event.motion.y)});
                break;
            case SDL_MOUSEWHEEL: {
                int x = 0, y = 0;
                SDL_GetMouseState(&x, &y);
                Input::Feed({.What = Kind::Wheel,
                             .Position = place(x, y),
                             .Delta = {event.wheel.preciseX, event.wheel.preciseY}});
                break;
            }
            case TOUCHES_CANCELLED:
                areCancelled = true;
                break;
            case SDL_FINGERDOWN:
            case SDL_FINGERMOTION:
            case SDL_FINGERUP: {
                static std::map<SDL_FingerID, int> fingers;
                if (event.type != SDL_FINGERUP) areCancelled = false;
                // The first number that no other finger has: when the first finger has gone, the next one gets 0.
                int free = 0;
                const auto isTaken = [&free](const auto& finger) { return finger.second == free; };
                while (std::any_of(fingers.begin(), fingers.end(), isTaken)) ++free;
                const auto finger = fingers.try_emplace(event.tfinger.fingerId, free).first;
                Input::Feed({.What = event.type == SDL_FINGERDOWN     ? Kind::PointerDown
                                     : event.type == SDL_FINGERMOTION ? Kind::PointerMove
                                     : areCancelled                   ? Kind::PointerCancel
                                                                      : Kind::PointerUp,
                             .Position = place(event.tfinger.x * width, event.tfinger.y * height),
                             .Id = finger->second});
                if (event.type == SDL_FINGERUP) fingers.erase(finger);
                break;
            }
            case SDL_KEYDOWN:
            case SDL_KEYUP:
                Input::Feed({.What = event.type == SDL_KEYDOWN ? Kind::KeyDown : Kind::KeyUp,
                             .Key = ToKey(event.key.keysym.sym),
                             .Shift = (event.key.keysym.mod & KMOD_SHIFT) != 0,
                             .Control = (event.key.keysym.mod & (KMOD_CTRL | KMOD_GUI)) != 0,
                             .Repeats = event.key.repeat != 0});
                break;
            case SDL_TEXTINPUT:
                Input::Feed({.What = Kind::Text, .Text = event.text.text});
                break;
            case SDL_TEXTEDITING:
                Input::Feed({.What = Kind::Composition, .Text = event.edit.text});
                break;
            case SDL_CONTROLLERDEVICEADDED:
                if (SDL_GameController* const pad = SDL_GameControllerOpen(event.cdevice.which)) {
                    const char* const name = SDL_GameControllerName(pad);
                    const int id = SDL_JoystickInstanceID(SDL_GameControllerGetJoystick(pad));
                    Input::Feed({.What = Kind::PadAdded, .Id = id, .Text = name ? name : "Controller"});
                }
                break;
            case SDL_CONTROLLERDEVICEREMOVED:
                SDL_GameControllerClose(SDL_GameControllerFromInstanceID(event.cdevice.which));
                Input::Feed({.What = Kind::PadRemoved, .Id = event.cdevice.which});
                break;
            case SDL_CONTROLLERBUTTONDOWN:
            case SDL_CONTROLLERBUTTONUP: {
                const bool down = event.type == SDL_CONTROLLERBUTTONDOWN;
                const Key arrow = ToArrow(event.cbutton.button);
                if (arrow != Key::None) {
                    FeedArrow(arrow, down);
                } else {
                    Input::Feed({.What = down ? Kind::PadDown : Kind::PadUp,
                                 .Id = event.cbutton.which,
                                 .Button = ToPadButton(event.cbutton.button)});
                }
                break;
            }
            case SDL_CONTROLLERAXISMOTION:
                FeedStick(event.caxis.axis, event.caxis.value);
                break;
            default:
                break;
        }
    }
    if (Input::WantsKeyboard() != (SDL_IsTextInputActive() == SDL_TRUE)) {
        Input::WantsKeyboard() ? SDL_StartTextInput() : SDL_StopTextInput();
    }
}

void CancelTouches() {
    SDL_Event event{};
    event.type = TOUCHES_CANCELLED;
    SDL_PushEvent(&event);
}

void LockCursor(bool locked) {
    if (SDL_WasInit(SDL_INIT_VIDEO)) SDL_SetRelativeMouseMode(locked ? SDL_TRUE : SDL_FALSE);
}
bool IsCursorLocked() { return SDL_WasInit(SDL_INIT_VIDEO) && SDL_GetRelativeMouseMode(); }

}  // namespace engine
