#pragma once

#include <cmath>
#include <numbers>

namespace skeleton {

struct Point {
    float X = 0, Y = 0;

    Point operator+(Point other) const { return {X + other.X, Y + other.Y}; }
    Point operator-(Point other) const { return {X - other.X, Y - other.Y}; }
    Point operator*(float factor) const { return {X * factor, Y * factor}; }
    bool operator==(const Point&) const = default;
};

inline constexpr float DEGREE = std::numbers::pi_v<float> / 180;

inline float Length(Point p) { return std::sqrt(p.X * p.X + p.Y * p.Y); }
inline float Cross(Point a, Point b) { return a.X * b.Y - a.Y * b.X; }
/** Degrees, counter-clockwise from the x axis. */
inline float Angle(Point p) { return std::atan2(p.Y, p.X) / DEGREE; }
inline Point Direction(float degrees) { return {std::cos(degrees * DEGREE), std::sin(degrees * DEGREE)}; }
inline Point Turn(Point p, float degrees) {
    const Point x = Direction(degrees);
    return {p.X * x.X - p.Y * x.Y, p.X * x.Y + p.Y * x.X};
}

/** The same direction as an angle above -180 and up to 180 degrees. Half turns stay positive in spite of rounding. */
inline float Wrap(float degrees) {
    constexpr float ROUNDING = 1e-3f;
    const float turned = std::remainder(degrees, 360.0f);
    return turned <= -180 + ROUNDING ? turned + 360 : turned;
}

/** Axes and an origin: where something stands, how it is turned, stretched and mirrored. */
struct Transform {
    Point XAxis{1, 0}, YAxis{0, 1}, Origin;

    float Determinant() const { return Cross(XAxis, YAxis); }
    Point ApplyToVector(Point v) const { return XAxis * v.X + YAxis * v.Y; }
    Point operator*(Point p) const { return ApplyToVector(p) + Origin; }
    Transform operator*(const Transform& inner) const {
        return {ApplyToVector(inner.XAxis), ApplyToVector(inner.YAxis), *this * inner.Origin};
    }
    /** Undoes ApplyToVector. The zero vector when the axes are flat and nothing can be undone. */
    Point VectorBack(Point v) const {
        const float determinant = Determinant();
        return determinant == 0 ? Point{} : Point{Cross(v, YAxis) / determinant, Cross(XAxis, v) / determinant};
    }
};

}  // namespace skeleton
