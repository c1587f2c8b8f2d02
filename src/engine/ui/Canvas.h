#pragma once

#include "engine/core/Event.h"
#include "engine/draw/Drawable.h"
#include "engine/scene/Field.h"
#include "engine/ui/Element.h"

namespace engine {

class Graphic;

/**
 * The surface for all that is not part of the world. Its units are pixels of the reference resolution: the canvas is at
 * least that large in both directions, and larger in the one in which the screen has room to spare. (0, 0) is the
 * bottom left corner.
 *
 * What does not change costs nothing: no layout, no new triangles. A change costs what it touches.
 */
class Canvas : public Drawable, public HierarchyWatcher {
  public:
    Field<Vec2> ReferenceResolution{this, {720, 1280}};

    Canvas();
    ~Canvas();

    /** The one that an object stands on; null when it stands on none. */
    static Canvas* Of(const SceneObject& object);
    /** All that run, the topmost first. */
    static const std::vector<Canvas*>& All();

    /** Screen pixels to a canvas unit. */
    float PixelScale() const { return pixelScale_; }
    Vec2 FromScreen(Vec2 pixels) const { return pixels / pixelScale_; }
    /** What takes a pointer at this place, in canvas units; null when nothing does. */
    Graphic* Hit(Vec2 point);

    /** Since the start, for benchmarks: how many graphics were painted. */
    static int64_t PaintCount();

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override;
    void OnFieldChange() override;
    void OnChange(SceneObject& object, Change change) override;
    void Draw(DrawList& list, const View& view) override;

  private:
    friend class Graphic;
    struct Entry;
    struct Chunk;
    struct Step;
    struct Walk;
    struct Content;
    void Resize();
    void Collect();
    void CollectFrom(SceneObject& object, Walk walk);
    void Paint(Chunk& chunk);

    float pixelScale_ = 1;
    std::unique_ptr<Content> content_;
    bool structureIsStale_ = true;
    bool isStale_ = true;
    Connection resizing_;
};
BOOST_DESCRIBE_STRUCT(Canvas, (Drawable), (ReferenceResolution))

/** Alpha and pointers of all that stands on its object. */
class CanvasGroup : public Component {
  public:
    Field<float> Alpha{this, 1};
    /** Controls below cannot be used. */
    Field<bool> Interactable{this, true};
    /** Controls below take no presses yet, and look as if they did. */
    bool IsArriving = false;
    /** Otherwise pointers go through to what lies behind. */
    Field<bool> BlocksPointer{this, true};

    void OnFieldChange() override;
    void OnEnable() override { OnFieldChange(); }
    void OnDisable() override { OnFieldChange(); }

  private:
    bool forbids_ = false;
};
BOOST_DESCRIBE_STRUCT(CanvasGroup, (Component), (Alpha, Interactable, BlocksPointer))

/** Draws its object, with all on it, after everything of a lower order, and unclipped. */
class DrawOrder : public Component {
  public:
    Field<int> Order{this, 1};
    void OnFieldChange() override;
};
BOOST_DESCRIBE_STRUCT(DrawOrder, (Component), (Order))

/** Shows only what lies in its element's rectangle. */
class RectMask : public Component {
  public:
    void OnEnable() override;
    void OnDisable() override;
};
BOOST_DESCRIBE_STRUCT(RectMask, (Component), ())

/** Shows what stands on its object through the shape of the object's own picture. */
class Mask : public RectMask {};
BOOST_DESCRIBE_STRUCT(Mask, (RectMask), ())

}  // namespace engine
