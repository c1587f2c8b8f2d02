#pragma once

#include "engine/ui/Element.h"

namespace engine {

/** A component that knows how much room its element would like. */
class LayoutSource {
  public:
    virtual ~LayoutSource() = default;
    virtual float PreferredWidth() = 0;
    /** For the width that the element has by then. */
    virtual float PreferredHeight() = 0;
};

/** What an element asks of the layout group that it stands in. Sizes below 0 are left to its content. */
class LayoutItem : public Component {
  public:
    /** The group does not see it. */
    Field<bool> Ignore{this, false};
    Field<Vec2> MinSize{this, {-1, -1}};
    Field<Vec2> PreferredSize{this, {-1, -1}};
    /** Its share of the room that is left over. */
    Field<Vec2> Flexible{this, {0, 0}};

    void OnFieldChange() override;
    void OnEnable() override { OnFieldChange(); }
    void OnDisable() override { OnFieldChange(); }
};
BOOST_DESCRIBE_STRUCT(LayoutItem, (Component), (Ignore, MinSize, PreferredSize, Flexible))

/** Gives its element the size that its content prefers. */
class SizeToContent : public Component {
  public:
    Field<bool> Horizontal{this, false};
    Field<bool> Vertical{this, true};
    /** 0 for none. */
    Field<Vec2> Largest{this};

    void OnFieldChange() override;
    void OnEnable() override { OnFieldChange(); }
    void OnDisable() override { OnFieldChange(); }
    void OnParentChange() override { OnFieldChange(); }
};
BOOST_DESCRIBE_STRUCT(SizeToContent, (Component), (Horizontal, Vertical, Largest))

enum class Alignment { TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight };
BOOST_DESCRIBE_ENUM(Alignment, TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight)

struct Padding {
    float Left = 0, Top = 0, Right = 0, Bottom = 0;
    friend bool operator==(const Padding&, const Padding&) = default;
};
/** One number for all, [horizontal, vertical] or [left, top, right, bottom]. */
template <>
struct JsonForm<Padding> {
    static void Read(const json::value& from, Padding& into);
};

/** Places the active children of its element, in their order. Switched off, it leaves them where they are. */
class LayoutGroup : public Component, public LayoutSource {
  public:
    Field<engine::Padding> Padding{this};
    Field<Alignment> Align{this, Alignment::TopLeft};

    void OnFieldChange() override;
    void OnChildrenChange() override;
    void OnEnable() override { OnFieldChange(); }
    void OnDisable() override { OnFieldChange(); }
    void OnParentChange() override { OnFieldChange(); }

    /** Widths first, for the whole tree, then heights. */
    virtual void ArrangeWidths() = 0;
    virtual void ArrangeHeights() = 0;
    /** Whether this group gives the children their sizes along axis 0 or 1. */
    virtual bool GivesSize(int axis) const = 0;

  protected:
    std::vector<Element*> Items() const;
    /** `offset` from the inner left or top edge. */
    void PlaceX(Element& item, float offset, float width) const;
    void PlaceY(Element& item, float offset, float height) const;
    Vec2 Inner() const;
    /** The alignment as a number: 0 is left or top, 0.5 the middle, 1 right or bottom. */
    Vec2 AlignPart() const;
};
BOOST_DESCRIBE_STRUCT(LayoutGroup, (Component), (Padding, Align))

/** Places the children one after the other. */
class LineLayout : public LayoutGroup {
  public:
    Field<float> Spacing{this, 0};
    /** Gives the children their preferred size, and what is left over to the flexible ones; else they keep theirs. */
    Field<bool> FitWidth{this, true};
    Field<bool> FitHeight{this, true};
    /** All children share what is left over. */
    Field<bool> FillWidth{this, false};
    Field<bool> FillHeight{this, false};

    float PreferredWidth() override { return Preferred(0); }
    float PreferredHeight() override { return Preferred(1); }
    void ArrangeWidths() override { Arrange(0); }
    void ArrangeHeights() override { Arrange(1); }
    bool GivesSize(int axis) const override { return axis == 0 ? FitWidth : FitHeight; }

  protected:
    explicit LineLayout(int along) : along_(along) {}

  private:
    float SizeOf(const Element& item, int axis) const;
    float Preferred(int axis);
    void Arrange(int axis);
    const int along_;
};
BOOST_DESCRIBE_STRUCT(LineLayout, (LayoutGroup), (Spacing, FitWidth, FitHeight, FillWidth, FillHeight))

class Row : public LineLayout {
  public:
    Row() : LineLayout(0) {}
};
BOOST_DESCRIBE_STRUCT(Row, (LineLayout), ())
class Column : public LineLayout {
  public:
    Column() : LineLayout(1) {}
};
BOOST_DESCRIBE_STRUCT(Column, (LineLayout), ())

/** Places the children in cells of one size, line by line. */
class Grid : public LayoutGroup {
  public:
    Field<Vec2> CellSize{this, {100, 100}};
    Field<Vec2> Spacing{this};
    /** 0: as many as the width holds. */
    Field<int> Columns{this, 0};

    int ColumnCount() const;
    float PreferredWidth() override;
    float PreferredHeight() override;
    void ArrangeWidths() override;
    void ArrangeHeights() override;
    bool GivesSize(int) const override { return true; }
};
BOOST_DESCRIBE_STRUCT(Grid, (LayoutGroup), (CellSize, Spacing, Columns))

/** Places elements anew when their content has changed. */
class Layout {
  public:
    /** Places the element now, so that sizes can be read at once; else that happens before drawing. */
    static void RebuildNow(Element& element);
    /** Places everything whose content has changed. */
    static void RebuildChanged();
    /** Whether it is layout that sets places and sizes right now. */
    static bool IsPlacing();
    /** The content of `element` would like another size. */
    static void ContentChanged(SceneObject& object);
    static void SizeChanged(Element& element);

    /** The size that the element would like along axis 0 or 1. */
    static float Preferred(const Element& element, int axis);

    /** How many elements were placed by layout since the start. */
    static int64_t PlacedCount();
};

}  // namespace engine
