#pragma once

#include <string>
#include <vector>

#include "engine/core/Geometry.h"

namespace engine {

enum class Key {
    None,
    A,
    B,
    C,
    D,
    E,
    F,
    G,
    H,
    I,
    J,
    K,
    L,
    M,
    N,
    O,
    P,
    Q,
    R,
    S,
    T,
    U,
    V,
    W,
    X,
    Y,
    Z,
    Digit0,
    Digit1,
    Digit2,
    Digit3,
    Digit4,
    Digit5,
    Digit6,
    Digit7,
    Digit8,
    Digit9,
    Escape,
    Return,
    Tab,
    Space,
    Backspace,
    Delete,
    BackQuote,
    Left,
    Right,
    Up,
    Down,
    Home,
    End,
    PageUp,
    PageDown,
    Count
};
BOOST_DESCRIBE_ENUM(Key, None, A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z, Digit0,
                    Digit1, Digit2, Digit3, Digit4, Digit5, Digit6, Digit7, Digit8, Digit9, Escape, Return, Tab, Space,
                    Backspace, Delete, BackQuote, Left, Right, Up, Down, Home, End, PageUp, PageDown)

/** What a person did. Positions are screen pixels from the bottom left. */
struct InputEvent {
    enum class Kind {
        /** Mouse button or finger; `Id` tells fingers apart, 0 is the first one and the mouse. */
        PointerDown,
        PointerMove,
        PointerUp,
        PointerCancel,
        /** `Delta` in notches, up is positive. */
        Wheel,
        KeyDown,
        KeyUp,
        /** Finished text from keyboard or input method, and text that is still being composed. */
        Text,
        Composition,
        /** Controllers: `Id` is the controller, `Button` counts from 0; sticks and crosses arrive as arrow keys. */
        PadDown,
        PadUp,
        PadAdded,
        PadRemoved,
        /** The Android back button and the Escape key arrive as Key::Escape. */
    };
    Kind What;
    Vec2 Position, Delta;
    int Id = 0;
    int Button = 0;
    engine::Key Key = Key::None;
    bool Shift = false, Control = false;
    /** Held down long enough to repeat. */
    bool Repeats = false;
    std::string Text;
};

/**
 * The state of all devices as of this frame. Windows feed it, and so does whoever plays the game by script; both look
 * the same to the rest.
 */
class Input {
  public:
    /** Counts from the next frame on. */
    static void Feed(InputEvent event);

    /** In the order in which they happened. */
    static const std::vector<InputEvent>& Events();
    /** In this frame. False while a text field takes the keys. */
    static bool WentDown(Key key);
    static bool IsDown(Key key);
    static bool PadWentDown(int button);
    /** Names of the connected controllers, by Id; empty ones are gone. */
    static const std::vector<std::string>& Pads();

    static Vec2 PointerPosition();
    static bool IsPointerDown();
    /** How many fingers touch the screen. */
    static int TouchCount();

    /** While a text field has the focus, its keys reach nobody else. */
    static void KeepKeys(bool kept);
    static bool KeysAreKept();
    /** Whoever owns the window shows and hides the on-screen keyboard by this. */
    static bool WantsKeyboard() { return KeysAreKept(); }

    /** Forgets everything. */
    static void Reset();
};

}  // namespace engine
