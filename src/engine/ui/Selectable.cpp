#include "engine/ui/Selectable.h"

#include <algorithm>
#include <array>

#include "engine/core/Time.h"
#include "engine/scene/Engine.h"
#include "engine/ui/ScrollView.h"

namespace engine {

REGISTER_COMPONENT(Button)
REGISTER_COMPONENT(Toggle)
REGISTER_COMPONENT(ToggleGroup)
REGISTER_COMPONENT(Slider)

namespace {

Ref<Selectable> current;
/** The control that will be selected as soon as it can be used. */
Ref<Selectable> wished;
/** The patient button that was touched too early, if that was the last touch of a button, and how long it counts. */
Ref<Button> early;
double earlyUntil = 0;
/** The control that was selected before something opened in front of it, and the one that took its place. */
Ref<Selectable> behind, inFront;
/** The last ones that were selected, the latest at the end. */
std::array<Ref<Selectable>, 8> lately;
bool usesKeys = false;

Vec2 MiddleOf(const Selectable& control) {
    const Element* const element = Element::On(control.Object());
    return element ? element->Bounds().Center() : control.Object().Position().XY();
}

/** Whether it can be used right now: what a dialog covers is out of reach, for keys as for fingers. */
bool IsInReach(const Selectable& control) {
    const Canvas* const own = Canvas::Of(control.Object());
    if (!own || !control.IsUsable()) return false;
    const Vec2 place = MiddleOf(control) * own->PixelScale();
    for (Canvas* const canvas : Canvas::All()) {
        const Graphic* const hit = canvas->Hit(canvas->FromScreen(place));
        if (hit) return hit->Object().GetInParents<Selectable>() == &control;
    }
    return false;
}

/** Another control, or a dialog, is in front of it. What is scrolled away is not covered. */
bool IsCovered(const Selectable& control) {
    const Canvas* const own = Canvas::Of(control.Object());
    if (!own || IsInReach(control)) return false;
    const Element* const element = Element::On(control.Object());
    for (const SceneObject* above = control.Object().Parent(); element && above; above = above->Parent()) {
        if (above->Get<RectMask>() && !Element::On(*above)->Bounds().Contains(MiddleOf(control))) return false;
        if (const auto* const list = above->Get<ScrollView>(); list && list->IsOnItsWay()) return false;
    }
    return control.IsUsable();
}

std::vector<Selectable*> ControlsInReach() {
    std::vector<Selectable*> controls;
    for (Canvas* const canvas : Canvas::All()) {
        for (Selectable* const control : canvas->Object().GetAllInChildren<Selectable>()) {
            if (IsInReach(*control)) controls.push_back(control);
        }
    }
    return controls;
}

void SelectInFront() {
    auto controls = ControlsInReach();
    std::erase_if(controls, [](const Selectable* control) { return control->IsAside; });
    if (controls.empty()) return;
    const Ref<Selectable> before = behind && current == inFront ? behind : current;
    // Where the player was last, if that is among them.
    Selectable* next = controls.front();
    for (const auto& one : lately) {
        if (std::find(controls.begin(), controls.end(), one.Get()) != controls.end()) next = one.Get();
    }
    next->Select();
    behind = before;
    inFront = next;
}

/** The controls of the list that this one is in, also those that are scrolled away. */
std::vector<Selectable*> ControlsOfList(const Selectable& control) {
    const auto* const list = control.Object().GetInParents<ScrollView>();
    if (!list || !list->Content) return {};
    auto controls = list->Content->Object().GetAllInChildren<Selectable>();
    if (std::find(controls.begin(), controls.end(), &control) == controls.end()) return {};
    std::erase_if(controls, [](const Selectable* one) { return !one->IsUsable(); });
    return controls;
}

Selectable* Nearest(const std::vector<Selectable*>& controls, Selectable& from, Direction direction) {
    static constexpr Vec2 ways[] = {{-1, 0}, {1, 0}, {0, 1}, {0, -1}};
    const Vec2 way = ways[static_cast<int>(direction)];
    Selectable* best = nullptr;
    float bestCost = std::numeric_limits<float>::max();
    for (Selectable* const control : controls) {
        const Vec2 offset = MiddleOf(*control) - MiddleOf(from);
        const float along = offset.X * way.X + offset.Y * way.Y;
        const float aside = std::abs(offset.X * way.Y) + std::abs(offset.Y * way.X);
        if (control == &from || along <= 1 || aside > along * 3) continue;
        const float cost = along + aside * 2;
        if (cost < bestCost) best = control, bestCost = cost;
    }
    return best;
}

/** A list is left at its end. */
Selectable* Nearest(Selectable& from, Direction direction) {
    Selectable* const inList = Nearest(ControlsOfList(from), from, direction);
    return inList ? inList : Nearest(ControlsInReach(), from, direction);
}

/** Marks the selected control from now on, or not. */
void SetUsesKeys(bool uses) {
    if (std::exchange(usesKeys, uses) != uses && current) current->OnFieldChange();
}

void HandleKeys() {
    for (const InputEvent& event : std::vector(Input::Events())) {
        const bool wasMarked = usesKeys;
        const bool isKey = event.What == InputEvent::Kind::KeyDown && !Input::KeysAreKept();
        const bool isPad = event.What == InputEvent::Kind::PadDown;
        if (event.What == InputEvent::Kind::PointerDown) SetUsesKeys(false);
        if (isPad || event.What == InputEvent::Kind::PadAdded) SetUsesKeys(true);
        if (isKey && event.Key >= Key::Left && event.Key <= Key::Down) {
            SetUsesKeys(true);
            Selectable::Move(static_cast<Direction>(static_cast<int>(event.Key) - static_cast<int>(Key::Left)));
        } else if ((isKey && event.Key == Key::Return && !event.Repeats) || (isPad && event.Button == 0)) {
            SetUsesKeys(true);
            if (current && IsInReach(*current)) {
                // A selected control that was not marked is not pressed yet: the first press only marks it.
                if ((wasMarked || !current->Focus) && !current->IsArriving()) current->Submit();
            } else if (current && IsCovered(*current)) {
                // Something opened over the selected control, so this press selects a control in there.
                Selectable::Move(Direction::Down);
            }
        }
    }
}
const FrameStep step(FramePhase::Interaction, HandleKeys);

void GrantWish() {
    // What was in front has gone by itself.
    if (usesKeys && behind && current == inFront && IsInReach(*behind)) std::exchange(behind, {})->Select();
    if (wished && wished->IsUsable()) wished->Select();
    if (early && Time::Real() < earlyUntil && IsInReach(*early)) std::exchange(early, {})->Click();
    // Something may have opened over the selected control, by touch or by itself.
    constexpr int interval = 8;
    if (usesKeys && current && Time::Frame() % interval == 0 && IsCovered(*current)) SelectInFront();
}
const FrameStep granting(FramePhase::Layout, GrantWish);

}  // namespace

// ---- Selectable

Ref<Selectable>& Selectable::Neighbour(Direction direction) {
    switch (direction) {
        case Direction::Left:
            return Left;
        case Direction::Right:
            return Right;
        case Direction::Up:
            return Up;
        default:
            return Down;
    }
}

bool Selectable::IsUsable() const {
    if (!*Interactable || !IsRunning()) return false;
    for (const SceneObject* object = &Object(); object; object = object->Parent()) {
        const auto* const group = object->Get<CanvasGroup>();
        if (group && group->IsEnabled() && !*group->Interactable) return false;
    }
    return true;
}

bool Selectable::IsArriving() const {
    for (const SceneObject* object = &Object(); object; object = object->Parent()) {
        const auto* const group = object->Get<CanvasGroup>();
        if (group && group->IsArriving) return true;
    }
    return false;
}

Selectable* Selectable::Current() { return current.Get(); }

bool Selectable::UsesKeys() { return usesKeys; }

void Selectable::SelectNone() {
    wished = {};
    const Ref<Selectable> before = std::exchange(current, {});
    if (!before) return;
    before->ShowState();
    before->OnDeselected.Notify();
}

void Selectable::Select() {
    if (!IsUsable()) {
        wished = this;
        return;
    }
    wished = {};
    if (current == this) return;
    SelectNone();
    // Who heard of the end of the old selection may have selected something itself.
    if (current) return;
    current = this;
    std::rotate(lately.begin(), lately.begin() + 1, lately.end());
    lately.back() = this;
    ShowState();
    OnSelected.Notify();
}

void Selectable::Move(Direction direction) {
    // When something lies over the selected control, the arrow leads there.
    if (!current || !current->IsRunning() || IsCovered(*current)) {
        SelectInFront();
        return;
    }
    if (IsInReach(*current) && current->OnArrow(direction)) return;
    Selectable* next = current->ExplicitNavigation ? current->Neighbour(direction).Get() : Nearest(*current, direction);
    // What cannot be used is passed over.
    for (int steps = 0; next && !next->IsUsable() && steps < 100; ++steps) next = next->Neighbour(direction).Get();
    if (!next && current->NearestToo) next = Nearest(*current, direction);
    if (next) next->Select();
}

void Selectable::OnPointerEnter(const PointerEvent&) {
    isHovered_ = true;
    ShowState();
}
void Selectable::OnPointerExit(const PointerEvent&) {
    isHovered_ = false;
    ShowState();
}
void Selectable::OnPointerDown(const PointerEvent&) {
    isPressed_ = true;
    ShowState();
}
void Selectable::OnPointerUp(const PointerEvent&) {
    isPressed_ = false;
    ShowState();
}

void Selectable::OnDisable() {
    isHovered_ = isPressed_ = false;
    if (current != this) return;
    const Ref<Selectable> next = wished;
    SelectNone();
    if (!wished) wished = next ? next : std::exchange(behind, {});
}

void Selectable::ShowState() {
    if (!IsRunning()) return;
    if (Focus) Focus->SetActive(IsSelected() && usesKeys);
    const bool isUsable = IsUsable();
    const auto [name, color] = !isUsable      ? std::pair("Disabled", Colors.Disabled)
                               : isPressed_   ? std::pair("Pressed", Colors.Pressed)
                               : IsSelected() ? std::pair("Selected", Colors.Selected)
                               : isHovered_   ? std::pair("Highlighted", Colors.Highlighted)
                                              : std::pair("Normal", Colors.Normal);
    if (std::exchange(shown_, name) == name) return;
    Graphic* const picture = Target ? Target.Get() : Object().Get<Graphic>();
    if (picture) {
        // Other code may have given the picture a new colour meanwhile.
        if (shownColor_ != *picture->Color) ownColor_ = *picture->Color;
        shownColor_ = ownColor_ * color;
        picture->Color = *shownColor_;
    }
    if (Animator) Animator->SetTrigger(name);
}

// ---- Button

void Button::OnPointerDown(const PointerEvent& event) {
    constexpr double patience = 1;
    Selectable::OnPointerDown(event);
    early = IsPatient && !IsUsable() ? this : nullptr;
    earlyUntil = Time::Real() + patience;
}

void Button::Click() {
    if (!IsUsable()) return;
    const Ref<Button> self = this;
    OnClick();
    if (self) Clicked.Notify();
}

bool Button::GoBack() {
    Button* last = nullptr;
    for (Selectable* const control : ControlsInReach()) {
        auto* const button = dynamic_cast<Button*>(control);
        if (!button || !button->IsWayBack || button->IsArriving()) continue;
        // The topmost canvas comes first, but on each of them what opened last comes last.
        if (last && Canvas::Of(last->Object()) != Canvas::Of(button->Object())) break;
        last = button;
    }
    if (last) last->Click();
    return last;
}

// ---- Toggle

void Toggle::OnCreate() {
    if (Group) Group->toggles_.push_back(this);
    told_ = IsOn;
    Show();
}

void Toggle::Flip() {
    if (!IsUsable()) return;
    if (*IsOn && Group && !Group->AllowNone) return;
    IsOn = !*IsOn;
}

void Toggle::SetQuietly(bool isOn) {
    if (told_) told_ = isOn;
    IsOn = isOn;
    if (!isOn || !Group) return;
    for (const auto& other : Group->toggles_) {
        if (other && other != this) other->SetQuietly(false);
    }
}

void Toggle::OnFieldChange() {
    Selectable::OnFieldChange();
    if (!told_) return;
    Show();
    if (std::exchange(told_, *IsOn) == *IsOn) return;
    if (*IsOn && Group) {
        for (const auto& other : std::vector(Group->toggles_)) {
            if (other && other != this) other->IsOn = false;
        }
    }
    OnChange();
    ValueChanged.Notify(*IsOn);
}

void Toggle::Show() {
    if (Mark) Mark->SetActive(*IsOn);
}

Toggle* ToggleGroup::Active() const {
    const auto found =
        std::find_if(toggles_.begin(), toggles_.end(), [](auto& toggle) { return toggle && *toggle->IsOn; });
    return found == toggles_.end() ? nullptr : found->Get();
}

// ---- Slider

float Slider::Limit(float value) const {
    if (WholeNumbers) value = std::round(value);
    return std::max<float>(Least, std::min<float>(value, Most));
}

void Slider::OnFieldChange() {
    Selectable::OnFieldChange();
    if (!told_) return;
    Value.SetQuietly(Limit(Value));
    if (*told_ == *Value) return Show();
    Show();
    ValueChanged.Notify(*Value);
}

void Slider::SetQuietly(float value) {
    Value.SetQuietly(Limit(value));
    Show();
}

void Slider::Show() {
    told_ = *Value;
    const float range = *Most - *Least, part = range > 0 ? (*Value - *Least) / range : 0;
    if (Fill) Fill->Anchor = Anchors{Fill->Anchor->Min, {part, Fill->Anchor->Max.Y}};
    if (Handle) Handle->Anchor = Anchors{{part, Handle->Anchor->Min.Y}, {part, Handle->Anchor->Max.Y}};
}

bool Slider::OnArrow(Direction direction) {
    if (direction != Direction::Left && direction != Direction::Right) return false;
    const float step = WholeNumbers ? 1 : (*Most - *Least) / 20;
    Value = *Value + (direction == Direction::Right ? step : -step);
    return true;
}

void Slider::Follow(const PointerEvent& event) {
    Element* const track = Handle && Handle->ParentElement() ? Handle->ParentElement() : Element::On(Object());
    if (!IsUsable() || !track || track->Width() <= 0) return;
    const Rect rect = track->LocalRect();
    const Vec2 local = track->Object().ToWorld().Inverse() * event.Position;
    Value = *Least + (*Most - *Least) * std::clamp((local.X - rect.Min.X) / rect.Width(), 0.0f, 1.0f);
}

void Slider::OnPointerDown(const PointerEvent& event) {
    Selectable::OnPointerDown(event);
    Follow(event);
}
void Slider::OnDrag(const PointerEvent& event) { Follow(event); }

}  // namespace engine
