#pragma once

#include "engine/core/Geometry.h"
#include "engine/scene/Field.h"
#include "engine/scene/Template.h"

namespace engine {

/** Two points of the parent's rectangle, as parts of its size from the bottom left. */
struct Anchors {
    Vec2 Min{0.5f, 0.5f}, Max{0.5f, 0.5f};
    friend bool operator==(const Anchors&, const Anchors&) = default;
};
/** "Center", "Top", "BottomLeft" ..., "Stretch", "StretchTop", "StretchLeft" ...; or [min x, min y, max x, max y]. */
template <>
struct JsonForm<Anchors> {
    static void Read(const json::value& from, Anchors& into);
};

/**
 * A rectangle on a canvas, in canvas units, y up. It keeps its distances to the anchors: `Size` is added to what lies
 * between them, `Position` leads from the anchor point to the pivot. Where its object stands follows from that at once,
 * and moving the object by its own calls changes `Position`.
 */
class Element final : public Component {
  public:
    Field<Anchors> Anchor{this};
    Field<Vec2> Pivot{this, {0.5f, 0.5f}};
    Field<Vec2> Position{this};
    Field<Vec2> Size{this, {100, 100}};
    /** In templates, in place of Position and Size: distances from the anchors [left, bottom, right, top]. */
    Field<std::vector<float>> Margins{this};
    /** Added to Position by relative motions, so that they go on while layout or a turning screen moves the element. */
    Field<Vec2> Offset{this};

    /** Null when the object has none. */
    static Element* On(const SceneObject& object);

    /** Relative to the pivot, that is to where the object stands. */
    Rect LocalRect() const;
    float Width() const { return size_.X; }
    float Height() const { return size_.Y; }
    /** The size that it had before layout gave it another one. */
    Vec2 OwnSize() const { return ownSize_.value_or(size_); }
    /** Sets `Size` so that the rectangle gets this size, whatever the anchors. */
    void SetSize(Vec2 size);
    /** Corners in canvas space: bottom left, top left, top right, bottom right. */
    std::array<Vec2, 4> Corners() const;
    /** The upright rectangle around it in canvas space. */
    Rect Bounds() const;

    Element* ParentElement() const;

    void OnFieldChange() override { Update(); }
    void OnParentChange() override { Update(); }
    void OnPlaceChange() override;

  private:
    void Update();
    Vec2 AnchorPoint() const;
    Vec2 size_{100, 100};
    Vec2 sizeBefore_{100, 100};
    std::optional<Vec2> ownSize_;
    Vec2 pivot_{0.5f, 0.5f};
    bool hadMargins_ = false;
    bool placing_ = false;
};
BOOST_DESCRIBE_STRUCT(Element, (Component), (Anchor, Pivot, Position, Size, Margins))

}  // namespace engine
