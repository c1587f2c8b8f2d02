#pragma once

#include "engine/core/Event.h"
#include "engine/core/Geometry.h"

namespace engine {

/** What the game is drawn on, in pixels from the bottom left. Whoever owns the window or picture says so. */
class Screen {
  public:
    static Vec2 Size();
    /** Without notches, rounded corners and system bars. */
    static Rect SafeArea();
    /** Size or safe area changed. */
    static Event<>& Changed();

    /** What notches and system bars take from each edge, as long as nobody says otherwise. */
    static void SetNotches(float left, float bottom, float right, float top);
    /** Without a safe area, all but the notches is safe. */
    static void Set(Vec2 size, Rect safeArea = {});
};

}  // namespace engine
