#pragma once

#include "engine/core/Geometry.h"
#include "engine/draw/Texture.h"
#include "engine/scene/Template.h"

namespace engine {

/** In pixels, from the texture's top left corner. In files: [left, top, width, height]. */
struct SpriteArea {
    float Left = 0, Top = 0, Width = 0, Height = 0;
};
/** In pixels. In files: [left, bottom, right, top]. */
struct SpriteBorder {
    float Left = 0, Bottom = 0, Right = 0, Top = 0;
};
template <>
struct JsonForm<SpriteArea> {
    static void Read(const json::value& from, SpriteArea& into);
};
template <>
struct JsonForm<SpriteBorder> {
    static void Read(const json::value& from, SpriteBorder& into);
};

/**
 * A texture or a part of it, ready to be placed: assets/sprites/NAME.json,
 *
 *     { "texture": "icons", "area": [0, 0, 64, 64], "pivot": [0.5, 0], "border": [8, 8, 8, 8] }
 *
 * or, when there is no such file, the whole texture NAME.
 */
class Sprite : public Asset {
  public:
    static std::unique_ptr<Sprite> Load(const std::string& name);
    Sprite() = default;
    /** The whole texture. Takes over its name. */
    explicit Sprite(const Ref<engine::Texture>& texture);

    Ref<engine::Texture> Texture;
    /** Without it, the whole texture. */
    std::optional<SpriteArea> Area;
    /** Where it is held, as parts of its size from the bottom left. */
    Vec2 Pivot{0.5f, 0.5f};
    float PixelsPerUnit = 100;
    /** What keeps its size when an image is stretched. */
    SpriteBorder Border;

    /** In pixels; nothing when the texture is gone. */
    Vec2 Size() const;
    /** In units, around the pivot. */
    Rect Bounds() const;
    /** For DrawList::AddQuad. */
    Rect Uv() const;
};
BOOST_DESCRIBE_STRUCT(Sprite, (), (Texture, Area, Pivot, PixelsPerUnit, Border))

}  // namespace engine
