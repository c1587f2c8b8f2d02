#pragma once

#include "engine/core/Geometry.h"
#include "engine/scene/SceneObject.h"

namespace engine {

/** In canvas units. Mouse and finger alike. A further finger that moves only keeps the first one from clicking. */
struct PointerEvent {
    Vec2 Position;
    /** Since the last one. */
    Vec2 Delta;
    /** Wheel notches, up is positive. */
    Vec2 Scroll;
};

/**
 * What a press at this place, in pixels, would reach; null when nothing takes it. Controls that are smaller than a
 * finger reach beyond their edges, where nothing else is pressed.
 */
SceneObject* FindWhatIsPressed(Vec2 screen);

/**
 * A component that hears of pointers on its object and all below, down to what hears of them itself. Enter and exit
 * reach all objects between the canvas and the one under the pointer.
 */
class PointerHandler {
  public:
    virtual ~PointerHandler() = default;
    virtual void OnPointerEnter(const PointerEvent&) {}
    virtual void OnPointerExit(const PointerEvent&) {}

    /** Who answers yes gets the presses: down, up and, when it was released on the same thing undragged, click. */
    virtual bool TakesPresses() const { return false; }
    virtual void OnPointerDown(const PointerEvent&) {}
    virtual void OnPointerUp(const PointerEvent&) {}
    virtual void OnPointerClick(const PointerEvent&) {}

    /** Who answers yes is dragged when the pointer moves after a press on it or below. */
    virtual bool TakesDrags() const { return false; }
    /** The press after which it may be dragged. */
    virtual void OnDragPossible(const PointerEvent&) {}
    virtual void OnDragBegin(const PointerEvent&) {}
    virtual void OnDrag(const PointerEvent&) {}
    virtual void OnDragEnd(const PointerEvent&) {}

    /** Answers whether it used the wheel; else it goes on to what lies around. */
    virtual bool OnScroll(const PointerEvent&) { return false; }
};

}  // namespace engine
