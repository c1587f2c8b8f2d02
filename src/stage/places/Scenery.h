#pragma once

#include "engine/draw/SpriteRenderer.h"
#include "framework/Game.h"
#include "stage/Location.h"

namespace game {

/** What moves in the picture of a place: lights or trees behind its windows, and its lamps. */
class Scenery : public Drawable {
  public:
    /** Whose picture it is. As transparent as that one is, so are these. */
    Ref<SpriteRenderer> spriteRenderer;

    void Setup(std::shared_ptr<const Location> location);
    /** How far the carriage leans at the moment, from -1 to 1. Nothing sways that does not run. */
    float Sway() const;
    void Draw(DrawList& list, const View& view) override;

  private:
    /** From the drawing's pixels to the world. */
    Vec2 At(Vec2 pixels) const;
    Vec2 At(float wall, float height, float away) const;
    void DrawPassing(DrawList& list, const Passing& passing, int row) const;
    void DrawThrough(DrawList& list, const Opening& opening, const Passing& passing, const Rect& area,
                     Color32 color) const;
    void DrawLamp(DrawList& list, const Vec3& lamp, Vec2 moved, float strength) const;

    std::shared_ptr<const Location> location_;
};
BOOST_DESCRIBE_STRUCT(Scenery, (Drawable), (spriteRenderer))

}  // namespace game
