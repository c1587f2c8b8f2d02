/*
 * Derives an object's scale from the size of its sprite and the space to fill, either when called
 * or, with `stretchOnStart`, from the main camera's view.
 */
#include "framework/ui/kit/SpriteStretch.h"

#include "engine/core/Screen.h"
#include "engine/draw/Camera.h"

namespace game {

REGISTER_COMPONENT(SpriteStretch)

void SpriteStretch::OnStart() {
    if (!stretchOnStart) return;
    const auto stretch = [this] {
        if (const auto camera = Camera::Main()) StretchSprite(camera->ViewSize());
    };
    stretch();
    resizing_ = Screen::Changed().Subscribe(stretch);
}

void SpriteStretch::StretchSprite(Vec2 spaceBounds) {
    // Measured at scale 1, so that an earlier stretch doesn't count twice.
    Object().SetLocalScale({1, 1});
    const Vec2 size = spriteRenderer->Bounds().Size();
    if (size.X <= 0 || size.Y <= 0) return;
    // A sprite 10 wide with a margin of 0.2 has to cover only 8, so a space of 16 gives scale 2.
    const Vec2 needed = size * Vec2{1 - spriteWidthMarginPercentage, 1 - spriteHeightMarginPercentage};
    const Vec2 scale = spaceBounds / needed;
    const float larger = std::max(scale.X, scale.Y);
    Object().SetLocalScale(keepAspectRatio ? Vec2{larger, larger} : scale);
}

}  // namespace game
