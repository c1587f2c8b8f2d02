/*
 * Converts between a bone's pose, relative to its parent, and its place in the world.
 * WorldTransform goes one way, combining the local matrix with as much of the parent as the
 * inherit mode lets through; PoseFor goes back, measuring rotation in the axes that RotationAxes
 * gives for the same mode. The modes must therefore be treated alike in both directions. Numbers
 * that grow too large end as zeros one way and as the old pose the other.
 */
#include "skeleton/BoneTransform.h"

namespace skeleton {

namespace {

/** Far beyond any picture, yet so small that the sums and products drawn from it stay finite. */
constexpr float LARGEST = 1e12f;

/** The parent's scale without its rotation and reflection: R(t) diag(q, k) R(-t). */
Transform Unturned(const Transform& parent) {
    const float q = Length(parent.XAxis);
    if (q == 0) return {{}, {}, {}};
    // The determinant is an area, so dividing by one side gives the height across it. For axes (0,
    // 2) and (-3, 0), q is 2 and k is 3, and the result has the axes (3, 0) and (0, 2).
    const float k = std::abs(parent.Determinant()) / q;
    const Point x = parent.XAxis * (1 / q);
    return {
        {q * x.X * x.X + k * x.Y * x.Y, (q - k) * x.X * x.Y}, {(q - k) * x.X * x.Y, q * x.Y * x.Y + k * x.X * x.X}, {}};
}

}  // namespace

Transform Finite(const Transform& t) {
    const float sum = std::abs(t.XAxis.X) + std::abs(t.XAxis.Y) + std::abs(t.YAxis.X) + std::abs(t.YAxis.Y) +
                      std::abs(t.Origin.X) + std::abs(t.Origin.Y);
    // Comparisons with NaN are false, so NaN also leads to zeros.
    return sum < LARGEST ? t : Transform{{}, {}, {}};
}

Transform LocalTransform(const BonePose& pose) {
    const Point x = Direction(pose.Rotation + pose.ShearX);
    // Equal shears keep the axes at a right angle, and a quarter turn of x gives that without
    // rounding.
    const Point y = pose.ShearX == pose.ShearY ? Point{-x.Y, x.X} : Direction(pose.Rotation + 90 + pose.ShearY);
    return {x * pose.ScaleX, y * pose.ScaleY, {pose.X, pose.Y}};
}

Transform WorldTransform(const BonePose& pose, Inherit inherit, const Transform& parent) {
    if (inherit == Inherit::Normal) return Finite(parent * LocalTransform(pose));
    Transform world;
    if (inherit == Inherit::OnlyTranslation) {
        world = LocalTransform(pose);
    } else if (inherit == Inherit::NoRotationOrReflection) {
        world = Unturned(parent) * LocalTransform(pose);
    } else {
        BonePose straight = pose;
        // The rotation goes through the parent separately, as a direction; scale and shear stay in
        // the local matrix.
        straight.Rotation = 0;
        const Transform local = LocalTransform(straight);
        const Point along = parent.ApplyToVector(Direction(pose.Rotation));
        const float length = Length(along);
        // A flat parent may squash the direction to nothing; the bone's own rotation is used then.
        const Point x = length > 0 ? along * (1 / length) : Direction(pose.Rotation);
        const float side = inherit == Inherit::NoScale && parent.Determinant() < 0 ? -1 : 1;
        const Transform turn{x, Point{-x.Y, x.X} * side, {}};
        world = turn * local;
    }
    // Whatever part of the axes is inherited, the place always follows the whole parent.
    world.Origin = parent * Point{pose.X, pose.Y};
    return Finite(world);
}

BonePose PoseFor(const Transform& world, Inherit inherit, const Transform& parent, const BonePose& pose) {
    if (parent.Determinant() == 0) return pose;
    const bool keepsScale = inherit == Inherit::NoScale || inherit == Inherit::NoScaleOrReflection;
    const Transform axes = RotationAxes(inherit, parent);

    // The bone's own matrix; for the modes without scale, the one that it has before it is turned.
    Point x = axes.VectorBack(world.XAxis), y = axes.VectorBack(world.YAxis);
    const float rotation = Angle(x);
    if (keepsScale) {
        const float turned = Angle(world.XAxis);
        // Turning x back onto the horizontal takes out the rotation and leaves scale and shear.
        // The mirroring that WorldTransform added for NoScale is undone after it.
        x = Turn(world.XAxis, -turned);
        y = Turn(world.YAxis, -turned);
        if (inherit == Inherit::NoScale && parent.Determinant() < 0) y.Y = -y.Y;
    }

    BonePose found;
    const Point place = parent.VectorBack(world.Origin - parent.Origin);
    found.X = place.X;
    found.Y = place.Y;
    found.Rotation = rotation;
    found.ScaleX = Length(x);
    // A mirrored matrix is told by a negative ScaleY. For x (2, 0) and y (0, -3), ScaleY is -3 and
    // the angle is taken from (0, 3), so ShearY is 0.
    const float side = Cross(x, y) < 0 ? -1 : 1;
    found.ScaleY = Length(y) * side;
    found.ShearY = Wrap(Angle(y * side) - Angle(x) - 90);
    // One infinite or NaN term spoils the sum, so a single test covers all four.
    const float sum = found.X + found.Y + found.ScaleX + found.ScaleY;
    return std::isfinite(sum) ? found : pose;
}

Transform RotationAxes(Inherit inherit, const Transform& parent) {
    if (inherit == Inherit::OnlyTranslation) return {};
    if (inherit == Inherit::NoRotationOrReflection) return Unturned(parent);
    return {parent.XAxis, parent.YAxis, {}};
}

}  // namespace skeleton
