#include "engine/core/Screen.h"

namespace engine {

static Vec2 screenSize{720, 1280};
static Rect safeArea{{0, 0}, {720, 1280}};
static Vec2 lowNotches, highNotches;
static Event<> changed;

Vec2 Screen::Size() { return screenSize; }
Rect Screen::SafeArea() { return safeArea; }
Event<>& Screen::Changed() { return changed; }

void Screen::SetNotches(float left, float bottom, float right, float top) {
    lowNotches = {left, bottom};
    highNotches = {right, top};
    Set(screenSize);
}

void Screen::Set(Vec2 size, Rect safe) {
    if (safe.IsEmpty()) safe = {lowNotches, size - highNotches};
    if (size == screenSize && safe == safeArea) return;
    screenSize = size;
    safeArea = safe;
    changed.Notify();
}

}  // namespace engine
