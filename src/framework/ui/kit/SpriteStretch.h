#pragma once

#include "engine/core/Event.h"
#include "engine/draw/SpriteRenderer.h"
#include "framework/Game.h"

namespace game {

/** Scales its object so that a sprite fills a part of the world. */
class SpriteStretch : public Component {
  public:
    Ref<SpriteRenderer> spriteRenderer;
    /** Keeps the sprite's proportions, so that it may reach beyond on one axis. */
    bool keepAspectRatio = false;
    /** Fills what the main camera sees, from the start on, also when the screen gets another shape. */
    bool stretchOnStart = false;
    /** Parts of the sprite that need not be seen. */
    float spriteHeightMarginPercentage = 0, spriteWidthMarginPercentage = 0;

    /** `spaceBounds` is width and height in world units. */
    void StretchSprite(Vec2 spaceBounds);
    void OnStart() override;

  private:
    Connection resizing_;
};
BOOST_DESCRIBE_STRUCT(SpriteStretch, (Component),
                      (spriteRenderer, keepAspectRatio, stretchOnStart, spriteHeightMarginPercentage,
                       spriteWidthMarginPercentage))

}  // namespace game
