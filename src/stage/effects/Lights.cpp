#include <array>
#include <numbers>

#include "engine/draw/Drawable.h"
#include "engine/draw/Sprite.h"
#include "engine/scene/SceneObject.h"
#include "framework/Game.h"

namespace game {
namespace {

Vec2 Towards(float turn) {
    const float angle = turn * 2 * std::numbers::pi_v<float>;
    return {std::cos(angle), std::sin(angle)};
}

}  // namespace

/**
 * Rays of light, one unit long, that fade outwards. As triangles, for a picture of them would fill the whole screen
 * with mostly nothing.
 */
class LightRays : public Drawable {
  public:
    int Count = 16;
    engine::Color Color;

    void Draw(DrawList& list, const View&) override {
        // The edges of a ray, from its middle, as parts of the distance between two rays.
        static constexpr std::array<float, 4> edges = {-0.27f, -0.235f, 0.235f, 0.27f};
        static constexpr uint16_t triangles[] = {0, 1, 2, 0, 2, 3, 0, 3, 4, 1, 5, 6, 1, 6,
                                                 2, 2, 6, 7, 2, 7, 3, 3, 7, 8, 3, 8, 4};
        const Affine& place = Object().ToWorld();
        const auto withAlpha = [&](float alpha) { return Color32(Color * engine::Color{1, 1, 1, alpha}); };
        for (int ray = 0; ray < Count; ++ray) {
            const auto vertices = list.Add({}, 1 + 2 * edges.size(), triangles);
            vertices[0] = {place * Vec2(), {}, withAlpha(1)};
            for (size_t i = 0; i < edges.size(); ++i) {
                const Vec2 end = Towards((static_cast<float>(ray) + edges[i]) / static_cast<float>(Count));
                const bool isInside = i == 1 || i == 2;
                vertices[1 + i] = {place * (end * 0.5f), {}, withAlpha(isInside ? 0.7f : 0)};
                vertices[5 + i] = {place * end, {}, withAlpha(0)};
            }
        }
    }
};
BOOST_DESCRIBE_STRUCT(LightRays, (Drawable), (Count, Color))

/** A ring of lights, one unit around its object. */
class LightRing : public Drawable {
  public:
    int Count = 28;
    Ref<engine::Sprite> Sprite;
    float Size = 0.1f;

    void Draw(DrawList& list, const View&) override {
        if (!Sprite || !Sprite->Texture) return;
        const Affine& place = Object().ToWorld();
        const float half = Size / 2;
        for (int i = 0; i < Count; ++i) {
            const Vec2 at = Towards(static_cast<float>(i) / static_cast<float>(Count));
            list.AddQuad({Sprite->Texture},
                         {place * (at + Vec2{-half, -half}), place * (at + Vec2{-half, half}),
                          place * (at + Vec2{half, half}), place * (at + Vec2{half, -half})},
                         Sprite->Uv(), {});
        }
    }
};
BOOST_DESCRIBE_STRUCT(LightRing, (Drawable), (Count, Sprite, Size))

REGISTER_COMPONENT(LightRays)
REGISTER_COMPONENT(LightRing)

}  // namespace game
