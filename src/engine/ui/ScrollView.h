#pragma once

#include "engine/core/Event.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Pointer.h"

namespace engine {

/**
 * Moves its content behind a window: by dragging, with momentum and a soft end, with the wheel, and by code. The window
 * is its own element; put a RectMask on it.
 */
class ScrollView : public Component, public PointerHandler {
  public:
    Ref<Element> Content;
    bool Horizontal = false;
    bool Vertical = true;
    /** Canvas units for a notch of the wheel. */
    float WheelStep = 90;
    Event<Vec2> Scrolled;

    /** How far the content can move. */
    Vec2 Range() const;
    /** 0 to 1: from the left, and from the BOTTOM. */
    Vec2 NormalizedPosition() const;
    void SetNormalizedPosition(Vec2 position);
    /** So that the child, with some room around it, can be seen; at once or smoothly. */
    void ScrollTo(const Element& child, bool smoothly = true, float margin = 24);
    /** Whether some of the child can be seen, or would be after a move of so many units. */
    bool IsInSight(const Element& child, float margin = 0) const;
    /** Whether ScrollTo has not arrived yet. */
    bool IsOnItsWay() const { return goal_.has_value(); }
    void Stop() { velocity_ = {}; }

    bool TakesDrags() const override { return true; }
    void OnDragPossible(const PointerEvent&) override { Stop(); }
    void OnDragBegin(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnDragEnd(const PointerEvent& event) override;
    bool OnScroll(const PointerEvent& event) override;
    void OnLateUpdate() override;

  private:
    /** The content's offset from where its top left corner lies in the window's; x to the left, y up. */
    Vec2 Offset() const;
    void SetOffset(Vec2 offset);
    Vec2 Limit(Vec2 offset) const;

    Vec2 velocity_;
    Vec2 dragged_;
    std::optional<Vec2> goal_;
    bool isDragged_ = false;
};
BOOST_DESCRIBE_STRUCT(ScrollView, (Component), (Content, Horizontal, Vertical, WheelStep))

}  // namespace engine
