/*
 * Turns a draw list into commands in picture pixels. The constructor walks the list and enters
 * kept lists recursively, folding their place, tint, clip and mask into the surroundings, so that
 * a command needs no list around it. A list's masks are collected before its items, which look up
 * the area of their mask. Kept lists append to the same vector of masks, so masks are referred to
 * by index. When all areas are known, PlaceMasks lays the masks out on a shared sheet.
 */
#include "engine/draw/DrawPlan.h"

#include <algorithm>
#include <cmath>

#include "engine/draw/Material.h"
#include "engine/draw/Texture.h"

namespace engine {
namespace {

/** The smallest rectangle around `count` points. */
template <class Point>
Rect BoundsOf(size_t count, Point&& point) {
    // Starts from the first point, so `count` must be at least 1.
    Rect bounds{point(0), point(0)};
    for (size_t i = 1; i < count; ++i) {
        const Vec2 p = point(i);
        bounds.Min = {std::min(bounds.Min.X, p.X), std::min(bounds.Min.Y, p.Y)};
        bounds.Max = {std::max(bounds.Max.X, p.X), std::max(bounds.Max.Y, p.Y)};
    }
    return bounds;
}

uint64_t StampOf(const Ref<const Texture>& texture) { return texture ? texture->Stamp() : 0; }

/** Stands for everything that a material adds to the picture. */
uint64_t SignatureOf(const Material& material) {
    // Without a shader only the material's address counts. With one, the shader gives the names
    // and the material the values, so what is set under a name unknown to the shader does not
    // count by itself.
    uint64_t signature = MixValue(0, &material);
    const Ref<Shader> shader = material.GetShader();
    if (!shader) return signature;
    signature = Mix(MixValue(signature, shader.Get()), shader->BitsOf(material.Keywords()));
    for (const auto& [name, value] : shader->Values().Floats) signature = MixValue(signature, material.GetFloat(name));
    for (const auto& [name, value] : shader->Values().Colors) signature = MixValue(signature, material.GetColor(name));
    for (const auto& [name, value] : shader->Values().Textures) {
        signature = Mix(signature, StampOf(material.GetTexture(name)));
    }
    return Mix(signature, static_cast<uint64_t>(material.GetBlend()));
}

}  // namespace

uint64_t SignatureOf(const DrawPlan::Command& command) {
    uint64_t signature = Mix(command.Signature, StampOf(command.Style.Texture));
    if (command.Style.Material) signature = Mix(signature, SignatureOf(*command.Style.Material));
    // The 1 keeps "none" (0) apart from the blend mode whose value is 0.
    signature = Mix(signature, command.Style.Blend ? 1 + static_cast<uint64_t>(*command.Style.Blend) : 0);
    return MixValue(MixValue(MixValue(signature, command.ToPicture), command.Tint), command.Visible);
}

PixelArea PixelArea::Intersection(const PixelArea& other) const {
    // Areas that do not meet get crossed edges: {0, 0, 10, 10} and {20, 20, 30, 30} give {20, 20,
    // 10, 10}. IsEmpty notices, but Size would say 100, so ask IsEmpty first.
    return {std::max(Left, other.Left), std::max(Bottom, other.Bottom), std::min(Right, other.Right),
            std::min(Top, other.Top)};
}

PixelArea PixelArea::Union(const PixelArea& other) const {
    return {std::min(Left, other.Left), std::min(Bottom, other.Bottom), std::max(Right, other.Right),
            std::max(Top, other.Top)};
}

DrawPlan::DrawPlan(const DrawList& list, const Affine& toPicture, int width, int height, Renderer::Counts& counts)
    : Width(width), Height(height), counts_(counts) {
    Collect(list, {toPicture, {}, {0, 0, width, height}}, Commands);
    PlaceMasks();
}

void DrawPlan::Collect(const DrawList& list, const Surroundings& around, PictureVector<Command>& into) {
    DrawList::Content& content = *list.content_;
    content.Prepare(counts_);

    const int firstMask = static_cast<int>(Masks.size());
    // Makes room for all masks of this list at once: they stay together from firstMask on, even
    // when kept lists in their shapes append others.
    Masks.resize(firstMask + content.Masks.size());
    for (size_t i = 0; i < content.Masks.size(); ++i) {
        const auto& [parent, firstItem, itemCount] = content.Masks[i];
        // Built outside the vector, since Collect may enlarge it and move its elements. The parent
        // must come earlier in the list: its depth and area are read here.
        Mask mask{parent < 0 ? around.Mask : firstMask + parent};
        if (mask.Parent >= 0) mask.Depth = Masks[mask.Parent].Depth + 1;
        for (int item = firstItem; item < firstItem + itemCount; ++item) {
            Collect(content, content.Shapes[item], around, mask.Shape);
        }
        for (const Command& command : mask.Shape) {
            // An empty area must not take part in Union: {0, 0, 0, 0} with {50, 50, 60, 60} would
            // reach from 0 to 60.
            mask.Visible = mask.Visible.IsEmpty() ? command.Visible : mask.Visible.Union(command.Visible);
        }
        if (mask.Parent >= 0) mask.Visible = mask.Visible.Intersection(Masks[mask.Parent].Visible);
        Masks[firstMask + i] = std::move(mask);
    }

    for (const auto& item : content.Items) {
        Surroundings inside = around;
        if (item.How.Mask >= 0) {
            inside.Mask = firstMask + item.How.Mask;
            inside.Visible = inside.Visible.Intersection(Masks[inside.Mask].Visible);
        }
        Collect(content, item, inside, into);
    }
}

void DrawPlan::Collect(const DrawList::Content& content, const DrawList::Content::Item& item, Surroundings around,
                       PictureVector<Command>& into) {
    if (item.How.Clip >= 0) {
        // The clip belongs to the outer list, so it is converted before a kept list's `place` is
        // applied. A turned clip becomes the upright rectangle around its corners.
        around.Visible = around.Visible.Intersection(AreaOf(content.Clips[item.How.Clip], around.ToPicture));
    }
    const auto& [style, clip, itsMask, hadTexture, hadMaterial] = item.How;
    // The two flags tell a reference that has become empty from one that was never set; only the
    // former drops the item.
    if (around.Visible.IsEmpty() || (hadTexture && !style.Texture) || (hadMaterial && !style.Material)) return;
    if (item.Kept >= 0) {
        const auto& [list, place, tint] = content.Kept[item.Kept];
        around.ToPicture = around.ToPicture * place;
        around.Tint = around.Tint * tint;
        return Collect(*list, around, into);
    }
    const PixelArea visible = around.Visible.Intersection(AreaOf(item.Bounds, around.ToPicture, Edge::Touched));
    if (visible.IsEmpty()) return;
    const bool isUpright = item.IsUpright && around.ToPicture.B == 0 && around.ToPicture.C == 0;
    const bool covers = item.IsPane && isUpright && around.Mask < 0 && around.Tint.A == 1 && !style.Material &&
                        style.Blend.value_or(BlendMode::Normal) == BlendMode::Normal &&
                        (!style.Texture || style.Texture->IsOpaque());
    // A partly filled pixel still shows what was there before, so edges are rounded inwards here,
    // but outwards for `visible`.
    const PixelArea covered =
        covers ? visible.Intersection(AreaOf(item.Bounds, around.ToPicture, Edge::Inside)) : PixelArea();
    into.push_back({content.VertexArray, item.FirstIndex, item.IndexCount, item.How.Style, around.ToPicture,
                    around.Tint, visible, covered, around.Mask, item.Signature, item.HasDark, item.HasWhiteCorners,
                    isUpright});
}

PixelArea DrawPlan::AreaOf(const Rect& rect, const Affine& toPicture, Edge edge) const {
    const Vec2 corners[] = {rect.Min, {rect.Min.X, rect.Max.Y}, rect.Max, {rect.Max.X, rect.Min.Y}};
    const Rect bounds = BoundsOf(4, [&](size_t i) { return toPicture * corners[i]; });
    // From -1..1 to pixels: with a size of 800, 0 becomes 400. The clamp moves what lies beyond
    // the picture to its border, so a rectangle wholly outside ends up empty.
    const auto place = [](float part, int size) {
        return std::clamp((part + 1) / 2, 0.0f, 1.0f) * static_cast<float>(size);
    };
    const float left = place(bounds.Min.X, Width), bottom = place(bounds.Min.Y, Height);
    const float right = place(bounds.Max.X, Width), top = place(bounds.Max.Y, Height);
    const auto pixel = [](float value) { return static_cast<int>(value); };
    if (edge == Edge::Touched) {
        return {pixel(std::floor(left)), pixel(std::floor(bottom)), pixel(std::ceil(right)), pixel(std::ceil(top))};
    }
    if (edge == Edge::Inside) {
        // A pixel counts as inside when its middle is.
        constexpr float less = 0.4f;
        // 0.4 instead of 0.5 leaves a tenth of a pixel to spare: 10.3 gives 10, but 10.45 gives
        // 11, although the middle of pixel 10 is at 10.5.
        return {pixel(std::ceil(left - less)), pixel(std::ceil(bottom - less)), pixel(std::floor(right + less)),
                pixel(std::floor(top + less))};
    }
    return {pixel(std::round(left)), pixel(std::round(bottom)), pixel(std::round(right)), pixel(std::round(top))};
}

void DrawPlan::PlaceMasks() {
    int left = 0, bottom = 0, top = 0;
    for (Mask& mask : Masks) {
        if (mask.Visible.IsEmpty()) continue;
        const int width = mask.Visible.Right - mask.Visible.Left, height = mask.Visible.Top - mask.Visible.Bottom;
        // Starts a new row above the highest mask so far. With a Width of 800, masks of 500x100,
        // 200x50 and 300x80 go to (0, 0), (500, 0) and (0, 100), and the sheet is 180 high. A mask
        // always fits into a row, as its area was cut to the picture.
        if (left + width > Width) left = 0, bottom = top;
        mask.ShiftX = left - mask.Visible.Left;
        mask.ShiftY = bottom - mask.Visible.Bottom;
        left += width;
        top = std::max(top, bottom + height);
    }
    SheetHeight = top;
}

}  // namespace engine
