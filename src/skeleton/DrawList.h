#pragma once

#include <cstdint>
#include <span>
#include <utility>
#include <vector>

#include "skeleton/Clipper.h"
#include "skeleton/Skeleton.h"

namespace skeleton {

/**
 * The colours are four bytes each, in memory red, green, blue, alpha. A texel t is drawn as Dark + (Light - Dark) * t,
 * its alpha as that of Light times its own.
 */
struct Vertex {
    Point Position, Uv;  // v runs down the picture
    std::uint32_t Light, Dark;
};

/** Triangles that go out in one draw call. */
struct Batch {
    void* Material;      // what the page's material points to
    bool Premultiplied;  // the page's colours are multiplied by alpha, which the blend factors depend on
    skeleton::Blend Blend;
    std::uint32_t FirstIndex, IndexCount;
};

/**
 * The triangles of a skeleton, back to front. Keep the list from frame to frame: it reuses its memory.
 *
 * Separator slots cut the drawing into parts, for other things to be drawn in between. Each separator opens the next
 * part, so there is one part more than separators; a part can be empty.
 */
class DrawList {
  public:
    struct Part {
        std::uint32_t FirstBatch, BatchCount;
    };

    std::vector<Vertex> Vertices;
    std::vector<std::uint32_t> Indices;  // of vertices, three for each triangle
    std::vector<Batch> Batches;
    std::vector<Part> Parts;

    /** Multiplies red, green and blue of the vertices by alpha. */
    bool PremultiplyColors = false;

    /** Draws the skeleton as of its last update. A separator of -1 is a slot that the skeleton lacks. */
    void Fill(const Skeleton& skeleton, std::span<const int> separators = {});

  private:
    void Draw(const Skeleton& skeleton, int slot);
    void StartClipping(const Skeleton& skeleton, std::size_t place);
    std::pair<std::uint32_t, std::uint32_t> ColorsOf(const Skeleton& skeleton, int slot, const Color& tint) const;
    void OpenBatch(const AtlasPage& page, Blend blend);
    Vertex* AddVertices(std::size_t count);
    std::uint32_t* AddIndices(std::size_t count);
    void AddClipped(std::span<const Vertex> vertices, std::span<const std::uint32_t> triangles);

    std::size_t vertexCount_ = 0, indexCount_ = 0;
    Clipper clipper_;
    bool clipping_ = false;
    int clippingEnd_ = -1;
    std::vector<Vertex> uncut_;
    std::vector<Point> polygon_;
};

}  // namespace skeleton
