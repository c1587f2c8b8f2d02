#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "skeleton/Geometry.h"

namespace skeleton {

/** Cuts triangles to a polygon of any shape that does not cross itself. */
class Clipper {
  public:
    struct Corner {
        Point Position, Uv;
    };

    void SetPolygon(std::span<const Point> polygon);

    /** The parts of the triangle inside the polygon: calls take(corners) for each, a convex shape. */
    template <class Take>
    void Cut(const Corner& a, const Corner& b, const Corner& c, Take take) {
        std::size_t first = 0;
        for (const std::size_t end : ends_) {
            CutToPiece(a, b, c, {&corners_[first], end - first});
            if (shape_.size() >= 3) take(std::span<const Corner>(shape_));
            first = end;
        }
    }

  private:
    void AddPiece(std::span<const Point> corners);
    void CutToPiece(const Corner& a, const Corner& b, const Corner& c, std::span<const Point> piece);

    // The polygon as convex pieces, counter-clockwise; the ends are places in corners_.
    std::vector<Point> corners_;
    std::vector<std::size_t> ends_;
    std::vector<Point> rest_;
    std::vector<Corner> shape_, next_;
};

}  // namespace skeleton
