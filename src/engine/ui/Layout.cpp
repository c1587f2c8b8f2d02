/*
 * Sizes and places elements from what they contain. Changes arrive at ContentChanged, which queues
 * the topmost element that depends on them; the queue is worked off in the Layout frame phase, or
 * RebuildNow places one element at once. A rebuild walks down the tree twice, widths before
 * heights, because a preferred height may depend on the width. At each element it fits the size,
 * lets the group arrange the children and then visits those. Preferred sizes flow the other way,
 * from the children up through Layout::Preferred.
 */
#include "engine/ui/Layout.h"

#include <numeric>

#include "engine/scene/Engine.h"

namespace engine {

REGISTER_COMPONENT(LayoutItem)
REGISTER_COMPONENT(SizeToContent)
REGISTER_COMPONENT(Row)
REGISTER_COMPONENT(Column)
REGISTER_COMPONENT(Grid)

namespace {

float& At(Vec2& v, int axis) { return axis == 0 ? v.X : v.Y; }
float At(const Vec2& v, int axis) { return axis == 0 ? v.X : v.Y; }

std::vector<Ref<Element>> stale;
// While this is set ContentChanged returns at once; otherwise the sizes that layout itself sets
// could queue the tree again and again.
bool isPlacing = false;
int64_t placedCount = 0;

LayoutGroup* GroupOn(const SceneObject& object) {
    for (const auto& component : object.Components()) {
        auto* const group = dynamic_cast<LayoutGroup*>(component.get());
        if (group && group->IsEnabled()) return group;
    }
    return nullptr;
}

bool TakesSizeFromContent(const SceneObject& object) {
    const auto* const fitter = object.Get<SizeToContent>();
    return fitter && fitter->IsEnabled();
}

/** The object's SizeToContent, if that gives it its size along this axis. */
const SizeToContent* FitterOn(const SceneObject& object, int axis) {
    const auto* const fitter = object.Get<SizeToContent>();
    return fitter && fitter->IsEnabled() && (axis == 0 ? fitter->Horizontal : fitter->Vertical) ? fitter : nullptr;
}

/** The object's LayoutItem, if it is on. */
const LayoutItem* ItemOf(const SceneObject& object) {
    const auto* const item = object.Get<LayoutItem>();
    return item && item->IsEnabled() ? item : nullptr;
}

bool IsIgnored(const SceneObject& object) {
    const auto* const item = ItemOf(object);
    return item && item->Ignore;
}

// `hasSize` means that the parent's group has already set this element's size along the axis;
// fitting it to its content again would undo what the group shared out.
void Place(Element& element, int axis, bool hasSize = false) {
    ++placedCount;
    SceneObject& object = element.Object();
    if (!hasSize && FitterOn(object, axis)) {
        Vec2 size{element.Width(), element.Height()};
        At(size, axis) = Layout::Preferred(element, axis);
        element.SetSize(size);
    }
    // The group comes before the children because each child arranges its own content within the
    // size it gets here.
    LayoutGroup* const group = GroupOn(object);
    if (group) axis == 0 ? group->ArrangeWidths() : group->ArrangeHeights();
    for (const auto& child : object.Children()) {
        Element* const below = child->IsActiveSelf() ? Element::On(*child) : nullptr;
        if (below) Place(*below, axis, group && group->GivesSize(axis) && !IsIgnored(*child));
    }
}

void Rebuild(Element& element) {
    // The earlier value is put back, not false, so that a rebuild inside another does not clear
    // the flag for the outer one.
    const bool outer = std::exchange(isPlacing, true);
    Place(element, 0);
    Place(element, 1);
    isPlacing = outer;
    std::erase(stale, Ref(&element));
}

/** The topmost element, from the object upwards, whose size or place depends on what is in it. */
Element* TopAbove(const SceneObject& object) {
    const SceneObject* top = nullptr;
    // For a label in a Row in a Column in a plain panel this gives the Column: the plain label is
    // let pass as the starting point, and the plain panel ends the climb.
    for (const SceneObject* above = &object; above; above = above->Parent()) {
        const bool depends = GroupOn(*above) || TakesSizeFromContent(*above);
        if (!depends && above != &object) break;
        if (depends) top = above;
    }
    return top ? Element::On(*top) : nullptr;
}

const FrameStep step(FramePhase::Layout, Layout::RebuildChanged);

}  // namespace

// ---- Layout

void Layout::RebuildNow(Element& element) {
    const Vec2 before{element.Width(), element.Height()};
    Rebuild(element);
    SceneObject* const parent = element.Object().Parent();
    if (parent && before != Vec2(element.Width(), element.Height())) ContentChanged(*parent);
}

void Layout::RebuildChanged() {
    while (!stale.empty()) {
        // Rebuild erases from `stale`, so the loop runs over a list taken out of it. Entries that
        // are gone or inactive are dropped, not kept for later.
        for (const auto& element : std::exchange(stale, {})) {
            if (!element || !element->Object().IsActive()) continue;
            // The element may have come under another parent since.
            Element* const top = TopAbove(element->Object());
            Rebuild(top ? *top : *element);
        }
    }
}

bool Layout::IsPlacing() { return isPlacing; }

void Layout::ContentChanged(SceneObject& object) {
    if (isPlacing) return;
    Element* const element = TopAbove(object);
    if (element && std::find(stale.begin(), stale.end(), Ref(element)) == stale.end()) stale.push_back(element);
}

void Layout::SizeChanged(Element& element) { ContentChanged(element.Object()); }

// An item's PreferredSize of 0 or more wins; otherwise the largest wish of the enabled sources
// counts, and without one the element's own size. MinSize then raises the result and Largest caps
// it last: content of 80 with MinSize 100 and Largest 90 gives 90.
float Layout::Preferred(const Element& element, int axis) {
    const SceneObject& object = element.Object();
    const auto* const item = ItemOf(object);
    float preferred = item ? At(*item->PreferredSize, axis) : -1;
    if (preferred < 0) {
        for (LayoutSource* const source : object.GetAll<LayoutSource>()) {
            if (!dynamic_cast<const Component&>(*source).IsEnabled()) continue;
            preferred = std::max(preferred, axis == 0 ? source->PreferredWidth() : source->PreferredHeight());
        }
    }
    if (preferred < 0) preferred = At(element.OwnSize(), axis);
    if (item) preferred = std::max(preferred, At(*item->MinSize, axis));
    const auto* const fitter = FitterOn(object, axis);
    const float largest = fitter ? At(*fitter->Largest, axis) : 0;
    return largest > 0 ? std::min(preferred, largest) : preferred;
}

int64_t Layout::PlacedCount() { return placedCount; }

void LayoutItem::OnFieldChange() { Layout::ContentChanged(Object()); }
void SizeToContent::OnFieldChange() { Layout::ContentChanged(Object()); }

// ---- LayoutGroup

void JsonForm<Padding>::Read(const json::value& from, Padding& into) {
    const auto parts = from.is_number() ? std::vector(4, FromJson<float>(from)) : FromJson<std::vector<float>>(from);
    if (parts.size() == 2) {
        into = {parts[0], parts[1], parts[0], parts[1]};
    } else if (parts.size() == 4) {
        into = {parts[0], parts[1], parts[2], parts[3]};
    } else {
        detail::FailJson("1, 2 or 4 numbers", from);
    }
}

void LayoutGroup::OnFieldChange() { Layout::ContentChanged(Object()); }
void LayoutGroup::OnChildrenChange() { Layout::ContentChanged(Object()); }

// Ignored children take neither room nor spacing here, yet Place still visits them and lets them
// fit themselves.
std::vector<Element*> LayoutGroup::Items() const {
    std::vector<Element*> items;
    for (const auto& child : Object().Children()) {
        Element* const element = child->IsActiveSelf() ? Element::On(*child) : nullptr;
        if (element && !IsIgnored(*child)) items.push_back(element);
    }
    return items;
}

Vec2 LayoutGroup::Inner() const {
    const Element& element = *Element::On(Object());
    return {element.Width() - Padding->Left - Padding->Right, element.Height() - Padding->Top - Padding->Bottom};
}

Vec2 LayoutGroup::AlignPart() const {
    // Relies on Alignment listing three rows of three: Right is 5, so 5 % 3 = 2 gives X = 1 and 5
    // / 3 = 1 gives Y = 0.5.
    const int place = static_cast<int>(*Align);
    return {static_cast<float>(place % 3) / 2, static_cast<float>(place / 3) / 2};
}

void LayoutGroup::PlaceX(Element& item, float offset, float width) const {
    Anchors anchors = item.Anchor;
    anchors.Min.X = anchors.Max.X = 0;
    item.Anchor = anchors;
    item.Size = {width, item.Size->Y};
    item.Position = {Padding->Left + offset + width * item.Pivot->X, item.Position->Y};
}

// Y runs upwards from the top anchor, so going down is negative: padding 10, offset 20, height 40
// and pivot 0.5 give -50.
void LayoutGroup::PlaceY(Element& item, float offset, float height) const {
    Anchors anchors = item.Anchor;
    anchors.Min.Y = anchors.Max.Y = 1;
    item.Anchor = anchors;
    item.Size = {item.Size->X, height};
    item.Position = {item.Position->X, -(Padding->Top + offset + height * (1 - item.Pivot->Y))};
}

// ---- LineLayout

float LineLayout::SizeOf(const Element& item, int axis) const {
    // A child that fits its content gets its new size only when Place reaches it, after the group
    // has arranged, so its current size could be out of date here.
    if (GivesSize(axis) || FitterOn(item.Object(), axis)) return Layout::Preferred(item, axis);
    return axis == 0 ? item.Width() : item.Height();
}

float LineLayout::Preferred(int axis) {
    const float padding = axis == 0 ? Padding->Left + Padding->Right : Padding->Top + Padding->Bottom;
    float sum = 0, largest = 0;
    const auto items = Items();
    for (const Element* const item : items) {
        const float size = SizeOf(*item, axis);
        sum += size;
        largest = std::max(largest, size);
    }
    if (axis != along_) return padding + largest;
    return padding + sum + *Spacing * std::max(0, static_cast<int>(items.size()) - 1);
}

void LineLayout::Arrange(int axis) {
    const auto items = Items();
    const bool fit = GivesSize(axis), fill = axis == 0 ? FillWidth : FillHeight;
    const float room = At(Inner(), axis), align = At(AlignPart(), axis);
    // Weight for leftover room. A child that fits its content never grows; Fill gives the others
    // at least 1.
    const auto share = [&](const Element& element) {
        if (FitterOn(element.Object(), axis)) return 0.0f;
        const auto* const item = ItemOf(element.Object());
        return std::max(item ? At(*item->Flexible, axis) : 0, fill ? 1.0f : 0.0f);
    };
    const auto place = [&](Element& item, float offset, float size) {
        axis == 0 ? PlaceX(item, offset, size) : PlaceY(item, offset, size);
    };
    std::vector<float> sizes;
    for (const Element* const item : items) sizes.push_back(SizeOf(*item, axis));

    if (axis != along_) {
        for (size_t i = 0; i < items.size(); ++i) {
            if (fit) sizes[i] = share(*items[i]) > 0 ? room : std::min(sizes[i], room);
            place(*items[i], (room - sizes[i]) * align, sizes[i]);
        }
        return;
    }

    const float gaps = *Spacing * std::max(0, static_cast<int>(items.size()) - 1);
    float left = room - gaps - std::accumulate(sizes.begin(), sizes.end(), 0.0f);
    // Room 300, Spacing 10 and sizes 100 and 50 leave 140; shares of 1 and 3 add 35 and 105.
    // Without shares the rest stays in `left` and the alignment shifts the whole line.
    if (fit && left > 0) {
        float shares = 0;
        for (const Element* const item : items) shares += share(*item);
        for (size_t i = 0; shares > 0 && i < items.size(); ++i) sizes[i] += left * share(*items[i]) / shares;
        if (shares > 0) left = 0;
    } else if (fit && left < 0) {
        // Children shrink towards their smallest sizes, in proportion; those that fit their content do so last.
        for (const bool allGive : {false, true}) {
            std::vector<float> spare;
            for (size_t i = 0; i < items.size(); ++i) {
                const auto* const item = ItemOf(items[i]->Object());
                const float least = item ? std::max(0.0f, At(*item->MinSize, axis)) : 0;
                spare.push_back(allGive || !FitterOn(items[i]->Object(), axis) ? std::max(0.0f, sizes[i] - least) : 0);
            }
            const float all = std::accumulate(spare.begin(), spare.end(), 0.0f), given = std::min(-left, all);
            for (size_t i = 0; all > 0 && i < items.size(); ++i) sizes[i] -= given * spare[i] / all;
            left += given;
        }
        // What the smallest sizes do not allow runs over the far end; a negative rest would also
        // push an aligned line out before the inner edge.
        left = 0;
    }
    float offset = left * align;
    for (size_t i = 0; i < items.size(); ++i) {
        place(*items[i], offset, sizes[i]);
        offset += sizes[i] + *Spacing;
    }
}

// ---- Grid

int Grid::ColumnCount() const {
    if (*Columns > 0) return *Columns;
    // n cells need n - 1 gaps, so one more gap is added before dividing: width 320, cell 100 and
    // gap 10 give 330 / 110 = 3. The 0.01 keeps an exact fit from losing a column to rounding.
    return std::max(1, static_cast<int>((Inner().X + Spacing->X + 0.01f) / (CellSize->X + Spacing->X)));
}

float Grid::PreferredWidth() {
    // ColumnCount would read the current width, which is what is being asked for, so without a
    // fixed number all children count as one line.
    const int count = *Columns > 0 ? *Columns : static_cast<int>(Items().size());
    return Padding->Left + Padding->Right + std::max(0.0f, count * (CellSize->X + Spacing->X) - Spacing->X);
}

float Grid::PreferredHeight() {
    // Rounds up: 7 children in 3 columns make (7 + 2) / 3 = 3 lines. With Columns at 0 the count
    // reads the width, so that must be set before.
    const int columns = ColumnCount(), lines = (static_cast<int>(Items().size()) + columns - 1) / columns;
    return Padding->Top + Padding->Bottom + std::max(0.0f, lines * (CellSize->Y + Spacing->Y) - Spacing->Y);
}

void Grid::ArrangeWidths() {
    const auto items = Items();
    const int count = static_cast<int>(items.size()), columns = ColumnCount();
    for (int i = 0; i < count; ++i) {
        // The last line is aligned by itself.
        const int inLine = std::min(columns, count - i / columns * columns);
        const float left = Inner().X - (inLine * (CellSize->X + Spacing->X) - Spacing->X);
        PlaceX(*items[i], left * AlignPart().X + (i % columns) * (CellSize->X + Spacing->X), CellSize->X);
    }
}

void Grid::ArrangeHeights() {
    const auto items = Items();
    const int columns = ColumnCount();
    // Heights are aligned as one block: what the lines leave free shifts all of them alike.
    const float left = Inner().Y - (PreferredHeight() - Padding->Top - Padding->Bottom);
    for (size_t i = 0; i < items.size(); ++i) {
        PlaceY(*items[i], left * AlignPart().Y + (i / columns) * (CellSize->Y + Spacing->Y), CellSize->Y);
    }
}

}  // namespace engine
