#pragma once

#include "skeleton/Geometry.h"
#include "skeleton/Pose.h"

namespace skeleton {

/** The matrix of a bone's own rotation, scale and shear, its origin being the bone's place in its parent. */
Transform LocalTransform(const BonePose& pose);

/** The transform itself, or all zeros when its numbers are too large to go on with. */
Transform Finite(const Transform& transform);

/** Where the bone stands in the world. Whatever the numbers, the result is finite. */
Transform WorldTransform(const BonePose& pose, Inherit inherit, const Transform& parent);

/** The pose that leads to the given place: undoes WorldTransform. Flat parents cannot be undone; `pose` stays then. */
BonePose PoseFor(const Transform& world, Inherit inherit, const Transform& parent, const BonePose& pose);

/** The axes in which the bone's own rotation is measured; the parent's, as far as the bone inherits them. */
Transform RotationAxes(Inherit inherit, const Transform& parent);

}  // namespace skeleton
