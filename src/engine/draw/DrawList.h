#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "engine/core/Geometry.h"
#include "engine/core/Ref.h"
#include "engine/draw/BlendMode.h"
#include "engine/draw/Color32.h"

namespace engine {

class Material;
class Texture;

struct Vertex {
    Vec2 Position;
    /** Parts of the texture's width and height from its TOP left corner. */
    Vec2 Uv;
    /** Multiplied with the picture. */
    Color32 Color;
    /** What the picture's black becomes, for a tint of two colours. Its alpha means nothing. */
    Color32 Dark{0, 0, 0};
};

/** How triangles look. Neighbours that look alike are drawn in one go, so put pictures on common textures. */
struct DrawStyle {
    /** In place of the material's own "_MainTex". */
    Ref<const engine::Texture> Texture;
    /** None: the picture as it is. */
    Ref<const engine::Material> Material;
    /** None: the material's own. */
    std::optional<BlendMode> Blend;

    friend bool operator==(const DrawStyle&, const DrawStyle&) = default;
};

/** Lower layers are drawn first, then lower orders, then what has the greater z and is farther away. */
struct DrawPlace {
    int Layer = 0;
    int Order = 0;
    float Z = 0;

    friend bool operator==(const DrawPlace&, const DrawPlace&) = default;
};

/**
 * Triangles to draw. Filled anew for every picture, or filled once, kept, and added to others: what is kept stays on
 * the GPU until it is cleared, and costs next to nothing to draw again at another place or with another alpha.
 *
 * What counts is how textures, materials and kept lists look when this is drawn. Triangles whose texture or material
 * was destroyed meanwhile are left out; a kept list must still be there. Any units, y up. Main thread only.
 */
class DrawList {
  public:
    DrawList();
    ~DrawList();
    DrawList(DrawList&&) noexcept;
    DrawList& operator=(DrawList&&) noexcept;

    /** Keeps its memory, here and on the GPU. */
    void Clear();
    bool IsEmpty() const;

    /** Where the following belongs. What has the same place is drawn in the order in which it came. */
    void SetPlace(const DrawPlace& place);

    /** Triangles by their corners' indices. The caller fills in the vertices before it calls anything else here. */
    std::span<Vertex> Add(const DrawStyle& style, size_t vertexCount, std::span<const uint16_t> indices);
    /** For meshes in several styles: all vertices, then triangles whose indices count from the first of them. */
    std::span<Vertex> AddVertices(size_t count);
    void AddTriangles(const DrawStyle& style, std::span<const uint32_t> indices);

    /** Bottom left, top left, top right, bottom right. */
    using Corners = std::array<Vec2, 4>;
    static constexpr Rect WholeTexture{{0, 1}, {1, 0}};
    /** `uv.Min` belongs to the bottom left corner, `uv.Max` to the top right one. */
    void AddQuad(const DrawStyle& style, const Corners& corners, const Rect& uv, Color32 color);

    /** All of `kept` as one piece, moved by `place`, its colours multiplied by `tint`. */
    void Add(const DrawList& kept, const Affine& place = {}, const Color& tint = {});

    /** Until End, only what lies in the rectangle is seen. It stays upright even when a kept list is turned. */
    void BeginClip(const Rect& rect);
    /**
     * What follows is not seen itself: its alpha is a mask. After BeginMasked comes what is seen through the mask,
     * until End. Masks have soft edges and may lie in each other. All of it is drawn at the place where the mask began.
     */
    void BeginMask();
    void BeginMasked();
    void End();

  private:
    friend class DrawPlan;
    struct Content;
    std::unique_ptr<Content> content_;
};

}  // namespace engine
