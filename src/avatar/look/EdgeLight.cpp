/*
 * Adds light along the outline of a person to the painted sheet. The constructor poses the looks,
 * notes for each corner its place on the person and on the sheet, and picks the triangles that
 * need light. Paint first has Outline draw the whole person small and make a light texture from
 * it, then lays that light over the picked triangles on the sheet, over several calls if time is
 * short. The sheet must have all its colours before the first call.
 */
#include "avatar/look/EdgeLight.h"

#include <algorithm>

#include "engine/draw/Display.h"
#include "engine/draw/Renderer.h"
#include "skeleton/DrawList.h"

namespace game {

namespace {

/** The lit part of a body, in its units: from the elbows to above the hair. The light fades out downwards. */
const Rect seen{{-1.6f, 6}, {1.6f, 10.8f}};
// The shape of `seen`, 3.2 by 4.8 units, at 60 pixels to a unit. Another shape would stretch the
// person.
constexpr int WIDTH = 192, height = 288;

// Shares count from the top, drawing from the bottom: (0.25, 0.25) on 192 by 288 is (48, 216).
Vec2 OnTexture(Vec2 part, const Texture& texture) {
    return Vec2(part.X, 1 - part.Y) * Vec2(texture.Width(), texture.Height());
}

void DrawInto(Texture& target, const DrawList& list) {
    const Renderer::Into into(target);
    Display::Get()->GetRenderer().Draw(list, View::OfPixels(target.Width(), target.Height()));
}

}  // namespace

EdgeLight::EdgeLight(std::span<const SkeletonLook> looks, std::span<const std::shared_ptr<skeleton::Skin>> skins,
                     std::span<const PixelBox> places, Vec2 sheetSize) {
    // The first look stands as it is. Once a look has the bone "head-link", those after it are
    // placed on that bone, so the body must come before the head.
    Affine toBody;
    for (size_t i = 0; i < looks.size(); ++i) {
        skeleton::Skeleton pose(looks[i].Data);
        pose.Wear(skins[i]);
        pose.Setup();
        pose.Update();
        skeleton::DrawList drawing;
        drawing.Fill(pose);
        const auto first = static_cast<uint32_t>(corners_.size());
        for (const auto& vertex : drawing.Vertices) {
            const Vec2 place = toBody * Vec2(vertex.Position.X, vertex.Position.Y);
            corners_.push_back(
                {Vec2(place.X - seen.Min.X, seen.Max.Y - place.Y) / seen.Size(), Vec2(vertex.Uv.X, vertex.Uv.Y)});
        }
        for (const uint32_t corner : drawing.Indices) triangles_.push_back(first + corner);
        if (const int neck = looks[i].Data->FindBone("head-link"); neck >= 0) {
            const auto place = skeleton::PlaceOf(pose.World(neck));
            toBody = Affine::Of({place.Position.X, place.Position.Y}, place.Rotation, {place.Scale.X, place.Scale.Y});
        }
    }
    for (size_t i = 0; i + 2 < triangles_.size(); i += 3) {
        const Corner &a = corners_[triangles_[i]], &b = corners_[triangles_[i + 1]], &c = corners_[triangles_[i + 2]];
        // Lies wholly below `seen`. It stays in triangles_, which Outline draws, but gets no
        // light.
        if (std::min({a.OnPerson.Y, b.OnPerson.Y, c.OnPerson.Y}) > 1) continue;
        // The middle decides, because corners may lie right on the border between two cuts.
        const Vec2 middle = (a.OnSheet + b.OnSheet + c.OnSheet) / 3 * sheetSize;
        const bool isWanted = std::any_of(places.begin(), places.end(), [&](const PixelBox& box) {
            return Rect{Vec2(box.X, box.Y), Vec2(box.X + box.Width, box.Y + box.Height)}.Contains(middle);
        });
        if (isWanted) lit_.insert(lit_.end(), &triangles_[i], &triangles_[i] + 3);
    }
}

// Runs once, before any new light is on the sheet. The small person is needed only here; light_
// stays for the calls to come.
void EdgeLight::Outline(const Texture& sheet, const Ref<Material>& material) {
    Texture person(WIDTH, height);
    DrawList list;
    const auto vertices = list.AddVertices(corners_.size());
    std::transform(corners_.begin(), corners_.end(), vertices.begin(), [&](const Corner& corner) {
        return Vertex{OnTexture(corner.OnPerson, person), corner.OnSheet, {}};
    });
    list.AddTriangles({.Texture = &sheet}, triangles_);
    DrawInto(person, list);

    light_ = std::make_unique<Texture>(WIDTH, height);
    list.Clear();
    list.AddQuad({&person, material, BlendMode::Replace},
                 {Vec2(0, 0), Vec2(0, height), Vec2(WIDTH, height), Vec2(WIDTH, 0)}, DrawList::WholeTexture, {});
    DrawInto(*light_, list);
}

bool EdgeLight::Paint(Texture& sheet, const Ref<Material>& material, int64_t& pixelsLeft) {
    // Nothing to light, so the outline is not drawn at all.
    if (lit_.empty()) return true;
    if (pixelsLeft <= 0) return false;
    if (!light_) {
        Outline(sheet, material);
        // These 55'296 pixels can use up the rest; the loop below then does nothing and the next
        // call goes on with the triangles.
        pixelsLeft -= WIDTH * height;
    }
    const size_t first = done_;
    float pixels = 0;
    const Vec2 size(sheet.Width(), sheet.Height());
    // done_ stays between calls, so each triangle is lit once. The last one may go a little beyond
    // what is left.
    for (; done_ < lit_.size() && pixels < static_cast<float>(pixelsLeft); done_ += 3) {
        const Vec2 a = corners_[lit_[done_]].OnSheet, b = (corners_[lit_[done_ + 1]].OnSheet - a) * size,
                   c = (corners_[lit_[done_ + 2]].OnSheet - a) * size;
        pixels += std::abs(b.X * c.Y - b.Y * c.X) / 2 / 4;  // a lit pixel costs a quarter of a painted one
    }
    pixelsLeft -= static_cast<int64_t>(pixels);
    if (first < done_) {
        DrawList list;
        const auto vertices = list.AddVertices(corners_.size());
        std::transform(corners_.begin(), corners_.end(), vertices.begin(), [&](const Corner& corner) {
            return Vertex{OnTexture(corner.OnSheet, sheet), corner.OnPerson, {}};
        });
        // Atop leaves the sheet's transparency as it is, so the light stays within the painted
        // shapes.
        list.AddTriangles({.Texture = light_.get(), .Blend = BlendMode::Atop},
                          std::span(lit_).subspan(first, done_ - first));
        DrawInto(sheet, list);
    }
    return done_ == lit_.size();
}

}  // namespace game
