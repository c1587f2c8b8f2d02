/*
 * Links controls by writing their explicit neighbours, for single controls, lines and grids. A
 * line links its members once, on construction, and SetNavigation then adds the ways out. A grid
 * stores its ways out and writes all links anew from them, because its column count can change
 * with the screen. Groups follow the selection of their members by subscription; a link made to a
 * group's control earlier stays with that control.
 */
#include "framework/ui/navigation/NavItem.h"

#include <algorithm>

#include "engine/core/Screen.h"

namespace game {
namespace {

using Control = INavItem::Control;

/** Where ways lead, by Direction. */
using Ways = std::array<Control, 4>;

void SetWay(engine::Selectable& from, Direction direction, const Ways& ways, bool nullOverridesPrevConfig) {
    const Control& to = ways[static_cast<int>(direction)];
    if (to || nullOverridesPrevConfig) from.Neighbour(direction) = to;
}

}  // namespace

void SelectableNavItem::SetNavigation(Control left, Control right, Control up, Control down,
                                      bool nullOverridesPrevConfig) {
    // The order has to match the values of Direction, by which SetWay picks from the array.
    const Ways ways{left, right, up, down};
    selectable_->ExplicitNavigation = true;
    for (const auto direction : {Direction::Left, Direction::Right, Direction::Up, Direction::Down}) {
        SetWay(*selectable_, direction, ways, nullOverridesPrevConfig);
    }
}

// ---- GroupNavItem

GroupNavItem::GroupNavItem(std::vector<Control> selectables, int lastSelectedIndex)
    : selectables_(std::move(selectables)), lastSelected_(selectables_.at(lastSelectedIndex)) {
    // An index out of range has thrown by now, so there is at least one control, which `front` and
    // `back` rely on.
    for (const Control& member : selectables_) {
        member->ExplicitNavigation = true;
        selecting_ += member->OnSelected.Subscribe([this, member] { lastSelected_ = member; });
    }
}

int GroupNavItem::SelectableIndex() const {
    // `lastSelected_` is taken from this row, so the search finds it. When it is empty, the search
    // may stop at another empty entry, hence the test before the position is used.
    const auto found = std::find(selectables_.begin(), selectables_.end(), lastSelected_);
    return lastSelected_ ? static_cast<int>(found - selectables_.begin()) : -1;
}

void GroupNavItem::LeaveToNearest() {
    for (const Control& member : selectables_) member->NearestToo = true;
}

// ---- LineNavItem

LineNavItem::LineNavItem(std::vector<Control> selectables, int lastSelectedIndex, Axis along, Axis across)
    : GroupNavItem(std::move(selectables), lastSelectedIndex), along_(along), across_(across) {
    // The outer neighbours of both ends stay as they were until SetNavigation, while the ways
    // across are emptied for all members.
    for (size_t i = 0; i < selectables_.size(); ++i) {
        engine::Selectable& member = *selectables_[i];
        if (i > 0) member.Neighbour(along_.Back) = selectables_[i - 1];
        if (i + 1 < selectables_.size()) member.Neighbour(along_.Forth) = selectables_[i + 1];
        member.Neighbour(across_.Back) = member.Neighbour(across_.Forth) = {};
    }
}

void LineNavItem::SetNavigation(Control left, Control right, Control up, Control down, bool nullOverridesPrevConfig) {
    const Ways ways{left, right, up, down};
    // All members share the ways across, but only the ends lead out along the line: in a
    // horizontal group of three, `up` is set on all three, `left` on the first alone.
    for (const Control& member : selectables_) {
        SetWay(*member, across_.Back, ways, nullOverridesPrevConfig);
        SetWay(*member, across_.Forth, ways, nullOverridesPrevConfig);
    }
    SetWay(*selectables_.front(), along_.Back, ways, nullOverridesPrevConfig);
    SetWay(*selectables_.back(), along_.Forth, ways, nullOverridesPrevConfig);
}

// ---- GridNavItem

GridNavItem::GridNavItem(std::vector<Control> selectables, Ref<Grid> gridLayout, int lastSelectedIndex,
                         bool leadsToShortRow)
    : GroupNavItem(std::move(selectables), lastSelectedIndex),
      gridLayout_(std::move(gridLayout)),
      leadsToShortRow_(leadsToShortRow) {
    // `outside_` is still empty, so no way leads out of the grid until SetNavigation.
    Link();
    resizing_ = Screen::Changed().Subscribe([this] { Link(); });
}

void GridNavItem::SetNavigation(Control left, Control right, Control up, Control down, bool nullOverridesPrevConfig) {
    // Kept in a field, since Link needs the ways out again when the screen changes.
    if (nullOverridesPrevConfig) outside_ = {left, right, up, down};
    outside_[static_cast<int>(Direction::Up)] = up;
    Link();
}

void GridNavItem::Link() {
    if (!gridLayout_) return;
    // The grid may have been made just now, so that nobody has given it its width yet.
    Element* root = Element::On(gridLayout_->Object());
    while (Element* const above = root->ParentElement()) root = above;
    // Has to come before ColumnCount is read, so that the columns fit the new width.
    Layout::RebuildNow(*root);

    const int count = static_cast<int>(selectables_.size()), columns = gridLayout_->ColumnCount();
    for (int i = 0; i < count; ++i) {
        if (!selectables_[i]) continue;
        // `neighbour` may be no valid index, such as -1 for the first control; it is used only
        // when `isInside` holds.
        const auto link = [&](Direction direction, bool isInside, int neighbour) {
            selectables_[i]->Neighbour(direction) =
                isInside ? selectables_[neighbour] : outside_[static_cast<int>(direction)];
        };
        const int column = i % columns;
        link(Direction::Left, column > 0, i - 1);
        link(Direction::Right, column + 1 < columns && i + 1 < count, i + 1);
        link(Direction::Up, i >= columns, i - columns);
        // Seven controls in three columns leave index 6 alone in the last line. Down from 4 would
        // be 7; since 4 / 3 = 1 is less than 6 / 3 = 2, `leadsToShortRow_` leads to min(7, 6) = 6.
        // Without it, the way down from 4 leaves the grid.
        const bool isAboveShortRow = leadsToShortRow_ && i / columns < (count - 1) / columns;
        link(Direction::Down, i + columns < count || isAboveShortRow, std::min(i + columns, count - 1));
    }
}

}  // namespace game
