#pragma once

#include "engine/ui/Layout.h"
#include "engine/ui/Selectable.h"
#include "framework/Game.h"

namespace game {

/**
 * One or several controls among which keys and controllers move. Items of a screen are linked to each other:
 *
 *     const auto row = std::make_shared<HorizontalGroupNavItem>(buttons, 0);
 *     row->SetNavigation({}, {}, bar->Selectable(), {}, false);
 *     bar->SetNavigation({}, {}, {}, row->Selectable(), false);
 */
class INavItem {
  public:
    using Control = Ref<engine::Selectable>;

    virtual ~INavItem() = default;
    /** What is selected when one comes here. */
    virtual Control Selectable() const = 0;
    virtual Control LastSelectable() const = 0;
    /**
     * Where one gets from here. None leaves what there was before, or with `nullOverridesPrevConfig` closes the way.
     */
    virtual void SetNavigation(Control left, Control right, Control up, Control down, bool nullOverridesPrevConfig) = 0;
    /** Where no way is set, keys get to the nearest control. */
    virtual void LeaveToNearest() = 0;
    virtual void Select() = 0;
};

class SelectableNavItem : public INavItem {
  public:
    explicit SelectableNavItem(Control selectable) : selectable_(std::move(selectable)) {}

    Control Selectable() const override { return selectable_; }
    Control LastSelectable() const override { return selectable_; }
    void SetNavigation(Control left, Control right, Control up, Control down, bool nullOverridesPrevConfig) override;
    void LeaveToNearest() override { selectable_->NearestToo = true; }
    void Select() override { selectable_->Select(); }

  private:
    const Control selectable_;
};

/** Remembers which of its controls was selected last, and is entered there. */
class GroupNavItem : public INavItem {
  public:
    GroupNavItem(const GroupNavItem&) = delete;

    /** -1 when the control is gone. */
    int SelectableIndex() const;
    Control Selectable() const override { return lastSelected_; }
    Control LastSelectable() const override { return selectables_.back(); }
    void LeaveToNearest() override;
    void Select() override { lastSelected_->Select(); }
    /** As if the control of this index had been selected last. */
    void EnterAt(int index) { lastSelected_ = selectables_.at(index); }

  protected:
    /** Throws std::out_of_range when there is no control of that index. */
    GroupNavItem(std::vector<Control> selectables, int lastSelectedIndex);
    const std::vector<Control> selectables_;

  private:
    Control lastSelected_;
    Connections selecting_;
};

/** Controls one after the other, each linked to those before and after it. */
class LineNavItem : public GroupNavItem {
  public:
    void SetNavigation(Control left, Control right, Control up, Control down, bool nullOverridesPrevConfig) override;

  protected:
    struct Axis {
        Direction Back, Forth;
    };
    LineNavItem(std::vector<Control> selectables, int lastSelectedIndex, Axis along, Axis across);

  private:
    const Axis along_, across_;
};

class HorizontalGroupNavItem : public LineNavItem {
  public:
    HorizontalGroupNavItem(std::vector<Control> selectables, int lastSelectedIndex)
        : LineNavItem(std::move(selectables), lastSelectedIndex, {Direction::Left, Direction::Right},
                      {Direction::Up, Direction::Down}) {}
};

class VerticalGroupNavItem : public LineNavItem {
  public:
    VerticalGroupNavItem(std::vector<Control> selectables, int lastSelectedIndex)
        : LineNavItem(std::move(selectables), lastSelectedIndex, {Direction::Up, Direction::Down},
                      {Direction::Left, Direction::Right}) {}
};

/** The controls in a grid, line by line. It follows when the screen changes its size. */
class GridNavItem : public GroupNavItem {
  public:
    /** With `leadsToShortRow`, a last line that is not full can also be reached from the columns that it has not. */
    GridNavItem(std::vector<Control> selectables, Ref<Grid> gridLayout, int lastSelectedIndex,
                bool leadsToShortRow = false);

    /** The way up from the first line is always replaced, the other three only with `nullOverridesPrevConfig`. */
    void SetNavigation(Control left, Control right, Control up, Control down, bool nullOverridesPrevConfig) override;

  private:
    void Link();

    const Ref<Grid> gridLayout_;
    const bool leadsToShortRow_;
    /** Where one leaves the grid to, by Direction. */
    std::array<Control, 4> outside_;
    Connection resizing_;
};

}  // namespace game
