/*
 * Carries the sprite's rectangle into the world by its object's transform and hands it to the draw
 * list as one quad. Bounds and Draw share Corners, so both follow the same turning and scaling.
 */
#include "engine/draw/SpriteRenderer.h"

#include <algorithm>

#include "engine/scene/SceneObject.h"

namespace engine {

REGISTER_COMPONENT(SpriteRenderer)

DrawList::Corners SpriteRenderer::Corners() const {
    const Rect bounds = Sprite ? Sprite->Bounds() : Rect{};
    const Affine& place = Object().ToWorld();
    return {place * bounds.Min, place * Vec2{bounds.Min.X, bounds.Max.Y}, place * bounds.Max,
            place * Vec2{bounds.Max.X, bounds.Min.Y}};
}

Rect SpriteRenderer::Bounds() const {
    const auto corners = Corners();
    // A turned sprite can have any corner outermost, so all four are compared.
    const auto [left, right] = std::minmax({corners[0].X, corners[1].X, corners[2].X, corners[3].X});
    const auto [bottom, top] = std::minmax({corners[0].Y, corners[1].Y, corners[2].Y, corners[3].Y});
    return {{left, bottom}, {right, top}};
}

void SpriteRenderer::Draw(DrawList& list, const View&) {
    if (!Sprite || !Sprite->Texture) return;
    list.AddQuad({Sprite->Texture, Material}, Corners(), Sprite->Uv(), Color);
}

}  // namespace engine
