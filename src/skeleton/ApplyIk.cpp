/*
 * Turns one bone, or a pair, toward the place of a target bone. ApplyIk() picks the solver by the
 * number of bones. The solver reads world positions of the target and the first bone, but changes
 * only local poses in `Applied`, so PlaceAffected() has to come last.
 */
#include <algorithm>

#include "skeleton/Constraints.h"

namespace skeleton {

namespace {

float TurnToward(float rotation, float wanted, float mix) { return rotation + Wrap(wanted - rotation) * mix; }

/** The rotation with which the bone's x axis points along `direction`. */
float RotationToward(const BonePose& pose, Point direction) {
    // The x axis points along Rotation + ShearX, and the other way when ScaleX is negative. For a
    // direction of 30, a shear of 10 and a mirrored x this gives 30 - 10 + 180 = 200.
    return Angle(direction) - pose.ShearX + (pose.ScaleX < 0 ? 180 : 0);
}

void ReachWithOne(const Constraint& constraint, const ConstraintPose& mixes, IkSwitches switches, BoneWork& bones) {
    const int bone = constraint.Bones[0];
    const float mix = mixes.MixRotation;
    BonePose& pose = bones.Applied[bone];
    const Transform axes = RotationAxes(bones.Inherits[bone], bones.ParentOf(bone));
    const Point toTarget = axes.VectorBack(bones.World[constraint.Target].Origin - bones.World[bone].Origin);
    const float distance = Length(toTarget);
    // A target on the bone's own origin gives no direction, so the pose stays.
    if (distance == 0) return;
    pose.Rotation = TurnToward(pose.Rotation, RotationToward(pose, toTarget), mix);

    const float length = bones.Data.Bones[bone].Length * std::abs(pose.ScaleX);
    if (length > 0 && ((switches.Compress && distance < length) || (switches.Stretch && distance > length))) {
        // With length 100, distance 150 and a mix of 0.5 the bone grows by 1 + 0.5 * 0.5 = 1.25.
        const float factor = 1 + (distance / length - 1) * mix;
        pose.ScaleX *= factor;
        if (std::get<IkConstraint>(constraint.Content).Uniform) pose.ScaleY *= factor;
    }
}

/** How far a pair of this length reaches for a target: it slows down before it is straight. */
float SoftDistance(float distance, float length, float softness) {
    // With length 100 and softness 10 the slowing begins at 90: distance 100 becomes 90 + 10 - 100
    // / 40 = 97.5, and from 110 on it stays at 100.
    const float excess = distance - (length - softness);
    if (softness <= 0 || excess <= 0) return distance;
    return excess < 2 * softness ? length - softness + excess - excess * excess / (4 * softness) : length;
}

void ReachWithTwo(const Constraint& constraint, const ConstraintPose& mixes, IkSwitches switches, BoneWork& bones) {
    const int upper = constraint.Bones[0], lower = constraint.Bones[1];
    const float mix = mixes.MixRotation;
    BonePose &first = bones.Applied[upper], &second = bones.Applied[lower];
    const Transform axes = RotationAxes(bones.Inherits[upper], bones.ParentOf(upper));
    Point target = axes.VectorBack(bones.World[constraint.Target].Origin - bones.World[upper].Origin);

    const bool uneven = std::abs(std::abs(first.ScaleX) - std::abs(first.ScaleY)) > 1e-4f;
    const bool stretches = switches.Stretch && !uneven && mixes.Softness <= 0;
    first.ShearX = first.ShearY = 0;
    // Puts the knee on the first bone's x axis, so that scaling ScaleX alone lengthens the upper
    // part without changing its direction.
    if (switches.Stretch || uneven) second.Y = 0;

    const Point knee{second.X * first.ScaleX, second.Y * first.ScaleY};
    const float length1 = Length(knee);
    const float length2 = bones.Data.Bones[lower].Length * std::abs(second.ScaleX * first.ScaleX);
    const float reach = length1 + length2, distance = Length(target);
    if (distance > 0) target = target * (SoftDistance(distance, reach, mixes.Softness) / distance);

    float wanted = first.Rotation;
    if (const float d = Length(target); length1 > 0 && d > 0) {
        // Law of cosines for the angle at the upper joint: lengths 3 and 5 with the target at 4
        // give 0, a right angle. Beyond 1 or -1 no triangle exists, and the pair lies straight or
        // folded.
        const float cosine = (length1 * length1 + d * d - length2 * length2) / (2 * length1 * d);
        // Next to a straight line, rounding would bend the pair visibly.
        const float bend = std::abs(cosine) > 1 - 1e-6f ? (cosine < 0 ? 180 : 0) : std::acos(cosine) / DEGREE;
        // The knee may lie off the x axis, so its own angle is taken off as well.
        wanted = Angle(target) - (switches.BendPositive ? bend : -bend) - Angle(knee);
    }
    const Point fromKnee = Turn(target - Turn(knee, wanted), -wanted);
    // Dividing by both scales and multiplying by their product leaves these crossed factors, with
    // no division by zero. `side` restores the direction when that product is negative.
    const Point inFirst{fromKnee.X * first.ScaleY, fromKnee.Y * first.ScaleX};  // undoes the scale, but for a factor
    const float side = first.ScaleX * first.ScaleY < 0 ? -1 : 1;
    if (inFirst != Point{}) second.Rotation = TurnToward(second.Rotation, RotationToward(second, inFirst * side), mix);
    first.Rotation = TurnToward(first.Rotation, wanted, mix);

    if (stretches && reach > 0 && distance > reach) {
        // Measures with the true distance; `target` may already be shortened.
        const float factor = 1 + (distance / reach - 1) * mix;
        first.ScaleX *= factor;
        if (std::get<IkConstraint>(constraint.Content).Uniform) first.ScaleY *= factor;
    }
}

}  // namespace

void ApplyIk(const Constraint& constraint, const ConstraintPose& pose, IkSwitches switches, BoneWork& bones) {
    if (pose.MixRotation == 0) return;
    (constraint.Bones.size() == 1 ? ReachWithOne : ReachWithTwo)(constraint, pose, switches, bones);
    bones.PlaceAffected(constraint);
}

}  // namespace skeleton
