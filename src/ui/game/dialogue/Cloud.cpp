#include "ui/game/dialogue/Cloud.h"

#include <cmath>

namespace game {

REGISTER_COMPONENT(Cloud)

namespace {

struct Puff {
    Vec2 Middle;
    float Radius;
};

/** Around the rectangle, no two neighbours alike. */
std::vector<Puff> PuffsAround(const Rect& rect, float spacing) {
    std::vector<Puff> puffs;
    const auto along = [&](Vec2 from, Vec2 to) {
        const Vec2 way = to - from;
        const int count = std::max(1, static_cast<int>(std::round(std::hypot(way.X, way.Y) / spacing)));
        for (int i = 0; i < count; ++i) {
            const float radius = spacing * (0.62f + 0.09f * std::sin(static_cast<float>(puffs.size()) * 2.4f));
            puffs.push_back({from + way * (static_cast<float>(i) / static_cast<float>(count)), radius});
        }
    };
    const Vec2 topLeft{rect.Min.X, rect.Max.Y}, bottomRight{rect.Max.X, rect.Min.Y};
    along(topLeft, rect.Max);
    along(rect.Max, bottomRight);
    along(bottomRight, rect.Min);
    along(rect.Min, topLeft);
    return puffs;
}

}  // namespace

void Cloud::Paint(Painter& painter, Element& element) {
    if (!*Bump) return;
    const Rect whole = element.LocalRect();
    const Sprite& bump = **Bump;
    const Rect uv = bump.Uv();
    const float inset = *Spacing * 0.55f;
    const Rect inner{whole.Min + Vec2(inset, inset), whole.Max - Vec2(inset, inset)};
    const auto puffs = PuffsAround(inner, Spacing);

    const auto quad = [&](const Rect& area, const Rect& texels, bool isLip) {
        const auto shade = [&](float y) -> Color32 {
            if (isLip) return *Lip;
            const float part = std::clamp((whole.Max.Y - y) / whole.Height(), 0.0f, 1.0f);
            return engine::Color{1 + (Bottom->R - 1) * part, 1 + (Bottom->G - 1) * part, 1 + (Bottom->B - 1) * part, 1};
        };
        const Vec2 drop{0, isLip ? -*LipHeight : 0};
        const Vertex corners[] = {
            {area.Min + drop, texels.Min, shade(area.Min.Y)},
            {Vec2(area.Min.X, area.Max.Y) + drop, {texels.Min.X, texels.Max.Y}, shade(area.Max.Y)},
            {area.Max + drop, texels.Max, shade(area.Max.Y)},
            {Vec2(area.Max.X, area.Min.Y) + drop, {texels.Max.X, texels.Min.Y}, shade(area.Min.Y)}};
        static constexpr uint16_t indices[] = {0, 1, 2, 0, 2, 3};
        painter.Triangles(bump.Texture.Get(), corners, indices);
    };
    const Vec2 middle = uv.Center();
    for (const bool isLip : {true, false}) {
        for (const Puff& puff : puffs) {
            const Vec2 reach{puff.Radius, puff.Radius};
            quad({puff.Middle - reach, puff.Middle + reach}, uv, isLip);
        }
        quad(inner, {middle, middle}, isLip);
    }
}

}  // namespace game
