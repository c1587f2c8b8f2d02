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

    /** Without a safe area, all of it is safe. */
    static void Set(Vec2 size, Rect safeArea = {});
};

}  // namespace engine
