/*
 * Collects triangles and their styles in memory and turns them into few draw calls. Adding appends
 * vertices and indices and either extends the last item or starts another; a stack of scopes gives
 * each item its place, clip and mask. Content::Prepare then sorts the items by place, joins
 * neighbours that look the same, describes them and uploads everything. It does this again only
 * after the list has changed or the GPU has lost its memory.
 */
#include "engine/draw/DrawList.h"

#include <GLES3/gl3.h>

#include <algorithm>
#include <cstddef>
#include <cstring>
#include <stdexcept>

#include "engine/draw/DrawContent.h"

namespace engine {
namespace {

// With layer and order equal, the greater Z is drawn first, beneath the rest. Of two equal places
// neither comes before the other, so the stable sort leaves them in the order in which they were
// added.
bool ComesBefore(const DrawPlace& a, const DrawPlace& b) {
    if (a.Layer != b.Layer) return a.Layer < b.Layer;
    if (a.Order != b.Order) return a.Order < b.Order;
    return a.Z > b.Z;
}

/** Answers whether the buffer had to grow. */
bool Fill(GLenum target, size_t& capacity, const void* data, size_t size) {
    // Mapping a range of no bytes is an error in OpenGL ES.
    if (size == 0) return false;
    const bool grows = size > capacity;
    if (grows) {
        // At least doubled, so that a list growing little by little seldom needs new memory: from
        // 1000 bytes, a need of 1200 gives 2000 and a need of 3000 gives 3000.
        capacity = std::max(size, capacity * 2);
        glBufferData(target, capacity, nullptr, GL_DYNAMIC_DRAW);
    }
#ifdef __EMSCRIPTEN__
    glBufferSubData(target, 0, size, data);
#else
    // The last picture may still be using the buffer's old content: the driver keeps that apart.
    void* const place = glMapBufferRange(target, 0, size, GL_MAP_WRITE_BIT | GL_MAP_INVALIDATE_BUFFER_BIT);
    if (!place) throw std::runtime_error("The GPU has no memory left");
    std::memcpy(place, data, size);
    glUnmapBuffer(target);
#endif
    return grows;
}

}  // namespace

// These stand here because making and destroying Content takes its full definition. A list that
// was moved from has no content left and can only be destroyed or assigned to.
DrawList::DrawList() : content_(std::make_unique<Content>()) {}
DrawList::~DrawList() = default;
DrawList::DrawList(DrawList&&) noexcept = default;
DrawList& DrawList::operator=(DrawList&&) noexcept = default;

// The vectors keep their memory and the GPU its buffers for the next use. One scope without clip
// or mask remains, since adding reads Scopes.back().
void DrawList::Clear() {
    Content& content = *content_;
    content.Vertices.clear();
    content.Indices.clear();
    content.Items.clear();
    content.Shapes.clear();
    content.Clips.clear();
    content.Masks.clear();
    content.Kept.clear();
    content.Scopes.assign(1, {});
    content.IsPrepared = false;
}

bool DrawList::IsEmpty() const { return content_->Items.empty(); }

void DrawList::SetPlace(const DrawPlace& place) {
    Content::Scope& scope = content_->Scopes.back();
    // What is inside a mask keeps the place that held when the mask began, so that sorting cannot
    // scatter it.
    if (scope.Mask < 0) scope.Place = place;
}

DrawList::Content::Item& DrawList::Content::ItemFor(const DrawStyle& style) {
    const Scope& scope = Scopes.back();
    std::vector<Item>& items = scope.IsShape ? Shapes : Items;
    if (!items.empty()) {
        Item& last = items.back();
        // The item's indices must also end where the new ones will go. Items and Shapes share
        // Indices: if an item has 0 to 5 and a mask's shape then took 6 to 11, 0 + 6 is not 12 and
        // a new item begins.
        if (last.How.Style == style && last.How.Clip == scope.Clip && last.How.Mask == scope.Mask &&
            last.Place == scope.Place && last.Kept < 0 && last.FirstIndex + last.IndexCount == Indices.size()) {
            return last;
        }
    }
    return NewItem(style);
}

DrawList::Content::Item& DrawList::Content::NewItem(const DrawStyle& style) {
    const Scope& scope = Scopes.back();
    // A mask finds its shape by first item and count. This works because no other mask can begin
    // within a shape, so the shape's items lie side by side.
    if (scope.IsShape) ++Masks[scope.Mask].ItemCount;
    const Look look{style, scope.Clip, scope.Mask, bool(style.Texture), bool(style.Material)};
    return (scope.IsShape ? Shapes : Items)
        .emplace_back(Item{scope.Place, look, static_cast<uint32_t>(Indices.size())});
}

template <class Index>
void DrawList::Content::AddTriangles(const DrawStyle& style, std::span<const Index> indices) {
    if (indices.empty()) return;
    IsPrepared = false;
    Item& item = ItemFor(style);
    item.IndexCount += static_cast<uint32_t>(indices.size());
    // The given indices count from the vertices added last: with 8 there before, 0 to 3 become 8
    // to 11.
    for (const Index index : indices) Indices.push_back(static_cast<uint32_t>(FirstVertex + index));
}

std::span<Vertex> DrawList::Add(const DrawStyle& style, size_t vertexCount, std::span<const uint16_t> indices) {
    const std::span<Vertex> vertices = AddVertices(vertexCount);
    content_->AddTriangles(style, indices);
    return vertices;
}

// The span points into Vertices and holds until more are added. Adding triangles does not touch
// Vertices, so Add can still return it afterwards.
std::span<Vertex> DrawList::AddVertices(size_t count) {
    auto& vertices = content_->Vertices;
    content_->FirstVertex = vertices.size();
    vertices.resize(vertices.size() + count);
    return std::span(vertices).last(count);
}

void DrawList::AddTriangles(const DrawStyle& style, std::span<const uint32_t> indices) {
    content_->AddTriangles(style, indices);
}

void DrawList::AddQuad(const DrawStyle& style, const Corners& corners, const Rect& uv, Color32 color) {
    // Both triangles share the diagonal from corner 0 to corner 2; Describe recognises a pane by
    // this order.
    static constexpr uint16_t indices[] = {0, 1, 2, 0, 2, 3};
    const std::span<Vertex> vertices = Add(style, 4, indices);
    vertices[0] = {corners[0], uv.Min, color};
    vertices[1] = {corners[1], {uv.Min.X, uv.Max.Y}, color};
    vertices[2] = {corners[2], uv.Max, color};
    vertices[3] = {corners[3], {uv.Max.X, uv.Min.Y}, color};
}

void DrawList::Add(const DrawList& kept, const Affine& place, const Color& tint) {
    Content& content = *content_;
    content.IsPrepared = false;
    // Just the address of the kept list is stored, so it must stay where it is until this list has
    // been drawn or cleared. Its item has no indices and is not joined with others.
    content.NewItem({}).Kept = static_cast<int>(content.Kept.size());
    content.Kept.push_back({&kept, place, tint});
}

void DrawList::BeginClip(const Rect& rect) {
    Content& content = *content_;
    Content::Scope scope = content.Scopes.back();
    // Each clip is stored already cut by the one around it: along one axis, 5 to 20 within 0 to 10
    // becomes 5 to 10.
    const Rect clip = scope.Clip < 0 ? rect : rect.Intersection(content.Clips[scope.Clip]);
    // A rectangle with its corners in the wrong order would show what lies between the two clips.
    content.Clips.push_back(clip.IsEmpty() ? Rect{} : clip);
    scope.Clip = static_cast<int>(content.Clips.size()) - 1;
    content.Scopes.push_back(scope);
}

void DrawList::BeginMask() {
    Content& content = *content_;
    Content::Scope scope = content.Scopes.back();
    if (scope.IsShape) throw std::logic_error("A mask's shape cannot have a mask itself");
    content.Masks.push_back({scope.Mask, static_cast<int>(content.Shapes.size())});
    scope.Mask = static_cast<int>(content.Masks.size()) - 1;
    // Shape and content share this one scope: BeginMasked just switches it over, and a single End
    // closes both.
    scope.IsShape = true;
    content.Scopes.push_back(scope);
}

void DrawList::BeginMasked() { content_->Scopes.back().IsShape = false; }

void DrawList::End() {
    if (content_->Scopes.size() < 2) throw std::logic_error("Nothing has begun that could end");
    content_->Scopes.pop_back();
}

// Copies the indices to sorted_, which must be empty, in the order of drawing, and packs Items in
// place. The runs lie end to end, so joining only has to raise IndexCount: looks A, A, B with 6
// indices each become A with 12 from 0 and B with 6 from 12. count never passes the item being
// read, so no unread one is overwritten.
void DrawList::Content::Join() {
    size_t count = 0;
    for (const Item& item : Items) {
        const uint32_t first = static_cast<uint32_t>(sorted_.size());
        sorted_.insert(sorted_.end(), Indices.begin() + item.FirstIndex,
                       Indices.begin() + item.FirstIndex + item.IndexCount);
        Item* const last = count > 0 ? &Items[count - 1] : nullptr;
        if (last && last->How == item.How && last->Kept < 0 && item.Kept < 0) {
            last->IndexCount += item.IndexCount;
        } else {
            Items[count] = item;
            Items[count++].FirstIndex = first;
        }
    }
    Items.resize(count);
}

void DrawList::Content::Describe(Item& item) const {
    if (item.Kept >= 0 || item.IndexCount == 0) return;
    uint64_t signature = item.IndexCount;
    const Vec2 first = Vertices[Indices[item.FirstIndex]].Position;
    Rect bounds{first, first};
    uint32_t dark = 0;
    bool isUpright = true;
    uint8_t light = 255, alpha = 255;
    for (uint32_t i = item.FirstIndex; i < item.FirstIndex + item.IndexCount; ++i) {
        const Vertex& vertex = Vertices[Indices[i]];
        static_assert(sizeof(Vertex) == 3 * sizeof(uint64_t));
        uint64_t parts[3];
        std::memcpy(parts, &vertex, sizeof vertex);
        // Mixes what the corners hold, not their indices: the same triangles get the same
        // signature wherever their vertices lie in the list.
        for (const uint64_t part : parts) signature = Mix(signature, part);
        bounds.Min = {std::min(bounds.Min.X, vertex.Position.X), std::min(bounds.Min.Y, vertex.Position.Y)};
        bounds.Max = {std::max(bounds.Max.X, vertex.Position.X), std::max(bounds.Max.Y, vertex.Position.Y)};
        dark |= vertex.Dark.R | vertex.Dark.G | vertex.Dark.B;
        // Stays 255 only while every part is 255; a single 254 clears a bit for good.
        light &= vertex.Color.R & vertex.Color.G & vertex.Color.B & vertex.Color.A;
        alpha &= vertex.Color.A;
    }
    item.Signature = signature;
    item.Bounds = bounds;
    item.HasDark = dark != 0;
    item.HasWhiteCorners = light == 255;
    for (uint32_t i = item.FirstIndex; i < item.FirstIndex + item.IndexCount && isUpright; i += 3) {
        const auto corner = [&](int number) { return Vertices[Indices[i + number]].Position; };
        const auto [a, b, c] = std::tuple(corner(0), corner(1), corner(2));
        // Two corners must share an X and two a Y, exactly. (0, 0), (0, 1), (1, 1) passes; (0,
        // -1), (-1, 0), (0, 1), half of a square turned by 45 degrees, has no two equal Y.
        isUpright = (a.X == b.X || b.X == c.X || c.X == a.X) && (a.Y == b.Y || b.Y == c.Y || c.Y == a.Y);
    }
    item.IsUpright = isUpright;
    const uint32_t* const corners = &Indices[item.FirstIndex];
    // Two triangles on one diagonal make a rectangle only if their third corners differ; otherwise
    // both cover the same half.
    item.IsPane = isUpright && alpha == 255 && item.IndexCount == 6 && corners[0] == corners[3] &&
                  corners[2] == corners[4] && Vertices[corners[1]].Position != Vertices[corners[5]].Position;
}

void DrawList::Content::Prepare(Renderer::Counts& counts) {
    // Has to come before the test of IsPrepared: the vectors still hold the content, and it must
    // be sent again. With capacities of 0, Fill allocates anew.
    if (VertexArray.IsLost()) {
        VertexArray = {};
        VertexBytes = IndexBytes = 0;
        IsPrepared = false;
    }
    if (IsPrepared) return;
    IsPrepared = true;

    const auto before = [](const Item& a, const Item& b) { return ComesBefore(a.Place, b.Place); };
    if (!std::is_sorted(Items.begin(), Items.end(), before)) std::stable_sort(Items.begin(), Items.end(), before);
    sorted_.clear();
    Join();
    // Shapes are neither sorted nor joined, because masks refer to them by number; their indices
    // just move behind those of the items.
    for (Item& shape : Shapes) {
        const auto from = Indices.begin() + shape.FirstIndex;
        shape.FirstIndex = static_cast<uint32_t>(sorted_.size());
        sorted_.insert(sorted_.end(), from, from + shape.IndexCount);
    }
    // From here on each FirstIndex fits Indices, which Describe relies on. sorted_ keeps the old
    // memory for the next time.
    Indices.swap(sorted_);
    for (Item& item : Items) Describe(item);
    for (Item& shape : Shapes) Describe(shape);

    if (!VertexArray) {
        VertexArray = GpuName(GpuName::Kind::VertexArray);
        VertexBuffer = GpuName(GpuName::Kind::Buffer);
        IndexBuffer = GpuName(GpuName::Kind::Buffer);
        glBindVertexArray(VertexArray);
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, IndexBuffer);
        glBindBuffer(GL_ARRAY_BUFFER, VertexBuffer);
        const auto attribute = [](int number, int size, GLenum type, size_t offset) {
            glEnableVertexAttribArray(number);
            // Bytes are normalised, so that the shader sees 255 as 1; floats arrive as they are.
            glVertexAttribPointer(number, size, type, type == GL_UNSIGNED_BYTE, sizeof(Vertex),
                                  reinterpret_cast<const void*>(offset));
        };
        attribute(0, 2, GL_FLOAT, offsetof(Vertex, Position));
        attribute(1, 2, GL_FLOAT, offsetof(Vertex, Uv));
        attribute(2, 4, GL_UNSIGNED_BYTE, offsetof(Vertex, Color));
        attribute(3, 4, GL_UNSIGNED_BYTE, offsetof(Vertex, Dark));
    }
    glBindVertexArray(VertexArray);
    // The vertex array remembers the index buffer and the attributes, but not this binding, which
    // Fill needs. A buffer that grows keeps its name, so the attributes stay valid.
    glBindBuffer(GL_ARRAY_BUFFER, VertexBuffer);
    counts.NewBuffers += Fill(GL_ARRAY_BUFFER, VertexBytes, Vertices.data(), Vertices.size() * sizeof(Vertex));
    counts.NewBuffers += Fill(GL_ELEMENT_ARRAY_BUFFER, IndexBytes, Indices.data(), Indices.size() * sizeof(uint32_t));
    counts.NewVertices += static_cast<int64_t>(Vertices.size());
}

}  // namespace engine
