#pragma once

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/core/Json.h"

namespace engine {

struct Vec2 {
    float X = 0, Y = 0;

    friend Vec2 operator+(Vec2 a, Vec2 b) { return {a.X + b.X, a.Y + b.Y}; }
    friend Vec2 operator-(Vec2 a, Vec2 b) { return {a.X - b.X, a.Y - b.Y}; }
    friend Vec2 operator-(Vec2 a) { return {-a.X, -a.Y}; }
    friend Vec2 operator*(Vec2 a, Vec2 b) { return {a.X * b.X, a.Y * b.Y}; }
    friend Vec2 operator*(Vec2 a, float s) { return {a.X * s, a.Y * s}; }
    friend Vec2 operator/(Vec2 a, Vec2 b) { return {a.X / b.X, a.Y / b.Y}; }
    friend Vec2 operator/(Vec2 a, float s) { return {a.X / s, a.Y / s}; }
    Vec2& operator+=(Vec2 b) { return *this = *this + b; }
    Vec2& operator-=(Vec2 b) { return *this = *this - b; }
    friend bool operator==(Vec2, Vec2) = default;
    float Length() const { return std::hypot(X, Y); }
};

struct Vec3 {
    float X = 0, Y = 0, Z = 0;

    Vec3() = default;
    Vec3(float x, float y, float z) : X(x), Y(y), Z(z) {}
    Vec3(Vec2 v, float z = 0) : X(v.X), Y(v.Y), Z(z) {}
    Vec2 XY() const { return {X, Y}; }
    friend Vec3 operator+(Vec3 a, Vec3 b) { return {a.X + b.X, a.Y + b.Y, a.Z + b.Z}; }
    friend Vec3 operator-(Vec3 a, Vec3 b) { return {a.X - b.X, a.Y - b.Y, a.Z - b.Z}; }
    friend Vec3 operator*(Vec3 a, float s) { return {a.X * s, a.Y * s, a.Z * s}; }
    friend bool operator==(Vec3, Vec3) = default;
};

/** An upright rectangle, y up. */
struct Rect {
    Vec2 Min, Max;

    Vec2 Size() const { return Max - Min; }
    float Width() const { return Max.X - Min.X; }
    float Height() const { return Max.Y - Min.Y; }
    Vec2 Center() const { return (Min + Max) / 2; }
    bool Contains(Vec2 p) const { return p.X >= Min.X && p.Y >= Min.Y && p.X < Max.X && p.Y < Max.Y; }
    bool IsEmpty() const { return Max.X <= Min.X || Max.Y <= Min.Y; }
    Rect Intersection(const Rect& other) const {
        return {{std::max(Min.X, other.Min.X), std::max(Min.Y, other.Min.Y)},
                {std::min(Max.X, other.Max.X), std::min(Max.Y, other.Max.Y)}};
    }
    friend bool operator==(const Rect&, const Rect&) = default;
};

/** Maps (x, y) to (A x + C y + X, B x + D y + Y): turned, scaled, moved. */
struct Affine {
    float A = 1, B = 0, C = 0, D = 1, X = 0, Y = 0;

    /** `degrees` counter-clockwise. */
    static Affine Of(Vec2 position, float degrees, Vec2 scale) {
        const float radians = degrees * std::numbers::pi_v<float> / 180;
        const float cos = degrees == 0 ? 1 : std::cos(radians), sin = degrees == 0 ? 0 : std::sin(radians);
        return {cos * scale.X, sin * scale.X, -sin * scale.Y, cos * scale.Y, position.X, position.Y};
    }
    Vec2 operator*(Vec2 p) const { return {A * p.X + C * p.Y + X, B * p.X + D * p.Y + Y}; }
    /** First the right one, then the left one. */
    Affine operator*(const Affine& r) const {
        return {A * r.A + C * r.B, B * r.A + D * r.B,     A * r.C + C * r.D,
                B * r.C + D * r.D, A * r.X + C * r.Y + X, B * r.X + D * r.Y + Y};
    }
    /** How much lengths grow, on the whole. */
    float Scale() const { return std::sqrt(std::abs(A * D - B * C)); }
    /** The map that undoes this one. Where this one flattens everything, it moves all points to the origin. */
    Affine Inverse() const {
        const float det = A * D - B * C;
        if (det == 0) return {0, 0, 0, 0, 0, 0};
        const float i = 1 / det;
        return {D * i, -B * i, -C * i, A * i, (C * Y - D * X) * i, (B * X - A * Y) * i};
    }
    friend bool operator==(const Affine&, const Affine&) = default;
};

/** In files, vectors are lists of numbers, or objects like {"x": 1, "y": 2}; one number stands for all. */
template <>
struct JsonForm<Vec2> {
    static void Read(const json::value& from, Vec2& into);
    static void Write(JsonWriter& writer, const Vec2& value);
};
template <>
struct JsonForm<Vec3> {
    static void Read(const json::value& from, Vec3& into);
    static void Write(JsonWriter& writer, const Vec3& value);
};

}  // namespace engine
