/*
 * Paints what moves in a place's picture straight from the clock: every position follows from
 * Ambience::Now(), and no thing has a stored state. SceneryPainter works in pixels of the drawing,
 * takes the corners through fromDrawing_ and hands triangles to a callback. Scenery passes these
 * to the stage's draw list and SceneryImage to a canvas, so both show the same motion. Passing
 * things are painted first, then the other things, then the lamps, so later ones lie on top.
 */
#include "stage/places/Scenery.h"

#include <algorithm>
#include <numbers>

#include "content/data/DataManager.h"
#include "engine/core/Ambience.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Element.h"
#include "engine/ui/Image.h"

namespace game {

REGISTER_COMPONENT(Scenery)
REGISTER_COMPONENT(SceneryImage)

namespace {

/** Size of every place's drawing, in pixels. */
constexpr Vec2 DRAWING{2048, 1536};
constexpr float TURN = 2 * std::numbers::pi_v<float>;
constexpr float SWAY_SECONDS = 1.6f;
/**
 * Steps in which the carriage leans to each side, about half a pixel each: every step draws the whole picture again.
 */
constexpr float SWAY_STEPS = 4;
/** Things outside pass in groups of so many: all things of a group, or only some. */
constexpr int GROUP = 10;
constexpr float SELDOM = 0.45f;
constexpr std::array<uint16_t, 6> TWO_TRIANGLES{0, 1, 2, 0, 2, 3};

/** A number from 0 to 1 that looks random, and is always the same for the same arguments. */
float Chance(int number, int salt) {
    // Unsigned arithmetic wraps around, so negative numbers and overflow are fine here.
    auto mixed = static_cast<uint32_t>(number) * 0x9E3779B1u + static_cast<uint32_t>(salt) * 0x85EBCA77u;
    mixed = (mixed ^ (mixed >> 15)) * 0x2C1B3C6Du;
    mixed = (mixed ^ (mixed >> 12)) * 0x297A2D39u;
    // The upper 24 bits fit into a float exactly, so the result never reaches 1.
    return static_cast<float>((mixed ^ (mixed >> 15)) >> 8) / (1 << 24);
}
float Between(Vec2 range, float part) { return range.X + (range.Y - range.X) * part; }

// The remainder is taken in double before the cast, so the wave stays smooth when the clock has
// run for long. With a period of 1.6, the time 0.4 is a quarter turn and gives 1.
float Wave(double seconds) { return std::sin(static_cast<float>(std::fmod(Ambience::Now() / seconds, 1)) * TURN); }

}  // namespace

// ---- SceneryPainter

float SceneryPainter::Sway(const PlaceMotion& motion) {
    if (motion.Passing.empty()) return 0;
    // The slower wave, with a period of 6.88, lets the strength vary between 0.5 and 1, so the
    // leaning looks less regular.
    const float sway = Wave(SWAY_SECONDS) * (0.75f + 0.25f * Wave(SWAY_SECONDS * 4.3));
    // Rounds to quarters, for example 0.6 to 0.5, so the value often stays the same from frame to
    // frame.
    return std::round(sway * SWAY_STEPS) / SWAY_STEPS;
}

Vec2 SceneryPainter::At(float wall, float height, float away) const {
    // Perspective around the vanishing point: twice as far away means half as far from Middle.
    // Heights count upwards but the drawing's Y downwards, hence Eye - height. With Eye 1.5, Zoom
    // 1000, height 0.5 and away 2, the point lies 500 pixels below Middle. `away` must be above 0.
    return fromDrawing_ * (motion_.Middle + Vec2{wall, motion_.Eye - height} * (motion_.Zoom / away));
}

void SceneryPainter::Paint() const {
    for (size_t i = 0; i < motion_.Passing.size(); ++i) PaintPassing(motion_.Passing[i], static_cast<int>(i));
    for (const Thing& thing : motion_.Things) {
        // Goes from 1 to Shrinks within each period and then starts over; with Shrinks 0.5 it is
        // about 0.71 halfway. Place and size use the same factor, so the thing seems to recede
        // towards Middle.
        const float size = std::pow(thing.Shrinks, static_cast<float>(std::fmod(Ambience::Now() / thing.Seconds, 1)));
        PaintSprite(thing.Sprite, motion_.Middle + (thing.Place - motion_.Middle) * size, thing.Size * size, {}, false);
    }
    for (const Vec3& lamp : motion_.HangingLamps) PaintLamp(lamp, {Sway(motion_) * 4, 0}, 0.22f);
    const double turn = Ambience::Now();
    for (size_t i = 0; i < motion_.RunningLamps.size(); ++i) {
        // Neighbouring lamps are a quarter turn apart and every fourth shines alike, so the light
        // runs towards lower indices. Each lamp is dark for half of its turn.
        const float part = std::sin((static_cast<float>(std::fmod(turn, 1)) + static_cast<float>(i % 4) / 4) * TURN);
        if (part > 0) PaintLamp(motion_.RunningLamps[i], {}, part * 0.8f);
    }
}

void SceneryPainter::PaintPassing(const Passing& passing, int row) const {
    // Counts in slots of passing.Distance, each of which holds at most one thing. The whole slots
    // are split off in double, so the rest keeps its precision as a float however long the clock
    // runs.
    const double way = passing.Speed * Ambience::Now() / passing.Distance;
    const double whole = std::floor(way);
    const auto moved = static_cast<float>(way - whole);
    for (const Opening& opening : motion_.Openings) {
        if (opening.Edges.size() < 2) continue;
        // Begins one slot early, since a thing there may reach into the opening. With edges from
        // 10 to 30, Distance 5 and moved 0.4, the slots 0 to 6 are tried, and PaintThrough cuts
        // off what lies outside. Edges must run from near to far.
        const int first = static_cast<int>(std::floor(opening.Edges.front().X / passing.Distance - moved)) - 1;
        const int last = static_cast<int>(std::ceil(opening.Edges.back().X / passing.Distance - moved));
        for (int i = first; i <= last; ++i) {
            // A thing keeps its number, and so its looks, while it moves.
            const int number = i - static_cast<int>(whole), salt = row * 16 + (opening.Wall < 0 ? 0 : 8);
            // About 15 in 100 groups are complete; in the others each thing has a chance of 0.45.
            // The offsets up to salt + 6 stay below the step of 8 between sides and rows, so no
            // two of them share their numbers.
            const bool isCrowd = Chance(static_cast<int>(std::floor(static_cast<float>(number) / GROUP)), salt) > 0.85f;
            if (!isCrowd && Chance(number, salt + 1) > SELDOM) continue;
            const float begin = (static_cast<float>(i) + moved + Chance(number, salt + 2) * 0.6f) * passing.Distance;
            const float foot = Between(passing.Foot, Chance(number, salt + 3));
            const Rect area{{begin, foot},
                            {begin + Between(passing.Width, Chance(number, salt + 4)),
                             foot + Between(passing.Height, Chance(number, salt + 5))}};
            Color color;
            if (!passing.Colors.empty()) {
                const auto which = static_cast<size_t>(Chance(number, salt + 6) * passing.Colors.size());
                color = passing.Colors[std::min(which, passing.Colors.size() - 1)];
            }
            color.A *= alpha_;
            PaintThrough(opening, passing, area, Color32(color));
        }
    }
}

/**
 * Paints a passing thing, piece by piece between the opening's edges, as far as the frame leaves it free. In `area`, X
 * is the distance from the viewer and Y the height.
 */
void SceneryPainter::PaintThrough(const Opening& opening, const Passing& passing, const Rect& area,
                                  Color32 color) const {
    const auto sprite = Assets::Find<Sprite>(passing.Sprite);
    if (!sprite) return;
    const Rect uv = sprite->Uv();
    // Finds the texture place from the position within the whole thing, so a piece shows its own
    // part of the sprite and not a squeezed whole.
    const auto partOf = [&](Vec2 place) { return uv.Min + (place - area.Min) / area.Size() * (uv.Max - uv.Min); };
    for (size_t i = 0; i + 1 < opening.Edges.size(); ++i) {
        const Vec3 &near = opening.Edges[i], &far = opening.Edges[i + 1];
        const float from = std::max(near.X, area.Min.X), to = std::min(far.X, area.Max.X);
        if (from >= to) continue;
        const auto freeAt = [&](float away) {
            // An edge holds distance, lower and upper limit. The check above ensures that far.X is
            // greater than near.X, so this never divides by zero. The result has the bottom in X
            // and the top in Y.
            const float part = (away - near.X) / (far.X - near.X);
            return Vec2{std::max(Between({near.Y, far.Y}, part), area.Min.Y),
                        std::min(Between({near.Z, far.Z}, part), area.Max.Y)};
        };
        const Vec2 begin = freeAt(from), end = freeAt(to);
        if (begin.X >= begin.Y && end.X >= end.Y) continue;
        // If the thing is hidden at one end only, max() draws that end together to a point, so the
        // piece becomes a triangle instead of turning over. The order of corners must fit
        // TWO_TRIANGLES.
        const std::array<Vec2, 4> corners{Vec2{from, begin.X}, Vec2{from, std::max(begin.X, begin.Y)},
                                          Vec2{to, std::max(end.X, end.Y)}, Vec2{to, end.X}};
        std::array<Vertex, 4> vertices;
        for (size_t corner = 0; corner < corners.size(); ++corner) {
            const auto [away, height] = corners[corner];
            vertices[corner] = {At(opening.Wall, height, away), partOf(corners[corner]), color};
        }
        add_(*sprite->Texture, passing.Glows, vertices, TWO_TRIANGLES);
    }
}

void SceneryPainter::PaintLamp(const Vec3& lamp, Vec2 moved, float strength) const {
    // The lamp's Z is the radius of its glow, so the sprite is twice as wide.
    PaintSprite("glow", lamp.XY() + moved, Vec2{lamp.Z, lamp.Z} * 2, {1, 0.82f, 0.5f, strength}, true);
}

void SceneryPainter::PaintSprite(const std::string& name, Vec2 place, Vec2 size, Color color, bool glows) const {
    const auto sprite = Assets::Find<Sprite>(name);
    if (!sprite) return;
    const Rect uv = sprite->Uv();
    color.A *= alpha_;
    // `place` is the centre. Y grows downwards in the drawing, so the lower corners take the
    // texture's smallest Y.
    const auto corner = [&](float x, float y) {
        return Vertex{fromDrawing_ * (place + size * Vec2{x, y}),
                      {x < 0 ? uv.Min.X : uv.Max.X, y > 0 ? uv.Min.Y : uv.Max.Y},
                      Color32(color)};
    };
    add_(*sprite->Texture, glows,
         std::array{corner(-0.5f, 0.5f), corner(-0.5f, -0.5f), corner(0.5f, -0.5f), corner(0.5f, 0.5f)}, TWO_TRIANGLES);
}

// ---- Where it is seen

void Scenery::Draw(DrawList& list, const View&) {
    if (!location_ || !spriteRenderer->Sprite || spriteRenderer->Color.A <= 0) return;
    const Rect bounds = spriteRenderer->Sprite->Bounds();
    const Vec2 scale = bounds.Size() / DRAWING;
    // Turns Y over and puts the drawing's top left corner at the sprite's: (0, 0) goes to Min.X,
    // Max.Y and (2048, 1536) to Max.X, Min.Y. As the scale comes from the bounds, a smaller soft
    // picture fits as well.
    const Affine fromDrawing =
        spriteRenderer->Object().ToWorld() * Affine{scale.X, 0, 0, -scale.Y, bounds.Min.X, bounds.Max.Y};
    SceneryPainter(
        location_->Motion, fromDrawing, spriteRenderer->Color.A,
        [&](const Texture& texture, bool glows, std::span<const Vertex> vertices, std::span<const uint16_t> indices) {
            const auto blend = glows ? std::optional(BlendMode::Additive) : std::nullopt;
            std::ranges::copy(vertices,
                              list.Add({.Texture = &texture, .Blend = blend}, vertices.size(), indices).begin());
        })
        .Paint();
}

bool SceneryImage::Refresh(float) {
    const double now = Ambience::Now();
    // Asks for a new painting only when the clock has moved since the last call.
    return std::exchange(shown_, now) != now;
}

void SceneryImage::Paint(Painter& painter, Element& element) {
    const auto location = Locator::Get<IDataManager>()->GetByTRN<Location>(LocationTRN);
    // Over a bad connection the picture comes later.
    const Ref<Image> picture = Object().Parent()->Get<Image>();
    if (!location || (picture && !*picture->Sprite)) return;
    const Rect area = element.LocalRect();
    // The larger scale covers the whole area and lets the rest hang over evenly: an area of 1024
    // by 1024 gets 2/3, which makes the drawing about 1365 wide, 171 too much on each side.
    const float scale = std::max(area.Width() / DRAWING.X, area.Height() / DRAWING.Y);
    const Vec2 corner = area.Center() + Vec2{-DRAWING.X, DRAWING.Y} * (scale / 2);
    SceneryPainter(
        location->Motion, {scale, 0, 0, -scale, corner.X, corner.Y}, 1,
        [&](const Texture& texture, bool glows, std::span<const Vertex> vertices, std::span<const uint16_t> indices) {
            painter.Triangles(&texture, vertices, indices, glows ? std::optional(BlendMode::Additive) : std::nullopt);
        })
        .Paint();
}

}  // namespace game
