/*
 * Turns a posed skeleton into vertices, indices and batches by walking through the slots in draw
 * order. Fill starts a new part at each separator and hands each active slot either to
 * StartClipping or to Draw, which opens a batch, computes colours and places the vertices. While
 * clipping is on, vertices go to a side list first, and only the pieces that the clipper leaves
 * are added. Vertices and indices may be appended only once a batch is open, because the index
 * count goes to the last one.
 */
#include "skeleton/DrawList.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cstring>
#include <tuple>

namespace skeleton {

namespace {

// Two triangles over the four corners, in the order of RegionAttachment's Corners.
constexpr std::array<std::uint32_t, 6> QUAD{0, 1, 2, 2, 3, 0};

std::uint32_t Pack(float r, float g, float b, float a) {
    const auto toByte = [](float channel) {
        // Adding a half rounds to the nearest step: 0.5 becomes 128.
        return static_cast<std::uint8_t>(std::clamp(channel, 0.0f, 1.0f) * 255 + 0.5f);
    };
    return std::bit_cast<std::uint32_t>(std::array{toByte(r), toByte(g), toByte(b), toByte(a)});
}

/** Adds `first` to each index, four at once as far as they go. */
void CopyShifted(std::span<const std::uint32_t> indices, std::uint32_t first, std::uint32_t* out) {
    using Four = std::uint32_t __attribute__((vector_size(16)));
    std::size_t i = 0;
    for (; i + 4 <= indices.size(); i += 4) {
        Four four;
        // Copying through memcpy asks for no alignment. A rectangle's six indices take one round
        // of four and two single steps.
        std::memcpy(&four, &indices[i], sizeof(four));
        four += first;
        std::memcpy(&out[i], &four, sizeof(four));
    }
    for (; i < indices.size(); ++i) out[i] = indices[i] + first;
}

}  // namespace

void DrawList::Fill(const Skeleton& skeleton, std::span<const int> separators) {
    // Only the counts restart. The lists keep their old size, so that AddVertices and AddIndices
    // rarely have to grow them, and are trimmed at the end.
    vertexCount_ = indexCount_ = 0;
    Batches.clear();
    Parts.assign(1, {0, 0});
    clipping_ = false;

    const std::vector<int>& order = skeleton.Local().DrawOrder;
    for (std::size_t place = 0; place < order.size(); ++place) {
        const int slot = order[place];
        // Comes before drawing, so the separator slot itself belongs to the new part, even when it
        // shows nothing.
        if (std::ranges::find(separators, slot) != separators.end()) {
            Parts.push_back({static_cast<std::uint32_t>(Batches.size()), 0});
        }
        const Attachment* shown = skeleton.SlotAt(slot).Attachment.get();
        if (shown && skeleton.IsActive(skeleton.Data().Slots[slot].Bone)) {
            if (!std::holds_alternative<ClippingAttachment>(shown->Content)) {
                // While one polygon is in force, further clipping attachments have no effect.
                Draw(skeleton, slot);
            } else if (!clipping_) {
                StartClipping(skeleton, place);
            }
        }
        // Comes after drawing, so the end slot is still cut. It is also checked for slots that are
        // empty or inactive, or the clipping would run on past them.
        if (clipping_ && slot == clippingEnd_) clipping_ = false;
    }
    // A separator missing from the draw order has opened no part; empty parts at the end make up
    // the number.
    Parts.resize(separators.size() + 1, {static_cast<std::uint32_t>(Batches.size()), 0});
    Vertices.resize(vertexCount_);
    Indices.resize(indexCount_);
}

void DrawList::Draw(const Skeleton& skeleton, int slot) {
    const Skeleton::SlotState& state = skeleton.SlotAt(slot);
    const Slot& data = skeleton.Data().Slots[slot];
    const auto* region = std::get_if<RegionAttachment>(&state.Attachment->Content);
    const auto* mesh = std::get_if<MeshAttachment>(&state.Attachment->Content);
    if (!region && !mesh) return;

    const auto frameOf = [&](const auto& pictured) -> auto& {
        // A negative frame stands for the setup frame, and one beyond the sequence shows the last
        // picture.
        const int frame = state.Frame < 0 ? pictured.SetupFrame : state.Frame;
        return pictured.Frames[std::min<std::size_t>(frame, pictured.Frames.size() - 1)];
    };
    const AtlasRegion* picture = region ? frameOf(*region).Picture.get() : frameOf(*mesh).Picture.get();
    // Leaving before OpenBatch keeps batches without indices out of the list.
    if (!picture || !picture->Page->Material) return;

    const std::span<const std::uint32_t> triangles =
        region ? std::span<const std::uint32_t>(QUAD) : mesh->Shape->Triangles;
    const std::span<const Point> uvs = region ? std::span<const Point>(frameOf(*region).Uvs) : frameOf(*mesh).Uvs;
    if (triangles.empty()) return;
    OpenBatch(*picture->Page, data.Blend);

    const auto [light, dark] = ColorsOf(skeleton, slot, region ? region->Tint : mesh->Tint);
    // Taken before any vertices are added, since the picture's own indices count from 0.
    const auto first = static_cast<std::uint32_t>(vertexCount_);
    if (clipping_) uncut_.resize(uvs.size());
    Vertex* out = clipping_ ? uncut_.data() : AddVertices(uvs.size());
    const Point* uv = uvs.data();
    // Steps through vertices and texture coordinates together, so positions must come in the order
    // of the coordinates.
    auto add = [out, uv, light = light, dark = dark](Point position) mutable {
        *out++ = {position, *uv++, light, dark};
    };
    const Transform& bone = skeleton.World(data.Bone);
    if (region) {
        for (const Point corner : frameOf(*region).Corners) add(bone * corner);
    } else {
        mesh->Shape->Vertices.Place(bone, skeleton.World(), state.Offsets, add);
    }
    if (clipping_) {
        AddClipped(uncut_, triangles);
        // Everything was cut away. Only a batch opened just now can be without indices, as one
        // carried on from an earlier slot has some.
        if (Batches.back().IndexCount == 0) {
            Batches.pop_back();
            --Parts.back().BatchCount;
        }
    } else {
        CopyShifted(triangles, first, AddIndices(triangles.size()));
    }
}

/** The light and the dark colour of what the slot shows. */
std::pair<std::uint32_t, std::uint32_t> DrawList::ColorsOf(const Skeleton& skeleton, int slot,
                                                           const Color& tint) const {
    const SlotColor& color = skeleton.Local().Colors[slot];
    const Color& all = skeleton.Tint;
    const float alpha = all.A * color.Light.A * tint.A;
    // With alpha multiplied in, a full red at alpha 0.25 is stored as 64 instead of 255.
    const float factor = PremultiplyColors ? alpha : 1;
    const std::uint32_t light = Pack(all.R * color.Light.R * tint.R * factor, all.G * color.Light.G * tint.G * factor,
                                     all.B * color.Light.B * tint.B * factor, alpha);
    if (!skeleton.Data().Slots[slot].HasDark) return {light, 0};
    // The dark colour takes neither the skeleton's nor the attachment's tint, only the alpha
    // factor.
    return {light, Pack(color.DarkR * factor, color.DarkG * factor, color.DarkB * factor, 0)};
}

void DrawList::OpenBatch(const AtlasPage& page, Blend blend) {
    Part& part = Parts.back();
    const Batch next{page.Material.get(), page.Premultiplied, blend, static_cast<std::uint32_t>(indexCount_), 0};
    // The first picture of a part opens a batch even if the last one is of the same kind, so no
    // batch spans two parts.
    if (part.BatchCount > 0) {
        const Batch& last = Batches.back();
        const auto kind = [](const Batch& batch) {
            return std::tuple(batch.Material, batch.Premultiplied, batch.Blend);
        };
        if (kind(last) == kind(next)) return;
    }
    Batches.push_back(next);
    ++part.BatchCount;
}

Vertex* DrawList::AddVertices(std::size_t count) {
    vertexCount_ += count;
    if (Vertices.size() < vertexCount_) Vertices.resize(vertexCount_);
    // The pointer holds only until the list grows again.
    return &Vertices[vertexCount_ - count];
}

std::uint32_t* DrawList::AddIndices(std::size_t count) {
    indexCount_ += count;
    if (Indices.size() < indexCount_) Indices.resize(indexCount_);
    Batches.back().IndexCount += static_cast<std::uint32_t>(count);
    return &Indices[indexCount_ - count];
}

void DrawList::StartClipping(const Skeleton& skeleton, std::size_t place) {
    const std::vector<int>& order = skeleton.Local().DrawOrder;
    const Skeleton::SlotState& state = skeleton.SlotAt(order[place]);
    const auto& clipping = std::get<ClippingAttachment>(state.Attachment->Content);
    polygon_.clear();
    clipping.Vertices.Place(skeleton.World(skeleton.Data().Slots[order[place]].Bone), skeleton.World(), state.Offsets,
                            [&](Point p) { polygon_.push_back(p); });
    clipper_.SetPolygon(polygon_);
    clipping_ = true;
    // Looks only behind the clipping slot. One that names itself as the end would otherwise stop
    // in the same step of Fill; with -1 it goes on to the last slot.
    const bool endsLater = std::find(order.begin() + place + 1, order.end(), clipping.EndSlot) != order.end();
    clippingEnd_ = endsLater ? clipping.EndSlot : -1;
}

void DrawList::AddClipped(std::span<const Vertex> vertices, std::span<const std::uint32_t> triangles) {
    const auto corner = [&](std::uint32_t i) { return Clipper::Corner{vertices[i].Position, vertices[i].Uv}; };
    for (std::size_t i = 0; i < triangles.size(); i += 3) {
        clipper_.Cut(corner(triangles[i]), corner(triangles[i + 1]), corner(triangles[i + 2]),
                     [&](std::span<const Clipper::Corner> shape) {
                         const auto first = static_cast<std::uint32_t>(vertexCount_);
                         Vertex* out = AddVertices(shape.size());
                         for (const auto& [position, uv] : shape) {
                             *out++ = {position, uv, vertices[0].Light, vertices[0].Dark};
                         }
                         // A convex shape is drawn as a fan around its first corner. Five corners
                         // give three triangles: 0 1 2, 0 2 3 and 0 3 4.
                         std::uint32_t* index = AddIndices(3 * (shape.size() - 2));
                         for (std::uint32_t j = 2; j < shape.size(); ++j) {
                             for (const std::uint32_t k : {0u, j - 1, j}) *index++ = first + k;
                         }
                     });
    }
}

}  // namespace skeleton
