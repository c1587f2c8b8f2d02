/*
 * Cuts a shape down to where its picture has ink, and later moves it onto a sheet. CutOut::Of
 * turns the picture coordinates into pixels and, where the mesh may change, trims it through
 * Sheet, which splits a mesh into corners and triangles, cuts or drops triangles and joins the
 * rest into a new mesh. CutOut::With drops further triangles from such a result, and CutOut::At
 * turns the pixels into shares of the sheet's size. These three work on copies, so a shape that
 * others hold stays as it is.
 */
#include "avatar/look/CutOut.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <map>

namespace game {

namespace {

using skeleton::Point;

// For an empty range the bounds are inside out, from plus to minus infinity, so callers that go on
// to round them must check for that first.
template <class Range>
Rect BoundsOf(const Range& uvs) {
    Rect bounds{{INFINITY, INFINITY}, {-INFINITY, -INFINITY}};
    for (const Point uv : uvs) {
        bounds.Min = {std::min(bounds.Min.X, uv.X), std::min(bounds.Min.Y, uv.Y)};
        bounds.Max = {std::max(bounds.Max.X, uv.X), std::max(bounds.Max.Y, uv.Y)};
    }
    return bounds;
}

/** A mesh taken apart, so that it can be cut. */
class Sheet {
  public:
    // The first corners are plain points. Those after them are moved by bones, and their
    // influences lie in one long list, of which each takes as many as its count says.
    Sheet(const skeleton::MeshShape& shape, std::span<const Point> uvs) : triangles_(shape.Triangles) {
        const skeleton::Vertices& vertices = shape.Vertices;
        const auto* next = vertices.Influences.data();
        for (size_t i = 0; i < uvs.size(); ++i) {
            Corner& corner = corners_.emplace_back(Corner{uvs[i], {}, {}});
            if (i < vertices.Plain.size()) {
                corner.Plain = vertices.Plain[i];
            } else {
                const auto* const end = next + vertices.InfluenceCounts[i - vertices.Plain.size()];
                corner.Influences.assign(next, end);
                next = end;
            }
        }
    }

    /** Cuts off all that lies beyond the limit: above it, or below if `keepAbove`. */
    void Cut(float Point::*axis, float limit, bool keepAbove) {
        // A corner right on the limit counts as above it: it stays with `keepAbove` and goes
        // without.
        const auto isKept = [&](uint32_t i) { return (corners_[i].Uv.*axis >= limit) == keepAbove; };
        std::map<std::pair<uint32_t, uint32_t>, uint32_t> cuts;
        const auto cut = [&](uint32_t a, uint32_t b) {
            // The key has the smaller index first, so two triangles that share an edge also share
            // the new corner on it, and no gap opens between them.
            const auto [place, isNew] = cuts.try_emplace(std::minmax(a, b), static_cast<uint32_t>(corners_.size()));
            if (isNew) {
                const Corner &from = corners_[place->first.first], &to = corners_[place->first.second];
                // One end is kept and the other is not, so they differ along the axis and the
                // division is sound. From 10 to 30 with the limit at 15, the share is 0.25.
                corners_.push_back(Between(from, to, (limit - from.Uv.*axis) / (to.Uv.*axis - from.Uv.*axis)));
            }
            return place->second;
        };
        std::vector<uint32_t> kept;
        for (size_t i = 0; i + 2 < triangles_.size(); i += 3) {
            // Walks round the triangle and collects what is left of it. One kept corner gives
            // three points and one triangle, two give four points and two triangles, none gives
            // nothing. The direction of the walk stays that of the triangle.
            std::vector<uint32_t> outline;
            for (size_t j = 0; j < 3; ++j) {
                const uint32_t a = triangles_[i + j], b = triangles_[i + (j + 1) % 3];
                if (isKept(a)) outline.push_back(a);
                if (isKept(a) != isKept(b)) outline.push_back(cut(a, b));
            }
            for (size_t j = 2; j < outline.size(); ++j) {
                kept.insert(kept.end(), {outline[0], outline[j - 1], outline[j]});
            }
        }
        triangles_ = std::move(kept);
    }

    // `isKept` gets the index of a triangle's first corner, a multiple of three. The list is
    // replaced only after the loop, so `isKept` may look at the triangles through PictureOf.
    template <class IsKept>
    void Keep(IsKept isKept) {
        std::vector<uint32_t> kept;
        for (size_t i = 0; i + 2 < triangles_.size(); i += 3) {
            if (isKept(i)) kept.insert(kept.end(), &triangles_[i], &triangles_[i] + 3);
        }
        triangles_ = std::move(kept);
    }
    /** The part of the picture that the triangle shows which begins at this index. */
    Rect PictureOf(size_t triangle) const {
        return BoundsOf(std::array{corners_[triangles_[triangle]].Uv, corners_[triangles_[triangle + 1]].Uv,
                                   corners_[triangles_[triangle + 2]].Uv});
    }
    /** Makes the mesh, without corners that no triangle needs. */
    std::shared_ptr<const skeleton::MeshShape> Join() const {
        const auto shape = std::make_shared<skeleton::MeshShape>();
        constexpr uint32_t none = UINT32_MAX;
        // First marks the corners in use, then holds their new indices. If only corners 0, 2 and 3
        // of four are used, they become 0, 1 and 2.
        std::vector<uint32_t> places(corners_.size(), none);
        for (const uint32_t corner : triangles_) places[corner] = 0;
        for (size_t i = 0; i < corners_.size(); ++i) {
            if (places[i] == none) continue;
            const Corner& corner = corners_[i];
            places[i] = static_cast<uint32_t>(shape->Uvs.size());
            shape->Uvs.push_back(corner.Uv);
            // Plain points and influences go into separate lists beside the common Uvs. Reading
            // them back takes the plain ones first, which fits a mesh whose corners are all of one
            // kind.
            if (corner.Influences.empty()) {
                shape->Vertices.Plain.push_back(corner.Plain);
            } else {
                auto& influences = shape->Vertices.Influences;
                influences.insert(influences.end(), corner.Influences.begin(), corner.Influences.end());
                shape->Vertices.InfluenceCounts.push_back(static_cast<uint32_t>(corner.Influences.size()));
            }
        }
        for (const uint32_t corner : triangles_) shape->Triangles.push_back(places[corner]);
        return shape;
    }

  private:
    struct Corner {
        Point Uv, Plain;
        std::vector<skeleton::Vertices::Influence> Influences;
    };

    /** The corner at `share` of the line from a to b. Bones move it like that point of the line. */
    static Corner Between(const Corner& a, const Corner& b, float share) {
        const auto between = [share](Point from, Point to) { return from * (1 - share) + to * share; };
        Corner corner{between(a.Uv, b.Uv), between(a.Plain, b.Plain), {}};
        // Adds up by bone, so a bone that moves both ends appears once. Halfway between a corner
        // wholly on bone 1 and one with half on bone 1 and half on bone 2, the weights are 0.75
        // and 0.25, still 1 together.
        const auto add = [&](const Corner& from, float weight) {
            for (const auto& influence : from.Influences) {
                auto& all = corner.Influences;
                auto same = std::find_if(all.begin(), all.end(),
                                         [&](const auto& other) { return other.Bone == influence.Bone; });
                if (same == all.end()) same = all.insert(all.end(), {{}, 0, influence.Bone});
                same->Weighted = same->Weighted + influence.Weighted * weight;
                same->Weight += influence.Weight * weight;
            }
        };
        add(a, 1 - share);
        add(b, share);
        return corner;
    }

    std::vector<Corner> corners_;
    std::vector<uint32_t> triangles_;
};

// Keys can also belong to the shape that this one follows, so both ids count.
bool HasVertexKeys(const skeleton::SkeletonData& data, const skeleton::Attachment& shape) {
    return std::any_of(data.Animations.begin(), data.Animations.end(), [&](const skeleton::Animation& animation) {
        return std::any_of(animation.Vertices.begin(), animation.Vertices.end(), [&](const auto& keys) {
            return keys.AttachmentId == shape.Id || keys.AttachmentId == shape.FollowedId;
        });
    });
}

// Expects picture coordinates in pixels and a mesh with a single frame. The four cuts bring the
// mesh to the rectangle that has ink; sides where the ink reaches the edge need none, which saves
// new corners.
void Trim(skeleton::MeshAttachment& mesh, const InkMap& ink) {
    auto& uvs = mesh.Frames.front().Uvs;
    const Rect all = BoundsOf(uvs), seen = ink.SeenIn(all);
    Sheet sheet(*mesh.Shape, uvs);
    if (seen.Min.X > all.Min.X) sheet.Cut(&Point::X, seen.Min.X, true);
    if (seen.Min.Y > all.Min.Y) sheet.Cut(&Point::Y, seen.Min.Y, true);
    if (seen.Max.X < all.Max.X) sheet.Cut(&Point::X, seen.Max.X, false);
    if (seen.Max.Y < all.Max.Y) sheet.Cut(&Point::Y, seen.Max.Y, false);
    // Within that rectangle there can still be triangles over empty places, such as those in the
    // corner of a round picture.
    sheet.Keep([&](size_t triangle) { return !ink.SeenIn(sheet.PictureOf(triangle)).IsEmpty(); });
    mesh.Shape = sheet.Join();
    // The frame's coordinates go with the corners by index, so they must be replaced together with
    // the mesh.
    uvs = mesh.Shape->Uvs;
}

/** Calls visit(uv) for every corner of every frame. */
template <class Visit>
void ForUvs(skeleton::Attachment& shape, Visit visit) {
    if (auto* const region = std::get_if<skeleton::RegionAttachment>(&shape.Content)) {
        for (auto& frame : region->Frames) std::for_each(frame.Uvs.begin(), frame.Uvs.end(), visit);
    } else if (auto* const mesh = std::get_if<skeleton::MeshAttachment>(&shape.Content)) {
        for (auto& frame : mesh->Frames) std::for_each(frame.Uvs.begin(), frame.Uvs.end(), visit);
    }
}

}  // namespace

CutOut CutOut::Of(const skeleton::SkeletonData& data, const skeleton::Attachment& original, Vec2 size,
                  std::shared_ptr<const InkMap> ink) {
    const auto shape = std::make_shared<skeleton::Attachment>(original);
    // From here on coordinates are in pixels, as the ink map and the packing need them; At turns
    // them back.
    ForUvs(*shape, [&](Point& uv) { uv = {uv.X * size.X, uv.Y * size.Y}; });
    auto* const mesh = std::get_if<skeleton::MeshAttachment>(&shape->Content);
    // Vertex keys and further frames need every vertex, so such shapes stay whole.
    const bool canChange = mesh && mesh->Frames.size() == 1 && !HasVertexKeys(data, original);
    if (canChange && ink) Trim(*mesh, *ink);

    std::vector<Point> uvs;
    ForUvs(*shape, [&](Point uv) { uvs.push_back(uv); });
    // Either the shape has no picture or trimming has left nothing. The empty rectangle then takes
    // no room on the sheet.
    if (uvs.empty()) return {shape, {}, {}};
    const Rect seen = BoundsOf(uvs);
    // One more pixel on each side, for smooth filtering.
    const int left = static_cast<int>(std::floor(seen.Min.X)) - 1, top = static_cast<int>(std::floor(seen.Min.Y)) - 1;
    // Seen from 10.2 to 50.5, the rectangle starts at 9 and is 43 wide. The ink goes along only
    // with a shape that may be cut.
    return {shape,
            {left, top, static_cast<int>(std::ceil(seen.Max.X)) + 1 - left,
             static_cast<int>(std::ceil(seen.Max.Y)) + 1 - top},
            canChange ? std::move(ink) : nullptr};
}

// Only for meshes with one frame; std::get throws for other shapes. `isKept` has an entry for each
// triangle in the present order. Seen stays the same, so the result still fits the place that was
// packed for the whole cut.
CutOut CutOut::With(const std::vector<bool>& isKept) const {
    const auto shape = std::make_shared<skeleton::Attachment>(*Shape);
    auto& mesh = std::get<skeleton::MeshAttachment>(shape->Content);
    Sheet sheet(*mesh.Shape, mesh.Frames.front().Uvs);
    sheet.Keep([&](size_t triangle) { return isKept[triangle / 3]; });
    mesh.Shape = sheet.Join();
    mesh.Frames.front().Uvs = mesh.Shape->Uvs;
    return {shape, Seen, Ink};
}

std::shared_ptr<const skeleton::Attachment> CutOut::At(const PixelBox& place,
                                                       const std::shared_ptr<const skeleton::AtlasRegion>& sheet,
                                                       int paintRow) const {
    const auto placed = std::make_shared<skeleton::Attachment>(*Shape);
    // An empty rectangle would divide by zero here, hence the 1.
    const float scaleX = static_cast<float>(place.Width) / std::max(Seen.Width, 1),
                scaleY = static_cast<float>(place.Height) / std::max(Seen.Height, 1);
    ForUvs(*placed, [&](Point& uv) {
        // With Seen.X at 9, a scale of 0.88 and a place at 200, pixel 59 lands on 244, which is
        // then divided by the sheet's width.
        uv = {((uv.X - Seen.X) * scaleX + place.X) / sheet->Width,
              ((uv.Y - Seen.Y) * scaleY + place.Y) / sheet->Height};
    });
    const auto showSheet = [&](auto& pictured) {
        for (auto& frame : pictured.Frames) frame.Picture = sheet;
        // Undoes the paint's row in the slot's blue: for row 55 that is 200 / 255, and times 255 /
        // 200 it is 1 again. The row must be below 255.
        pictured.Tint.B *= 255.0f / static_cast<float>(255 - paintRow);
    };
    if (auto* const region = std::get_if<skeleton::RegionAttachment>(&placed->Content)) showSheet(*region);
    if (auto* const mesh = std::get_if<skeleton::MeshAttachment>(&placed->Content)) showSheet(*mesh);
    return placed;
}

}  // namespace game
