#include "ui/game/dialogue/Cloud.h"

#include <cmath>

namespace game {

REGISTER_COMPONENT(Cloud)

namespace {

/** A part of a disc that no other part covers, so that the cloud can fade as one. */
struct Puff {
    Rect Disc, Seen;
};

/**
 * Discs around the rectangle, no two neighbours alike. Each is seen outside of the rectangle, up to where the next
 * one's edge crosses its own.
 */
std::vector<Puff> PuffsAround(const Rect& rect, float spacing) {
    const Vec2 corners[] = {{rect.Min.X, rect.Max.Y}, rect.Max, {rect.Max.X, rect.Min.Y}, rect.Min};
    const Vec2 outwards[] = {{0, 1}, {1, 0}, {0, -1}, {-1, 0}};
    int counts[4], total = 0;
    for (int side = 0; side < 4; ++side) {
        const Vec2 way = corners[(side + 1) % 4] - corners[side];
        total += counts[side] = std::max(1, static_cast<int>(std::round(std::hypot(way.X, way.Y) / spacing)));
    }
    const auto radius = [&](int number) {
        return spacing * (0.62f + 0.09f * std::sin(static_cast<float>(number % total) * 2.4f));
    };
    std::vector<Puff> puffs;
    for (int side = 0, first = 0; side < 4; first += counts[side++]) {
        const Vec2 way = corners[(side + 1) % 4] - corners[side];
        const float length = std::hypot(way.X, way.Y);
        if (length <= 0) continue;
        const Vec2 along = way * (1 / length);
        const float step = length / static_cast<float>(counts[side]);
        for (int i = 0; i <= counts[side]; ++i) {
            const float own = radius(first + i);
            const auto reach = [&](int neighbour) {
                // The corners' outer quarters belong to the upper and the lower side.
                if (neighbour < 0 || neighbour > counts[side]) return side % 2 == 0 ? own : 0;
                const float other = radius(first + neighbour);
                return std::clamp(step / 2 + (own * own - other * other) / (2 * step), 0.0f, own);
            };
            const Vec2 middle = corners[side] + along * (step * static_cast<float>(i));
            const Vec2 from = middle - along * reach(i - 1);
            const Vec2 to = middle + along * reach(i + 1) + outwards[side] * own;
            puffs.push_back(
                {{middle - Vec2(own, own), middle + Vec2(own, own)},
                 {{std::min(from.X, to.X), std::min(from.Y, to.Y)}, {std::max(from.X, to.X), std::max(from.Y, to.Y)}}});
        }
    }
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
            const auto texel = [&](Vec2 point) {
                const Vec2 part = point - puff.Disc.Min;
                return Vec2(uv.Min.X + part.X / puff.Disc.Width() * uv.Width(),
                            uv.Min.Y + part.Y / puff.Disc.Height() * uv.Height());
            };
            quad(puff.Seen, {texel(puff.Seen.Min), texel(puff.Seen.Max)}, isLip);
        }
        quad(inner, {middle, middle}, isLip);
    }
}

}  // namespace game
