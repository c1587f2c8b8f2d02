#include "engine/ui/Element.h"

#include "engine/ui/Layout.h"

namespace engine {

REGISTER_COMPONENT(Element)

void JsonForm<Anchors>::Read(const json::value& from, Anchors& into) {
    if (!from.is_string()) {
        const auto parts = FromJson<std::vector<float>>(from);
        if (parts.size() != 4) detail::FailJson("anchors: a name or four numbers", from);
        into = {{parts[0], parts[1]}, {parts[2], parts[3]}};
        return;
    }
    std::string_view name = from.get_string();
    const auto take = [&name](std::string_view word) {
        if (!name.starts_with(word)) return false;
        name.remove_prefix(word.size());
        return true;
    };
    const bool stretch = take("Stretch");
    into = stretch ? Anchors{{0, 0}, {1, 1}} : Anchors();
    if (take("Top")) into.Min.Y = into.Max.Y = 1;
    if (take("Bottom")) into.Min.Y = into.Max.Y = 0;
    if (take("Middle")) into.Min.Y = into.Max.Y = 0.5f;
    if (take("Left")) into.Min.X = into.Max.X = 0;
    if (take("Right")) into.Min.X = into.Max.X = 1;
    if (take("Center")) into.Min.X = into.Max.X = 0.5f;
    if (!name.empty()) detail::FailJson("anchors: a name or four numbers", from);
}

Element* Element::On(const SceneObject& object) {
    static const ComponentType* const type = &ComponentType::Of<Element>();
    for (const auto& component : object.Components()) {
        if (&component->Type() == type) return static_cast<Element*>(component.get());
    }
    return nullptr;
}

Element* Element::ParentElement() const {
    const SceneObject* const parent = Object().Parent();
    return parent ? On(*parent) : nullptr;
}

Rect Element::LocalRect() const {
    const Vec2 min = -(*Pivot * size_);
    return {min, min + size_};
}

Vec2 Element::AnchorPoint() const {
    const Element* const parent = ParentElement();
    if (!parent) return {};
    const Rect rect = parent->LocalRect();
    return rect.Min + rect.Size() * (Anchor->Min + (Anchor->Max - Anchor->Min) * *Pivot);
}

void Element::Update() {
    const Element* const parent = ParentElement();
    const Vec2 between = parent ? parent->size_ * (Anchor->Max - Anchor->Min) : Vec2();
    const Vec2 pivotChange = *Pivot - std::exchange(pivot_, *Pivot);
    if (Margins->size() == 4) {
        const auto& margins = *Margins;
        const Vec2 low{margins[0], margins[1]}, high{margins[2], margins[3]};
        Size.SetQuietly(-(low + high));
        Position.SetQuietly(low + (*Size) * *Pivot);
        Margins.SetQuietly({});
        hadMargins_ = true;
    } else if (hadMargins_ && !IsRunning()) {
        // A template may name the pivot after the margins.
        Position.SetQuietly(*Position + *Size * pivotChange);
    }
    if (*Size != std::exchange(sizeBefore_, *Size)) {
        ownSize_ = Layout::IsPlacing() ? std::optional(OwnSize()) : std::nullopt;
    }
    const Vec2 size = between + *Size;
    const bool grew = size != size_;
    size_ = size;
    placing_ = true;
    Object().SetLocalPosition({AnchorPoint() + *Position + *Offset, Object().LocalPosition().Z});
    placing_ = false;
    if (!grew) return;
    for (const auto& child : Object().Children()) {
        if (Element* const element = On(*child)) element->Update();
    }
    Layout::SizeChanged(*this);
}

void Element::OnPlaceChange() {
    if (!placing_) Position.SetQuietly(Object().LocalPosition().XY() - AnchorPoint() - *Offset);
}

void Element::SetSize(Vec2 size) { Size = *Size + size - size_; }

std::array<Vec2, 4> Element::Corners() const {
    const Rect rect = LocalRect();
    const Affine& place = Object().ToWorld();
    return {place * rect.Min, place * Vec2(rect.Min.X, rect.Max.Y), place * rect.Max,
            place * Vec2(rect.Max.X, rect.Min.Y)};
}

Rect Element::Bounds() const {
    const auto corners = Corners();
    Rect bounds{corners[0], corners[0]};
    for (const Vec2 corner : corners) {
        bounds.Min = {std::min(bounds.Min.X, corner.X), std::min(bounds.Min.Y, corner.Y)};
        bounds.Max = {std::max(bounds.Max.X, corner.X), std::max(bounds.Max.Y, corner.Y)};
    }
    return bounds;
}

}  // namespace engine
