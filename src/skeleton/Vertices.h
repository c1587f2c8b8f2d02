#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "skeleton/Four.h"
#include "skeleton/Geometry.h"

namespace skeleton {

/**
 * Points that move with bones. Plain ones stand in the axes of the slot's bone. Weighted ones are the weighted sum of
 * places that they have in the axes of several bones.
 */
struct Vertices {
    struct Influence {
        Point Weighted;  // the place in the bone's axes, times the weight
        float Weight;
        std::uint32_t Bone;
    };

    std::vector<Point> Plain;
    std::vector<Influence> Influences;
    std::vector<std::uint32_t> InfluenceCounts;  // one for each weighted vertex

    std::size_t Count() const { return Plain.size() + InfluenceCounts.size(); }
    /** How many points vertex keys move: the vertices, or all influences of weighted ones. */
    std::size_t KeyedCount() const { return Plain.size() + Influences.size(); }

    /**
     * Calls take(world position) for each vertex in order. `offsets` are added to the positions first, if there are
     * KeyedCount() of them.
     */
    template <class Take>
    void Place(const Transform& slotBone, std::span<const Transform> bones, std::span<const Point> offsets,
               Take take) const {
        const Transform bone = slotBone;
        if (offsets.size() != KeyedCount()) {
            for (const Point point : Plain) take(bone * point);
            PlaceWeighted(bones, take, [](const Influence& influence) { return LoadFour(&influence); });
        } else {
            for (std::size_t i = 0; i < Plain.size(); ++i) take(bone * (Plain[i] + offsets[i]));
            const Point* offset = offsets.data();
            PlaceWeighted(bones, take, [offset](const Influence& influence) mutable {
                const Point moved = influence.Weighted + *offset++ * influence.Weight;
                return Four{moved.X, moved.Y, influence.Weight, 0};
            });
        }
    }

  private:
    /** Most of a frame is spent here, so the sums of x and y run side by side. */
    template <class Take, class Move>
    void PlaceWeighted(std::span<const Transform> bones, Take take, Move move) const {
        const Influence* next = Influences.data();
        for (const std::uint32_t count : InfluenceCounts) {
            // The lanes hold x and y from the bones' x axes, then from their y axes; of the origins the last two count.
            Four axes{}, origins{};
            for (const Influence* end = next + count; next != end; ++next) {
                const char* bone = reinterpret_cast<const char*>(&bones[next->Bone]);
                const Four influence = move(*next);  // x, y and weight
                axes += LoadFour(bone) * __builtin_shufflevector(influence, influence, 0, 0, 1, 1);
                origins += LoadFour(bone + sizeof(Point)) * __builtin_shufflevector(influence, influence, 2, 2, 2, 2);
            }
            const Four others = axes + origins;
            const Four sum = axes + __builtin_shufflevector(others, others, 2, 3, 2, 3);
            take(Point{sum[0], sum[1]});
        }
    }
};

}  // namespace skeleton
