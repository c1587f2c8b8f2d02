/*
 * Turns the input events of each frame into calls on PointerHandler components. HandlePointers
 * finds the object under the first pointer, falls back to a small control nearby for presses and
 * releases, and sends the hover changes; then it passes the event to Press, Move or Release, or
 * offers a scroll up the tree. `pointer` carries the state from one event to the next, in Refs
 * because a handler may destroy what they point to. A second finger only takes away the chance of
 * a click.
 */
#include "engine/ui/Pointer.h"

#include <algorithm>

#include "engine/input/Input.h"
#include "engine/scene/Engine.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Selectable.h"

namespace engine {
namespace {

/** In canvas units; fingers tremble. */
constexpr float DRAG_DISTANCE = 12;
/** In canvas units: nothing smaller can be pressed with confidence. */
constexpr float FINGER = 96;

// Pressed is chosen on the way down and kept until Release. MayClick starts true with each press,
// and once cleared it stays so until the next.
struct {
    Ref<Canvas> On;
    Ref<Component> Pressed, Dragged;
    std::vector<Ref<SceneObject>> Hovered;
    Vec2 PressedAt, Last;
    /** In pixels, where a second finger was when both had come. */
    std::optional<Vec2> SecondAt;
    bool IsDown = false, MayClick = false;
} pointer;

/** Calls the object's handlers; a handler may destroy them. */
template <class Call>
void ForHandlers(const Ref<SceneObject>& object, Call&& call) {
    if (!object) return;
    // Copied first, because a handler may change the object's list of components. IsRunning is
    // asked just before each call, as an earlier handler may have switched the next one off.
    std::vector<Ref<Component>> components;
    for (const auto& component : object->Components()) components.push_back(component.get());
    for (const auto& component : components) {
        auto* const handler = component ? dynamic_cast<PointerHandler*>(component.Get()) : nullptr;
        if (handler && component->IsRunning()) call(*handler);
    }
}

/** The nearest component, from the object upwards, that `takes` what there is to take. */
template <class Takes>
Component* FindHandler(SceneObject* object, Takes&& takes) {
    for (; object; object = object->Parent()) {
        for (const auto& component : object->Components()) {
            auto* const handler = dynamic_cast<PointerHandler*>(component.get());
            if (handler && component->IsRunning() && takes(*handler)) return component.get();
        }
    }
    return nullptr;
}

PointerHandler* HandlerOf(const Ref<Component>& component) { return dynamic_cast<PointerHandler*>(component.Get()); }

SceneObject* Find(Vec2 screen) {
    for (Canvas* const canvas : std::vector(Canvas::All())) {
        if (Graphic* const hit = canvas->Hit(canvas->FromScreen(screen))) {
            // Kept when nothing is hit, so that later events are still scaled by the last canvas
            // that was.
            pointer.On = canvas;
            return &hit->Object();
        }
    }
    return nullptr;
}

SceneObject* FindPressed(SceneObject* target) {
    const Component* const taker = FindHandler(target, [](PointerHandler& handler) { return handler.TakesPresses(); });
    return taker ? &taker->Object() : nullptr;
}

/** The small control beside the place, as far as it would reach if it were as large as a finger. */
SceneObject* FindBeside(Vec2 screen) {
    SceneObject* nearest = nullptr;
    // Find overwrites pointer.On whenever a probe hits; at the end it is set to the winner's
    // canvas, or back to this one.
    Ref<Canvas> on = pointer.On;
    float least = FINGER;
    for (Canvas* const canvas : std::vector(Canvas::All())) {
        const Vec2 place = canvas->FromScreen(screen);
        for (const Selectable* const control : canvas->Object().GetAllInChildren<Selectable>()) {
            const Element* const element = Element::On(control->Object());
            if (!element || !control->IsUsable()) continue;
            const Rect own = element->Bounds();
            // The nearest point of the control, 1 unit inside its edge so that the probe lands on
            // it and not on a neighbour.
            const Vec2 edge{std::clamp(place.X, own.Min.X + 1, std::max(own.Min.X, own.Max.X) - 1),
                            std::clamp(place.Y, own.Min.Y + 1, std::max(own.Min.Y, own.Max.Y) - 1)};
            const Vec2 size = own.Max - own.Min, away = place - edge;
            // A control 40 wide reaches (96 - 40) / 2 = 28 units further on each side, plus the 1
            // unit of the inset; one of 96 or more gains nothing.
            if (std::abs(away.X) > std::max(FINGER - size.X, 0.0f) / 2 + 1 ||
                std::abs(away.Y) > std::max(FINGER - size.Y, 0.0f) / 2 + 1 || away.Length() >= least)
                continue;
            SceneObject* const there = Find(edge * canvas->PixelScale());
            // Something else may lie over the control at that point; then a press there would not
            // reach it, and it does not count.
            if (FindPressed(there) != &control->Object()) continue;
            nearest = there;
            on = pointer.On;
            least = away.Length();
        }
    }
    pointer.On = on;
    return nearest;
}

void Hover(SceneObject* target, const PointerEvent& event) {
    std::vector<Ref<SceneObject>> now;
    for (; target; target = target->Parent()) now.push_back(target);
    // The whole chain of parents counts as hovered, so moving between two children tells their
    // common parent nothing. The new list is stored before any handler runs.
    const auto before = std::exchange(pointer.Hovered, now);
    const auto isIn = [](const auto& list, const auto& object) {
        return std::find(list.begin(), list.end(), object) != list.end();
    };
    for (const auto& object : before) {
        if (!isIn(now, object)) ForHandlers(object, [&](PointerHandler& handler) { handler.OnPointerExit(event); });
    }
    for (const auto& object : now) {
        if (!isIn(before, object)) ForHandlers(object, [&](PointerHandler& handler) { handler.OnPointerEnter(event); });
    }
}

void Press(SceneObject* target, const PointerEvent& event) {
    pointer.IsDown = pointer.MayClick = true;
    pointer.PressedAt = event.Position;
    pointer.SecondAt.reset();
    const Ref<Component> draggable = FindHandler(target, [](PointerHandler& handler) { return handler.TakesDrags(); });
    if (auto* const handler = HandlerOf(draggable)) handler->OnDragPossible(event);
    pointer.Pressed = FindHandler(target, [](PointerHandler& handler) { return handler.TakesPresses(); });
    auto* const selectable = dynamic_cast<Selectable*>(pointer.Pressed.Get());
    // A finger that was there before the control could be used did not mean it.
    const bool isArriving = selectable && selectable->IsArriving();
    // The control still gets OnPointerDown and OnPointerUp, only no click.
    if (selectable && (isArriving || !selectable->IsUsable())) pointer.MayClick = false;
    if (!isArriving) selectable ? selectable->Select() : Selectable::SelectNone();
    if (auto* const handler = HandlerOf(pointer.Pressed)) handler->OnPointerDown(event);
}

void Move(SceneObject* target, const PointerEvent& event) {
    if (!pointer.IsDown) return;
    const bool hasMoved = (event.Position - pointer.PressedAt).Length() > DRAG_DISTANCE;
    if (hasMoved && Input::TouchCount() > 1) pointer.MayClick = false;
    if (!pointer.Dragged && hasMoved) {
        // By now the finger may be over something else, so the search starts from what was
        // pressed.
        SceneObject* const from = pointer.Pressed ? &pointer.Pressed->Object() : target;
        pointer.Dragged = FindHandler(from, [](PointerHandler& handler) { return handler.TakesDrags(); });
        if (auto* const handler = HandlerOf(pointer.Dragged)) {
            // A parent that takes the drag from a pressed button takes its click away too; a
            // control that handles its own drags can still be clicked.
            if (pointer.Dragged != pointer.Pressed) pointer.MayClick = false;
            handler->OnDragBegin(event);
        }
    }
    auto* const handler = HandlerOf(pointer.Dragged);
    if (handler && pointer.Dragged->IsRunning()) handler->OnDrag(event);
}

/** Two fingers that spread are to enlarge what they touch, not to press it. */
void MoveSecond(const InputEvent& input) {
    if (!pointer.SecondAt || input.What == InputEvent::Kind::PointerDown) pointer.SecondAt = input.Position;
    // These positions are in pixels: at a scale of 2 the 12 units are 24.
    const float scale = pointer.On ? pointer.On->PixelScale() : 1;
    if ((input.Position - *pointer.SecondAt).Length() > DRAG_DISTANCE * scale) pointer.MayClick = false;
}

/** What was pressed slid away under a finger that kept still, and nothing lies over it. */
bool HasLeftTheFinger(const Ref<Component>& pressed, const PointerEvent& event) {
    const Element* const element = pressed ? Element::On(pressed->Object()) : nullptr;
    const Canvas* const canvas = element ? Canvas::Of(pressed->Object()) : nullptr;
    if (!canvas || (event.Position - pointer.PressedAt).Length() > DRAG_DISTANCE) return false;
    // If the finger is still within the bounds, the control has not slid away; something else took
    // its place there.
    if (element->Bounds().Contains(event.Position)) return false;
    return FindHandler(Find(element->Bounds().Center() * canvas->PixelScale()),
                       [](PointerHandler& handler) { return handler.TakesPresses(); }) == pressed.Get();
}

void Release(SceneObject* target, const PointerEvent& event, bool cancelled) {
    pointer.IsDown = false;
    // A cancelled press still ends its drag and gets OnPointerUp, so that no handler is left
    // waiting; only the click is left out.
    if (auto* const handler = HandlerOf(std::exchange(pointer.Dragged, {}))) handler->OnDragEnd(event);
    const Ref<Component> pressed = std::exchange(pointer.Pressed, {});
    if (auto* const handler = HandlerOf(pressed)) handler->OnPointerUp(event);
    const bool isOnIt =
        FindHandler(target, [](PointerHandler& handler) { return handler.TakesPresses(); }) == pressed.Get();
    if (cancelled || !pointer.MayClick || (!isOnIt && !HasLeftTheFinger(pressed, event))) return;
    if (auto* const handler = HandlerOf(pressed)) handler->OnPointerClick(event);
}

void HandlePointers() {
    using Kind = InputEvent::Kind;
    for (const InputEvent& input : std::vector(Input::Events())) {
        // Depends on the order of Kind: the pointer kinds stand before Wheel, and what follows it
        // is skipped here. Id 0 is the pointer that presses and drags, 1 the second finger.
        if (input.What < Kind::Wheel && input.Id == 1) MoveSecond(input);
        if (input.What > Kind::Wheel || input.Id != 0) continue;
        SceneObject* target = Find(input.Position);
        const bool isPress = input.What == Kind::PointerDown || input.What == Kind::PointerUp;
        if (isPress && !FindPressed(target)) {
            if (SceneObject* const beside = FindBeside(input.Position)) target = beside;
        }
        // Must come after the search, which may have changed pointer.On.
        const float scale = pointer.On ? pointer.On->PixelScale() : 1;
        const Vec2 position = input.Position / scale;
        const PointerEvent event{position, position - std::exchange(pointer.Last, position), input.Delta};
        Hover(target, event);
        switch (input.What) {
            case Kind::PointerDown:
                Press(target, event);
                break;
            case Kind::PointerMove:
                Move(target, event);
                break;
            case Kind::PointerUp:
                // The up event may itself carry the last movement, which can still begin a drag
                // and so rule out a click.
                Move(target, event);
                Release(target, event, false);
                break;
            case Kind::PointerCancel:
                Release(target, event, true);
                break;
            default:
                // Here the call is the test: OnScroll is offered up the parents until one returns
                // true.
                FindHandler(target, [&](PointerHandler& handler) { return handler.OnScroll(event); });
        }
    }
}
const FrameStep step(FramePhase::Interaction, HandlePointers);

}  // namespace

// Follows the same rule as HandlePointers, a direct hit first and then a control beside it, so
// that both agree on what a press would reach.
SceneObject* FindWhatIsPressed(Vec2 screen) {
    SceneObject* const pressed = FindPressed(Find(screen));
    return pressed ? pressed : FindPressed(FindBeside(screen));
}

}  // namespace engine
