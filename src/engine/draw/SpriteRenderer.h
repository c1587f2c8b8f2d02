#pragma once

#include "engine/draw/Drawable.h"
#include "engine/draw/Material.h"
#include "engine/draw/Sprite.h"

namespace engine {

/** Shows a sprite where its object is. */
class SpriteRenderer : public Drawable {
  public:
    Ref<engine::Sprite> Sprite;
    engine::Color Color;
    Ref<engine::Material> Material;

    /** The upright rectangle around it in the world; empty, at its object, without a sprite. */
    Rect Bounds() const;
    void Draw(DrawList& list, const View& view) override;

  private:
    DrawList::Corners Corners() const;
};
BOOST_DESCRIBE_STRUCT(SpriteRenderer, (Drawable), (Sprite, Color, Material))

}  // namespace engine
