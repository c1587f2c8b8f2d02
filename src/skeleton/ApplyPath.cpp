/*
 * Lays a chain of bones along a path. A Track measures the curves from the points in PathWork,
 * FindSteps() decides how far apart the bones sit, and ApplyPath() turns those distances into
 * places and blends each bone's world transform toward its place. PathWork carries the lengths,
 * steps and places between these stages, so its points must be filled beforehand and the Track
 * must be built before the steps are found.
 */
#include <algorithm>
#include <numeric>

#include "skeleton/Constraints.h"

namespace skeleton {

namespace {

// Measuring and searching a curve use the same division, so the distances of ParameterAt() fit the
// lengths of WholeLength().
constexpr int SPANS = 8;

/** A cubic curve, from its start over two handles to its end. */
struct Curve {
    Point Start, Handle1, Handle2, End;

    Point At(float s) const {
        const float r = 1 - s;
        return Start * (r * r * r) + Handle1 * (3 * r * r * s) + Handle2 * (3 * r * s * s) + End * (s * s * s);
    }
    Point Slope(float s) const {
        const float r = 1 - s;
        return ((Handle1 - Start) * (r * r) + (Handle2 - Handle1) * (2 * r * s) + (End - Handle2) * (s * s)) * 3;
    }
    /** Where the curve heads; also where a handle sits on its point and the slope is nothing. */
    Point Heading(float s) const {
        // The limit is relative to the curve's size, so small paths work like large ones. Below it
        // the direction comes from the farther handle, or from the chord if that handle sits on
        // the end too.
        if (const Point slope = Slope(s); Length(slope) > 1e-6f * Length(End - Start)) return slope;
        if (s > 0.5f) return Handle1 != End ? End - Handle1 : End - Start;
        return Handle2 != Start ? Handle2 - Start : End - Start;
    }
    /** The length of a short stretch, by Gauss's rule with five places. */
    float LengthBetween(float from, float to) const {
        constexpr float PLACES[] = {0, -0.5384693f, 0.5384693f, -0.9061798f, 0.9061798f};
        constexpr float WEIGHTS[] = {0.5688889f, 0.4786287f, 0.4786287f, 0.2369269f, 0.2369269f};
        // The places are given for the range from -1 to 1; these two carry them over to `from` and
        // `to`.
        const float middle = (from + to) / 2, half = (to - from) / 2;
        float sum = 0;
        for (int i = 0; i < 5; ++i) sum += WEIGHTS[i] * Length(Slope(middle + half * PLACES[i]));
        return sum * half;
    }
    float WholeLength() const {
        float sum = 0;
        for (int i = 0; i < SPANS; ++i) sum += LengthBetween(static_cast<float>(i) / SPANS, (i + 1.0f) / SPANS);
        return sum;
    }
    /** The curve parameter at a distance from the start. */
    float ParameterAt(float distance) const {
        // Walks over whole spans first. With spans of length 10, a distance of 25 skips two and
        // leaves 5 to find in the third, where the first estimate is 0.25 + 0.125 * 0.5 = 0.3125.
        for (int i = 0; i < SPANS; ++i) {
            const float from = static_cast<float>(i) / SPANS, to = (i + 1.0f) / SPANS;
            const float length = LengthBetween(from, to);
            if (distance > length) {
                distance -= length;
                continue;
            }
            float s = length > 0 ? from + (to - from) * distance / length : from;
            for (int round = 0; round < 3; ++round) {
                const float speed = Length(Slope(s));
                // A Newton step: the error in length divided by the speed there. The clamp keeps
                // the result inside the span, and a speed of 0 leaves the estimate alone.
                if (speed > 0) s = std::clamp(s - (LengthBetween(from, s) - distance) / speed, from, to);
            }
            return s;
        }
        // Rounding can leave a little distance after the last span; that counts as the curve's
        // end.
        return 1;
    }
};

/** A path as it lies in the world, with its length. */
class Track {
  public:
    // Fills work.Lengths with the distance from the path's start to the end of each curve. Without
    // constant speed the stored lengths serve, which must hold at least one entry per curve. The
    // path needs at least one curve, as Length() reads the last entry. Both references are kept,
    // so the path and the work space must outlive the track.
    Track(const PathAttachment& path, PathWork& work) : path_(path), work_(work) {
        const std::size_t count = path.CurveCount();
        if (!path.ConstantSpeed) {
            work.Lengths.assign(path.Lengths.begin(), path.Lengths.begin() + count);
            return;
        }
        work.Lengths.resize(count);
        float sum = 0;
        for (std::size_t i = 0; i < count; ++i) work.Lengths[i] = sum += CurveAt(i).WholeLength();
    }

    float Length() const { return work_.Lengths.back(); }

    PathWork::Place PlaceAt(float distance) const {
        const float length = Length();
        if (path_.Closed && length > 0) {
            // fmod() keeps the sign, hence the correction: on a length of 100, -30 becomes 70 and
            // 230 becomes 30.
            distance = std::fmod(distance, length);
            if (distance < 0) distance += length;
        } else if (distance < 0) {
            return Beyond(CurveAt(0), 0, distance);
        } else if (distance > length) {
            return Beyond(CurveAt(work_.Lengths.size() - 1), 1, distance - length);
        }
        const auto& lengths = work_.Lengths;
        // Finds the first curve that ends at or after the distance. With ends at 40 and 100, a
        // distance of 70 falls into the second curve, which starts at 40, with a share of 0.5.
        const auto end = std::min(std::ranges::lower_bound(lengths, distance), lengths.end() - 1);
        const float start = end == lengths.begin() ? 0 : *(end - 1);
        const Curve curve = CurveAt(end - lengths.begin());
        const float share = *end > start ? std::clamp((distance - start) / (*end - start), 0.0f, 1.0f) : 0;
        // Without constant speed the share of the length serves directly as curve parameter, so
        // the pace varies along the curve.
        const float s = path_.ConstantSpeed ? curve.ParameterAt(distance - start) : share;
        return {curve.At(s), Angle(curve.Heading(s))};
    }

  private:
    Curve CurveAt(std::size_t index) const {
        const std::vector<Point>& points = work_.Points;
        // Points come in threes: handle before, point, handle after. A curve therefore starts at
        // the second of its three, and the remainder leads the last curve of a closed path back to
        // the beginning: of 6 points, curve 1 takes 4, 5, 0 and 1.
        const std::size_t from = index * 3, to = (from + 3) % points.size();
        return {points[from + 1], points[from + 2], points[to], points[to + 1]};
    }

    /** Straight on from an end of an open path. */
    static PathWork::Place Beyond(const Curve& curve, float end, float distance) {
        const float angle = Angle(curve.Heading(end));
        // A negative distance, before the start, runs backward along the heading.
        return {curve.At(end) + Direction(angle) * distance, angle};
    }

    const PathAttachment& path_;
    PathWork& work_;
};

// Fills `steps` with one distance per bone, from its place to the next one.
void FindSteps(const Constraint& constraint, const ConstraintPose& pose, float pathLength, const BoneWork& bones,
               std::vector<float>& steps) {
    using Spacing = PathConstraint::Spacing;
    const Spacing mode = std::get<PathConstraint>(constraint.Content).SpacingMode;
    steps.clear();
    for (const int bone : constraint.Bones) {
        const float scale = Length(bones.World[bone].XAxis);
        steps.push_back(mode == Spacing::Fixed     ? pose.Spacing
                        : mode == Spacing::Percent ? pose.Spacing * pathLength
                                                   : (bones.Data.Bones[bone].Length + pose.Spacing) * scale);
    }
    if (mode != Spacing::Proportional) return;
    const float sum = std::accumulate(steps.begin(), steps.end(), 0.0f);
    // Stretches the steps to fill the whole path: 20 and 30 on a length of 100 become 40 and 60.
    for (float& step : steps) step = sum > 0 ? step * pathLength / sum : 0;
}

}  // namespace

void ApplyPath(const Constraint& constraint, const ConstraintPose& pose, const PathAttachment& path, PathWork& work,
               BoneWork& bones) {
    if (pose.MixRotation == 0 && pose.MixX == 0 && pose.MixY == 0) return;
    const auto& settings = std::get<PathConstraint>(constraint.Content);
    const Track track(path, work);
    FindSteps(constraint, pose, track.Length(), bones, work.Steps);

    float distance = settings.PercentPosition ? pose.Position * track.Length() : pose.Position;
    work.Places.clear();
    for (const float step : work.Steps) {
        work.Places.push_back(track.PlaceAt(distance));
        distance += step;
    }
    // One place more than there are bones, so that the last bone also has a next place to point
    // at.
    work.Places.push_back(track.PlaceAt(distance));

    bones.MoveInWorld(constraint, [&](int i, Transform world) {
        const PathWork::Place& place = work.Places[i];
        const Point toNext = work.Places[i + 1].Position - place.Position;
        // Two places that coincide give no direction; the path's own heading is used then.
        const bool chained = settings.RotateMode != PathConstraint::Rotate::Tangent && toNext != Point{};

        world.Origin.X += (place.Position.X - world.Origin.X) * pose.MixX;
        world.Origin.Y += (place.Position.Y - world.Origin.Y) * pose.MixY;
        const float wanted = (chained ? Angle(toNext) : place.Angle) + settings.Rotation;
        const float turn = Wrap(wanted - Angle(world.XAxis)) * pose.MixRotation;
        // Both axes turn by the same angle, which keeps the bone's scale and shear.
        world.XAxis = Turn(world.XAxis, turn);
        world.YAxis = Turn(world.YAxis, turn);
        const float length = bones.Data.Bones[constraint.Bones[i]].Length * Length(world.XAxis);
        if (settings.RotateMode == PathConstraint::Rotate::ChainScale && length > 0) {
            // Scales only the x axis: a bone of length 50 with 75 to the next place grows by 1.5
            // at full mix.
            world.XAxis = world.XAxis * (1 + (Length(toNext) / length - 1) * pose.MixRotation);
        }
        return world;
    });
}

}  // namespace skeleton
