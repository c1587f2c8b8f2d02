#pragma once

#include <span>
#include <vector>

#include "skeleton/BoneTransform.h"
#include "skeleton/SkeletonData.h"

namespace skeleton {

/** The bones of a skeleton in the middle of an update. Constraints change applied poses only. */
struct BoneWork {
    const SkeletonData& Data;
    std::span<const Inherit> Inherits;
    std::span<BonePose> Applied;
    std::span<Transform> World;
    std::span<const std::uint8_t> Active;

    Transform ParentOf(int bone) const {
        const int parent = Data.Bones[bone].Parent;
        return parent < 0 ? Transform{} : World[parent];
    }
    /** From the applied pose to the world. */
    void Place(int bone) { World[bone] = WorldTransform(Applied[bone], Inherits[bone], ParentOf(bone)); }
    void PlaceAffected(const Constraint& constraint) {
        for (const auto [bone, _] : constraint.Affected) {
            if (Active[bone]) Place(bone);
        }
    }
    /**
     * Moves the constrained bones in the world, and with them what hangs on them: move(i, world) answers where the i-th
     * bone goes. Its `world` has the axes from before, but the place to which the bones above have carried it.
     */
    template <class Move>
    void MoveInWorld(const Constraint& constraint, Move move) {
        for (const auto [bone, place] : constraint.Affected) {
            if (!Active[bone]) continue;
            if (place < 0) {
                Place(bone);
                continue;
            }
            const Transform parent = ParentOf(bone);
            BonePose& pose = Applied[bone];
            World[bone].Origin = parent * Point{pose.X, pose.Y};
            World[bone] = Finite(move(place, World[bone]));
            pose = PoseFor(World[bone], Inherits[bone], parent, pose);
        }
    }
};

void ApplyIk(const Constraint& constraint, const ConstraintPose& pose, IkSwitches switches, BoneWork& bones);
void ApplyTransform(const Constraint& constraint, const ConstraintPose& pose, BoneWork& bones);

/** Work space for paths, kept from frame to frame. */
struct PathWork {
    std::vector<Point> Points;   // the path's vertices in the world
    std::vector<float> Lengths;  // from the start to the end of each curve
    std::vector<float> Steps;    // to each bone from the one before
    struct Place {
        Point Position;
        float Angle;
    };
    std::vector<Place> Places;
};
/** Needs work.Points; the rest of the work space is its own. */
void ApplyPath(const Constraint& constraint, const ConstraintPose& pose, const PathAttachment& path, PathWork& work,
               BoneWork& bones);

}  // namespace skeleton
