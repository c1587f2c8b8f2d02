#pragma once

#include "engine/core/Geometry.h"
#include "framework/Game.h"

namespace game {

/** A vector as saved games hold it: {"X": 0.0, "Y": 1.5, "Z": -10.0}. */
struct SerializedVector3 {
    float X = 0, Y = 0, Z = 0;

    SerializedVector3() = default;
    SerializedVector3(Vec3 vector) : X(vector.X), Y(vector.Y), Z(vector.Z) {}
    Vec3 ToVector3() const { return {X, Y, Z}; }
};
BOOST_DESCRIBE_STRUCT(SerializedVector3, (), (X, Y, Z))

}  // namespace game
