/*
 * Finds the triangles of worn meshes that lie under opaque ones in front, and cuts them out of
 * their layers. Each layer with Ink becomes a mesh placed in the setup pose. Where one slot is in
 * front of another in every draw order and always looks the same, the corners of the rear mesh are
 * looked up on the picture of the front one. A triangle goes when all three corners land there,
 * nearly the same bone weights move both pieces, and the picture is solid around them. Matching
 * weights are why a single pose is enough.
 */
#include "avatar/look/HiddenParts.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "skeleton/Skeleton.h"

namespace game {

namespace {

using skeleton::Point;

/** A mesh in the setup pose. */
class Piece {
  public:
    // The layer must hold a mesh, since std::get throws for other kinds of attachment. places_ and
    // movers_ run side by side with one entry for each corner, and PictureAt reads both with the
    // same index.
    Piece(const skeleton::Skeleton& pose, const Layer& layer)
        : content_(layer.Content), mesh_(std::get<skeleton::MeshAttachment>(content_.Shape->Content)) {
        const int bone = pose.Data().Slots[layer.Slot].Bone;
        const skeleton::Vertices& vertices = mesh_.Shape->Vertices;
        vertices.Place(pose.World(bone), pose.World(), {}, [&](Point place) { places_.push_back(place); });
        // Plain corners hang on the slot's own bone with full weight. Written in the same form as
        // weighted ones, they can be compared with these.
        for (size_t i = 0; i < vertices.Plain.size(); ++i) movers_.push_back({{bone, 1}});
        // The influences of all corners lie one after another, and next runs on through them: with
        // counts 2 and 3, the first corner takes entries 0 and 1, the second 2 to 4.
        const auto* next = vertices.Influences.data();
        for (const uint32_t count : vertices.InfluenceCounts) {
            Movers& movers = movers_.emplace_back();
            for (const auto* const end = next + count; next != end; ++next) {
                movers.push_back({static_cast<int>(next->Bone), next->Weight});
            }
        }
        SortTriangles();
    }

    size_t TriangleCount() const { return mesh_.Shape->Triangles.size() / 3; }
    size_t CornerCount() const { return places_.size(); }

    /** The place on this piece's picture at the other's corner. None where it does not reach, or moves differently. */
    std::optional<Point> PictureAt(const Piece& other, size_t corner) const {
        const Point place = other.places_[corner];
        const auto column = ToCell(place.X, left_, right_), row = ToCell(place.Y, bottom_, top_);
        if (!column || !row) return std::nullopt;
        // A cell lists the triangles whose bounding box touches it, so some of them may not
        // contain the place.
        for (const uint32_t triangle : cells_[*row * cells + *column]) {
            const uint32_t* const corners = &mesh_.Shape->Triangles[triangle];
            const Point a = places_[corners[0]], b = places_[corners[1]], c = places_[corners[2]];
            const float area = skeleton::Cross(b - a, c - a);
            // A flat triangle has no area to divide by.
            if (area == 0) continue;
            // The shares say how much each corner counts at the place, and add up to 1. The middle
            // of an edge gives 0.5, 0.5 and 0; outside the triangle at least one is negative.
            const float shares[] = {skeleton::Cross(b - place, c - place) / area,
                                    skeleton::Cross(c - place, a - place) / area,
                                    skeleton::Cross(a - place, b - place) / area};
            // Lets a place on an edge count as inside in spite of rounding, or it could fall
            // between two neighbours.
            constexpr float rounding = -0.001f;
            if (*std::min_element(shares, shares + 3) < rounding) continue;
            // Starts with the weights of the other corner and takes away those of this triangle,
            // blended by the shares. A bone that moves just one of the two sides is left over with
            // its whole weight.
            Movers difference = other.movers_[corner];
            Point uv;
            for (size_t i = 0; i < 3; ++i) {
                uv = uv + mesh_.Frames.front().Uvs[corners[i]] * shares[i];
                for (const auto& [bone, weight] : movers_[corners[i]]) {
                    const auto same = std::find_if(difference.begin(), difference.end(),
                                                   [bone = bone](const auto& one) { return one.Bone == bone; });
                    if (same == difference.end()) {
                        difference.push_back({bone, -weight * shares[i]});
                    } else {
                        same->Weight -= weight * shares[i];
                    }
                }
            }
            float sum = 0;
            for (const auto& [bone, weight] : difference) sum += std::abs(weight);
            // A corner wholly on bone 1, against 0.97 of bone 1 and 0.03 of bone 2, leaves 0.03 +
            // 0.03 = 0.06 and passes; against 0.9 and 0.1 it leaves 0.2 and fails. The first
            // triangle that contains the place decides, and later ones are not tried.
            constexpr float mostDifference = 0.1f;
            return sum > mostDifference ? std::nullopt : std::optional(uv);
        }
        return std::nullopt;
    }

    /** Marks the triangles of the other piece that this one hides. */
    void Hide(const Piece& other, std::vector<bool>& isKept) const {
        std::vector<std::optional<Point>> uvs(other.CornerCount());
        for (size_t i = 0; i < uvs.size(); ++i) uvs[i] = PictureAt(other, i);
        for (size_t i = 0; i < isKept.size(); ++i) {
            const uint32_t* const corners = &other.mesh_.Shape->Triangles[i * 3];
            // isKept carries over from one hiding piece to the next, and what is hidden stays so.
            // All three corners must lie on the same piece: a triangle that two pieces cover
            // between them is kept.
            if (!isKept[i] || !uvs[corners[0]] || !uvs[corners[1]] || !uvs[corners[2]]) continue;
            const Point a = *uvs[corners[0]], b = *uvs[corners[1]], c = *uvs[corners[2]];
            // Pixels by which the two pieces may bend apart between their corners.
            constexpr float reach = 6;
            // The box around the three corners is tested instead of the triangle, which errs
            // towards keeping. Corners at X 10, 20 and 30 need solid ink from 4 to 36.
            isKept[i] =
                !content_.Ink->IsSolidIn({{std::min({a.X, b.X, c.X}) - reach, std::min({a.Y, b.Y, c.Y}) - reach},
                                          {std::max({a.X, b.X, c.X}) + reach, std::max({a.Y, b.Y, c.Y}) + reach}});
        }
    }

  private:
    struct Mover {
        int Bone;
        float Weight;
    };
    using Movers = std::vector<Mover>;

    /** Sorts the triangles into a grid, by where they are. */
    void SortTriangles() {
        for (const Point place : places_) {
            left_ = std::min(left_, place.X), right_ = std::max(right_, place.X);
            bottom_ = std::min(bottom_, place.Y), top_ = std::max(top_, place.Y);
        }
        const auto& triangles = mesh_.Shape->Triangles;
        // The cells store the index of a triangle's first corner, as PictureAt expects. The bounds
        // come from the same places, so ToCell has an answer for every corner here.
        for (uint32_t i = 0; i + 2 < triangles.size(); i += 3) {
            const Point a = places_[triangles[i]], b = places_[triangles[i + 1]], c = places_[triangles[i + 2]];
            const size_t column = *ToCell(std::min({a.X, b.X, c.X}), left_, right_),
                         lastColumn = *ToCell(std::max({a.X, b.X, c.X}), left_, right_),
                         lastRow = *ToCell(std::max({a.Y, b.Y, c.Y}), bottom_, top_);
            for (size_t y = *ToCell(std::min({a.Y, b.Y, c.Y}), bottom_, top_); y <= lastRow; ++y) {
                for (size_t x = column; x <= lastColumn; ++x) cells_[y * cells + x].push_back(i);
            }
        }
    }
    static std::optional<size_t> ToCell(float place, float least, float most) {
        // Put as a negation so that NaN is turned down as well.
        if (!(place >= least && place <= most)) return std::nullopt;
        // Between 0 and 120, a place of 45 gives 4.5 and so cell 4. The far edge, 120, gives 12
        // and is drawn back into the last cell, 11.
        return std::min<size_t>(cells - 1, static_cast<size_t>((place - least) / (most - least) * cells));
    }

    // Must be declared before mesh_, which the constructor binds by way of this member.
    const CutOut content_;
    const skeleton::MeshAttachment& mesh_;
    std::vector<Point> places_;
    std::vector<Movers> movers_;
    static constexpr size_t cells = 12;
    std::vector<uint32_t> cells_[cells * cells];
    float left_ = INFINITY, right_ = -INFINITY, bottom_ = INFINITY, top_ = -INFINITY;
};

/** Knows what animations do to slots. */
class Slots {
  public:
    explicit Slots(const skeleton::SkeletonData& data) : data_(data), orders_{PlacesOf(data.Setup.DrawOrder)} {
        for (const skeleton::Animation& animation : data.Animations) {
            for (const auto& order : animation.DrawOrder.Values) {
                // An empty order names no slots; if it were taken in, IsInFront would read past
                // its end.
                if (!order.empty()) orders_.push_back(PlacesOf(order));
            }
        }
    }

    /** Whether the slot always shows the same opaque mesh, so that it hides what is behind it. */
    bool IsSteady(const Layer& layer) const {
        const skeleton::Slot& slot = data_.Slots[layer.Slot];
        const auto& mesh = std::get<skeleton::MeshAttachment>(layer.Content.Shape->Content);
        if (slot.Attachment != layer.Key || slot.Blend != skeleton::Blend::Normal) return false;
        if (data_.Setup.Colors[layer.Slot].Light.A * mesh.Tint.A < 1) return false;
        // Each slot has SLOT numbers in a row: slot 2 has those from FirstSlot + 2 * SLOT up to,
        // but not including, FirstSlot + 3 * SLOT. An animation with a track for one of them rules
        // the slot out, whatever values it sets.
        const size_t first = data_.Row.FirstSlot + size_t(layer.Slot) * skeleton::NumberRow::SLOT;
        return std::none_of(data_.Animations.begin(), data_.Animations.end(), [&](const auto& animation) {
            return std::any_of(animation.Attachments.begin(), animation.Attachments.end(),
                               [&](const auto& keys) { return keys.Target == layer.Slot; }) ||
                   std::any_of(animation.Numbers.begin(), animation.Numbers.end(), [&](const auto& track) {
                       return track.Number >= first && track.Number < first + skeleton::NumberRow::SLOT;
                   });
        });
    }
    bool IsInFront(int slot, int other) const {
        // What is drawn later lies in front. The strict comparison also says no for a slot against
        // itself, so LeaveOutHidden needs no extra test for a layer meeting itself.
        return std::all_of(orders_.begin(), orders_.end(),
                           [&](const auto& places) { return places[slot] > places[other]; });
    }

  private:
    static std::vector<int> PlacesOf(const std::vector<int>& order) {
        std::vector<int> places(order.size());
        // Turns the list round: the order {2, 0, 1} becomes the places {1, 2, 0}, as slot 2 is
        // drawn first.
        for (size_t i = 0; i < order.size(); ++i) places[order[i]] = static_cast<int>(i);
        return places;
    }

    const skeleton::SkeletonData& data_;
    /** Each slot's place, for each order that there is. */
    std::vector<std::vector<int>> orders_;
};

}  // namespace

void LeaveOutHidden(const std::shared_ptr<const skeleton::SkeletonData>& data, std::span<Layer> layers) {
    const Slots slots(*data);
    const skeleton::Skeleton pose(data);
    std::vector<std::unique_ptr<const Piece>> pieces;
    for (const Layer& layer : layers) {
        // A layer without Ink gets an empty entry, which keeps the indices of pieces and layers
        // equal. It neither hides others nor loses triangles.
        pieces.push_back(layer.Content.Ink ? std::make_unique<Piece>(pose, layer) : nullptr);
    }
    for (size_t i = 0; i < layers.size(); ++i) {
        if (!pieces[i]) continue;
        std::vector<bool> isKept(pieces[i]->TriangleCount(), true);
        for (size_t j = 0; j < layers.size(); ++j) {
            if (!pieces[j] || !slots.IsInFront(layers[j].Slot, layers[i].Slot)) continue;
            if (slots.IsSteady(layers[j])) pieces[j]->Hide(*pieces[i], isKept);
        }
        if (std::find(isKept.begin(), isKept.end(), false) != isKept.end()) {
            // The pieces keep the content they were made from, so a trimmed one still hides others
            // with its whole mesh. That holds because whatever covers the trimmed triangles is in
            // front of those others too.
            layers[i].Content = layers[i].Content.With(isKept);
        }
    }
}

}  // namespace game
