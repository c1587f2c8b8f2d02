#pragma once

#include <cstring>

#include "engine/draw/DrawList.h"
#include "engine/draw/GpuName.h"
#include "engine/draw/Renderer.h"

namespace engine {

/** A number that stands for everything that was mixed into it, in this order. */
inline uint64_t Mix(uint64_t all, uint64_t next) {
    all = (all ^ next) * 0x9E3779B97F4A7C15;
    return all ^ all >> 32;
}
template <class Value>
uint64_t MixValue(uint64_t all, const Value& value) {
    static_assert(std::is_trivially_copyable_v<Value> && sizeof(Value) % 4 == 0);
    uint32_t parts[sizeof(Value) / 4];
    std::memcpy(parts, &value, sizeof value);
    for (const uint32_t part : parts) all = Mix(all, part);
    return all;
}

/** Inside the engine: what a DrawList holds. -1 stands for none. */
struct DrawList::Content {
    struct Look {
        DrawStyle Style;
        int Clip = -1, Mask = -1;
        /** Whether there was one when this was added; by now it may be gone. */
        bool HadTexture = false, HadMaterial = false;
        friend bool operator==(const Look&, const Look&) = default;
    };
    /** Some triangles, or a kept list. */
    struct Item {
        DrawPlace Place;
        Look How;
        uint32_t FirstIndex = 0, IndexCount = 0;
        int Kept = -1;
        // Once it is prepared: what tells its triangles from others, where they lie, whether black is tinted,
        // whether the corners' colours change nothing, whether they make up rectangles that are not turned, and whether
        // it is one such rectangle without a transparent corner.
        uint64_t Signature = 0;
        Rect Bounds;
        bool HasDark = false, HasWhiteCorners = false, IsUpright = false, IsPane = false;
    };
    struct KeptList {
        const DrawList* List;
        Affine Place;
        Color Tint;
    };
    struct Mask {
        int Parent;
        int FirstItem, ItemCount = 0;
    };
    struct Scope {
        DrawPlace Place;
        int Clip = -1, Mask = -1;
        /** Whether the triangles that are added now are the mask's own shape. */
        bool IsShape = false;
    };

    /** The last item, when it looks the same; else a new one. */
    Item& ItemFor(const DrawStyle& style);
    Item& NewItem(const DrawStyle& style);

    template <class Index>
    void AddTriangles(const DrawStyle& style, std::span<const Index> indices);

    std::vector<Vertex> Vertices;
    size_t FirstVertex = 0;  // where the vertices that were added last begin
    std::vector<uint32_t> Indices;
    std::vector<Item> Items;
    /** What masks consist of; kept apart, because it is drawn before all else. */
    std::vector<Item> Shapes;
    std::vector<Rect> Clips;
    std::vector<Mask> Masks;
    std::vector<KeptList> Kept;
    std::vector<Scope> Scopes{1};

    /** Sorts, joins and uploads what is new. After this, an item is one draw call. */
    void Prepare(Renderer::Counts& counts);
    bool IsPrepared = false;
    GpuName VertexArray, VertexBuffer, IndexBuffer;
    size_t VertexBytes = 0, IndexBytes = 0;

  private:
    std::vector<uint32_t> sorted_;
    void Join();
    void Describe(Item& item) const;
};

}  // namespace engine
