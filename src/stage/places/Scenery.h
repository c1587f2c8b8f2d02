#pragma once

#include <functional>

#include "engine/draw/SpriteRenderer.h"
#include "engine/ui/Graphic.h"
#include "framework/Game.h"
#include "stage/Location.h"

namespace game {

/** Draws what moves in the picture of a place: lights or trees behind its windows, and its lamps. */
class SceneryPainter {
  public:
    using AddTriangles =
        std::function<void(const Texture&, bool glows, std::span<const Vertex>, std::span<const uint16_t>)>;
    /** `fromDrawing` takes the pixels of the place's drawing, counted from its top left corner, to where it is seen. */
    SceneryPainter(const PlaceMotion& motion, const Affine& fromDrawing, float alpha, AddTriangles add)
        : motion_(motion), fromDrawing_(fromDrawing), alpha_(alpha), add_(std::move(add)) {}

    void Paint() const;
    /**
     * How far a moving carriage leans at the moment, from -1 to 1. Always 0 in places without anything passing outside.
     */
    static float Sway(const PlaceMotion& motion);

  private:
    Vec2 At(float wall, float height, float away) const;
    void PaintPassing(const Passing& passing, int row) const;
    void PaintThrough(const Opening& opening, const Passing& passing, const Rect& area, Color32 color) const;
    void PaintLamp(const Vec3& lamp, Vec2 moved, float strength) const;
    void PaintSprite(const std::string& name, Vec2 place, Vec2 size, Color color, bool glows) const;

    const PlaceMotion& motion_;
    const Affine fromDrawing_;
    const float alpha_;
    const AddTriangles add_;
};

/** Paints the moving things of a place on the stage. */
class Scenery : public Drawable {
  public:
    /** Shows the place's picture. The things are as transparent as it is. */
    Ref<SpriteRenderer> spriteRenderer;

    void Setup(std::shared_ptr<const Location> location) { location_ = std::move(location); }
    float Sway() const { return location_ ? SceneryPainter::Sway(location_->Motion) : 0; }
    void Draw(DrawList& list, const View& view) override;

  private:
    std::shared_ptr<const Location> location_;
};
BOOST_DESCRIBE_STRUCT(Scenery, (Drawable), (spriteRenderer))

/** Paints the moving things of a place on a canvas, over an image that its picture covers. */
class SceneryImage : public Graphic {
  public:
    std::string LocationTRN;

    bool Refresh(float pixelScale) override;
    void Paint(Painter& painter, Element& element) override;

  private:
    double shown_ = -1;
};
BOOST_DESCRIBE_STRUCT(SceneryImage, (Graphic), (LocationTRN))

}  // namespace game
