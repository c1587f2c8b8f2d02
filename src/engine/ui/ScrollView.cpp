/*
 * Scrolls by moving the content's local position, always through SetOffset, which also tells
 * Scrolled. Dragging moves it directly, while the wheel and ScrollTo set a goal. OnLateUpdate does
 * the rest, one thing a frame: it measures the speed of a drag, else nears the goal, else returns
 * from beyond the end, else runs on with momentum.
 */
#include "engine/ui/ScrollView.h"

#include "engine/core/Time.h"

namespace engine {

REGISTER_COMPONENT(ScrollView)

namespace {

/** How much of its speed the content keeps after a second, and how fast it comes back from beyond its end. */
constexpr float MOMENTUM = 0.08f, returning = 14;
// Units per second below which momentum ends; shrinking by a factor alone would let it creep on.
constexpr float SLOWEST = 8;

}  // namespace

// Content 500 high in a window of 300 can move 200; smaller content gives 0, not a negative range.
Vec2 ScrollView::Range() const {
    const Element* const window = Element::On(Object());
    if (!Content || !window) return {};
    return {std::max(0.0f, Content->Width() - window->Width()), std::max(0.0f, Content->Height() - window->Height())};
}

// Needs Content and an element on this object; callers check Content first. The content's local
// position is read as a place in the window's space.
Vec2 ScrollView::Offset() const {
    const Rect window = Element::On(Object())->LocalRect(), content = Content->LocalRect();
    const Vec3 place = Content->Object().LocalPosition();
    return {window.Min.X - (place.X + content.Min.X), place.Y + content.Max.Y - window.Max.Y};
}

// Does not limit, so that a drag or momentum can go beyond the end. X is subtracted because a
// greater offset means further left.
void ScrollView::SetOffset(Vec2 offset) {
    const Vec2 change = offset - Offset();
    if (change == Vec2()) return;
    const Vec3 place = Content->Object().LocalPosition();
    Content->Object().SetLocalPosition({place.X - change.X, place.Y + change.Y, place.Z});
    Scrolled.Notify(NormalizedPosition());
}

// An axis that is switched off is still limited when the content is larger than the window, so
// ScrollTo can move along it.
Vec2 ScrollView::Limit(Vec2 offset) const {
    const Vec2 range = Range();
    // Where there is nothing to scroll, the content stays where it was put.
    return {Horizontal || range.X > 0 ? std::clamp(offset.X, 0.0f, range.X) : Offset().X,
            Vertical || range.Y > 0 ? std::clamp(offset.Y, 0.0f, range.Y) : Offset().Y};
}

Vec2 ScrollView::NormalizedPosition() const {
    const Vec2 range = Range();
    if (!Content) return {0, 1};
    const Vec2 offset = Offset();
    // Y is turned round, as the offset counts from the top: 50 of 200 gives 0.75.
    return {range.X > 0 ? offset.X / range.X : 0, range.Y > 0 ? 1 - offset.Y / range.Y : 1};
}

void ScrollView::SetNormalizedPosition(Vec2 position) {
    if (!Content) return;
    // Momentum or an old goal would otherwise carry the content away again in the next late
    // update.
    Stop();
    goal_.reset();
    Layout::RebuildChanged();
    const Vec2 range = Range();
    SetOffset(Limit({position.X * range.X, (1 - position.Y) * range.Y}));
}

void ScrollView::ScrollTo(const Element& child, bool smoothly, float margin) {
    if (!Content) return;
    // A new child has no place before this.
    Layout::RebuildChanged();
    const Rect window = Element::On(Object())->LocalRect();
    const Affine toWindow = Object().ToWorld().Inverse() * child.Object().ToWorld();
    const Rect local = child.LocalRect();
    const Vec2 low = toWindow * local.Min, high = toWindow * local.Max;
    Vec2 offset = Offset();
    // Moves just as far as needed: with the window's right edge at 300, a child's at 320 and a
    // margin of 24, the offset grows by 44.
    if (high.X + margin > window.Max.X) offset.X += high.X + margin - window.Max.X;
    if (low.X - margin < window.Min.X) offset.X += low.X - margin - window.Min.X;
    if (low.Y - margin < window.Min.Y) offset.Y -= low.Y - margin - window.Min.Y;
    if (high.Y + margin > window.Max.Y) offset.Y -= high.Y + margin - window.Max.Y;
    Stop();
    goal_ = Limit(offset);
    // Without smoothness the goal is taken out again at once, so IsOnItsWay stays false.
    if (!smoothly) SetOffset(*std::exchange(goal_, {}));
}

bool ScrollView::IsInSight(const Element& child, float margin) const {
    const Rect window = Element::On(Object())->LocalRect(), local = child.LocalRect();
    const Affine toWindow = Object().ToWorld().Inverse() * child.Object().ToWorld();
    const Vec2 low = toWindow * local.Min, high = toWindow * local.Max;
    return high.X + margin > window.Min.X && low.X - margin < window.Max.X && high.Y + margin > window.Min.Y &&
           low.Y - margin < window.Max.Y;
}

void ScrollView::OnDragBegin(const PointerEvent&) {
    isDragged_ = Content.operator bool();
    goal_.reset();
    velocity_ = dragged_ = {};
}

void ScrollView::OnDrag(const PointerEvent& event) {
    if (!isDragged_ || !Content) return;
    Vec2 move{Horizontal ? -event.Delta.X : 0, Vertical ? event.Delta.Y : 0};
    // Beyond its end the content follows more and more unwillingly.
    const Vec2 beyond = Offset() - Limit(Offset());
    // At 60 units beyond the end the content follows at half the pace, at 120 at a third.
    move = {move.X / (1 + std::abs(beyond.X) / 60), move.Y / (1 + std::abs(beyond.Y) / 60)};
    // Several moves may come between two frames; OnLateUpdate turns their sum into a speed.
    dragged_ += move;
    SetOffset(Offset() + move);
}

void ScrollView::OnDragEnd(const PointerEvent&) { isDragged_ = false; }

bool ScrollView::OnScroll(const PointerEvent& event) {
    if (!Content) return false;
    // Counts from the goal, so quick notches add up even while the content is still moving.
    const Vec2 from = goal_.value_or(Offset());
    const float notches = event.Scroll.Y;
    const Vec2 step = Vertical ? Vec2(0, -notches * WheelStep) : Vec2(-notches * WheelStep, 0);
    const Vec2 to = Limit(from + step);
    // At the end the wheel is not used, which lets something around this view scroll.
    if (to == from) return false;
    Stop();
    goal_ = to;
    return true;
}

void ScrollView::OnLateUpdate() {
    const float delta = static_cast<float>(Time::UnscaledDelta());
    if (!Content || delta <= 0) return;
    if (isDragged_) {
        // Smooths the speed: 10 units in 0.02 seconds are 500 a second, of which 200 count at
        // first and 320 after a second such frame. A pointer held still lets it fade before
        // release.
        velocity_ = velocity_ * 0.6f + std::exchange(dragged_, {}) / delta * 0.4f;
        return;
    }
    const Vec2 offset = Offset(), limited = Limit(offset);
    if (goal_) {
        const Vec2 left = *goal_ - offset;
        const bool isThere = left.Length() < 0.5f;
        // At 60 frames a second this covers about 23% of what is left each time. The cap at 1
        // keeps a long frame from overshooting.
        SetOffset(isThere ? *goal_ : offset + left * std::min(1.0f, delta * returning));
        if (isThere) goal_.reset();
        return;
    }
    if (offset != limited) {
        velocity_ = {};
        const Vec2 back = limited - offset;
        SetOffset(back.Length() < 0.5f ? limited : offset + back * std::min(1.0f, delta * returning));
        return;
    }
    if (velocity_ == Vec2()) return;
    SetOffset(offset + velocity_ * delta);
    // The power makes the slowing independent of the frame rate: a speed of 1000 is 80 after one
    // second, however many frames that took.
    velocity_ = velocity_ * std::pow(MOMENTUM, delta);
    if (velocity_.Length() < SLOWEST) velocity_ = {};
}

}  // namespace engine
