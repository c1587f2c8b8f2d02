/*
 * Cuts triangles to a polygon by first splitting the polygon into convex pieces and then trimming
 * the triangle edge by edge against each piece. SetPolygon must come before Cut and stores the
 * pieces one after another, each ending where the next begins. The work lists are reused, so the
 * shape handed to the caller lasts only until the next piece is cut.
 */
#include "skeleton/Clipper.h"

#include <algorithm>
#include <array>

namespace skeleton {

namespace {

/** Above 0 when c lies to the left of the way from a to b. */
float Side(Point a, Point b, Point c) { return Cross(b - a, c - a); }

// Positive for counter-clockwise corners, negative for clockwise ones.
float DoubleArea(std::span<const Point> polygon) {
    float sum = 0;
    for (std::size_t i = 0; i < polygon.size(); ++i) {
        sum += Cross(polygon[i] - polygon[0], polygon[(i + 1) % polygon.size()] - polygon[0]);
    }
    return sum;
}

bool IsConvex(std::span<const Point> polygon) {
    const std::size_t count = polygon.size();
    for (std::size_t i = 0; i < count; ++i) {
        if (Side(polygon[i], polygon[(i + 1) % count], polygon[(i + 2) % count]) < 0) return false;
    }
    return true;
}

/** Whether the triangle at corner i can be cut off without cutting into the rest. */
bool IsEar(std::span<const Point> polygon, std::size_t i) {
    const std::size_t count = polygon.size();
    const Point a = polygon[(i + count - 1) % count], b = polygon[i], c = polygon[(i + 1) % count];
    // Hollow and straight corners are no ears.
    if (Side(a, b, c) <= 0) return false;
    return std::ranges::none_of(polygon, [&](Point p) {
        return p != a && p != b && p != c && Side(a, b, p) >= 0 && Side(b, c, p) >= 0 && Side(c, a, p) >= 0;
    });
}

}  // namespace

void Clipper::SetPolygon(std::span<const Point> polygon) {
    corners_.clear();
    ends_.clear();
    rest_.assign(polygon.begin(), polygon.end());
    // All later tests take the left side of an edge as the inside.
    if (DoubleArea(rest_) < 0) std::ranges::reverse(rest_);
    // Each pass drops one corner, so the loop ends. For (0, 0), (4, 0), (1, 1), (0, 4) the corner
    // (4, 0) is the first ear; the triangle left after it is convex and becomes the second piece.
    while (rest_.size() >= 3 && !IsConvex(rest_)) {
        std::size_t ear = 0;
        while (ear < rest_.size() && !IsEar(rest_, ear)) ++ear;
        const std::size_t count = rest_.size();
        if (ear < count) {
            AddPiece(std::array{rest_[(ear + count - 1) % count], rest_[ear], rest_[(ear + 1) % count]});
        } else {
            ear = 0;  // a polygon that crosses itself: go on without the corner
        }
        rest_.erase(rest_.begin() + ear);
    }
    if (rest_.size() >= 3) AddPiece(rest_);
}

void Clipper::AddPiece(std::span<const Point> corners) {
    corners_.insert(corners_.end(), corners.begin(), corners.end());
    ends_.push_back(corners_.size());
}

void Clipper::CutToPiece(const Corner& a, const Corner& b, const Corner& c, std::span<const Point> piece) {
    shape_.assign({a, b, c});
    for (std::size_t i = 0; i < piece.size() && !shape_.empty(); ++i) {
        const Point from = piece[i], to = piece[(i + 1) % piece.size()];
        next_.clear();
        for (std::size_t j = 0; j < shape_.size(); ++j) {
            const Corner &start = shape_[j], &end = shape_[(j + 1) % shape_.size()];
            const float startSide = Side(from, to, start.Position), endSide = Side(from, to, end.Position);
            if (startSide >= 0) next_.push_back(start);
            if ((startSide >= 0) == (endSide >= 0)) continue;
            // The two sides differ in sign, so the divisor is not zero. Sides 6 and -2 put the
            // crossing at 0.75 of the way.
            const float way = startSide / (startSide - endSide);
            next_.push_back(
                {start.Position + (end.Position - start.Position) * way, start.Uv + (end.Uv - start.Uv) * way});
        }
        // What is left after this edge is the input for the next one.
        std::swap(shape_, next_);
    }
}

}  // namespace skeleton
