/*
 * Makes bones follow the transform of a target bone, with a separate mix for rotation, x, y, both
 * scales and shear. ApplyTransform() chooses between two ways: MoveLocally() changes local poses,
 * which PlaceAffected() has to follow, while MoveInWorld() computes a new world transform for each
 * bone. In both, a relative constraint adds the target's values on top of the bone's own, and
 * otherwise the bone moves toward them.
 */
#include <algorithm>

#include "skeleton/Constraints.h"

namespace skeleton {

namespace {

/** The angle from one axis to the other, beyond a right angle. */
float ShearOf(const Transform& t) { return Wrap(Angle(t.YAxis) - Angle(t.XAxis) - 90); }

// An axis of length 0 has no direction to lengthen, so it stays as it is.
Point Scaled(Point axis, float length) {
    const float present = Length(axis);
    return present == 0 ? axis : axis * (length / present);
}

Transform MoveInWorld(Transform world, const Transform& target, const TransformConstraint& constraint,
                      const ConstraintPose& mix) {
    const BonePose& offset = constraint.Offset;
    const bool relative = constraint.Relative;

    // In a mirrored target angles run the other way round, so the offset changes its sign.
    const float turn = Angle(target.XAxis) + (target.Determinant() < 0 ? -offset.Rotation : offset.Rotation);
    const float angle = Wrap(relative ? turn : turn - Angle(world.XAxis)) * mix.MixRotation;
    world.XAxis = Turn(world.XAxis, angle);
    world.YAxis = Turn(world.YAxis, angle);

    // The offset is measured along the target's axes, so it turns and scales with the target.
    const Point place = target * Point{offset.X, offset.Y};
    world.Origin.X += (relative ? place.X : place.X - world.Origin.X) * mix.MixX;
    world.Origin.Y += (relative ? place.Y : place.Y - world.Origin.Y) * mix.MixY;

    const auto scale = [&](Point axis, Point targetAxis, float more, float share) {
        const float length = Length(axis), wanted = Length(targetAxis) + more;
        // With length 2, wanted 1.5 and a share of 0.5, the relative way gives 2 * 1.25 = 2.5 and
        // the other 2 + (-0.5) * 0.5 = 1.75. A relative scale of 1 changes nothing.
        return Scaled(axis, relative ? length * (1 + (wanted - 1) * share) : length + (wanted - length) * share);
    };
    world.XAxis = scale(world.XAxis, target.XAxis, offset.ScaleX, mix.MixScaleX);
    world.YAxis = scale(world.YAxis, target.YAxis, offset.ScaleY, mix.MixScaleY);

    const float shear = ShearOf(target) + offset.ShearY;
    // Only the y axis turns, so the rotation reached above stays.
    world.YAxis = Turn(world.YAxis, Wrap(relative ? shear : shear - ShearOf(world)) * mix.MixShearY);
    return world;
}

// The same blending on the numbers of the local pose. ShearX is left alone.
void MoveLocally(BonePose& pose, const BonePose& target, const TransformConstraint& constraint,
                 const ConstraintPose& mix) {
    const BonePose& offset = constraint.Offset;
    const bool relative = constraint.Relative;
    const auto add = [&](float& value, float wanted, float share) {
        value += (relative ? wanted : wanted - value) * share;
    };
    const auto turn = [&](float& value, float wanted, float share) {
        value += Wrap(relative ? wanted : wanted - value) * share;
    };
    const auto scale = [&](float& value, float wanted, float share) {
        value = relative ? value * (1 + (wanted - 1) * share) : value + (wanted - value) * share;
    };
    turn(pose.Rotation, target.Rotation + offset.Rotation, mix.MixRotation);
    add(pose.X, target.X + offset.X, mix.MixX);
    add(pose.Y, target.Y + offset.Y, mix.MixY);
    scale(pose.ScaleX, target.ScaleX + offset.ScaleX, mix.MixScaleX);
    scale(pose.ScaleY, target.ScaleY + offset.ScaleY, mix.MixScaleY);
    turn(pose.ShearY, target.ShearY + offset.ShearY, mix.MixShearY);
}

}  // namespace

void ApplyTransform(const Constraint& constraint, const ConstraintPose& pose, BoneWork& bones) {
    const float mixes[] = {pose.MixRotation, pose.MixX, pose.MixY, pose.MixScaleX, pose.MixScaleY, pose.MixShearY};
    // With every mix at 0 nothing would move, so the bones need no new placing.
    if (std::ranges::all_of(mixes, [](float mix) { return mix == 0; })) return;
    const auto& transform = std::get<TransformConstraint>(constraint.Content);
    if (transform.Local) {
        for (const int bone : constraint.Bones) {
            MoveLocally(bones.Applied[bone], bones.Applied[constraint.Target], transform, pose);
        }
        bones.PlaceAffected(constraint);
    } else {
        bones.MoveInWorld(constraint, [&](int, const Transform& world) {
            return MoveInWorld(world, bones.World[constraint.Target], transform, pose);
        });
    }
}

}  // namespace skeleton
