#pragma once

struct SDL_Window;

namespace engine {

/**
 * Takes what happened to the window since the last call: input goes to Input, closing asks the engine to quit, and
 * going to the background pauses it. Also shows the keyboard of a phone when a text field wants one. Before each frame.
 */
void ReadWindowEvents(SDL_Window* window);

/**
 * The phone takes fingers away, for a gesture of its own, a call or a palm. SDL says then that they lift, which would
 * be a tap; whoever hears of it says so first. Any thread.
 */
void CancelTouches();

/** While it is locked, the cursor stays where it is and is not seen. Without a window there is none. */
void LockCursor(bool locked);
bool IsCursorLocked();

}  // namespace engine
