#pragma once

#include <memory>
#include <span>
#include <string_view>
#include <vector>

#include "skeleton/Constraints.h"
#include "skeleton/SkeletonData.h"

namespace skeleton {

/**
 * One skeleton on screen: its own pose, skin and colours over shared data.
 *
 * A frame goes: animations write the local pose, then the caller changes what it likes in Local(), then Update()
 * computes where everything is in the world. What nobody writes stays from frame to frame.
 */
class Skeleton {
  public:
    /** What a slot shows now. */
    struct SlotState {
        std::shared_ptr<const skeleton::Attachment> Attachment;  // none: nothing
        std::vector<Point> Offsets;  // of its vertices; empty when they stand as in the file
        int Frame = -1;              // of a sequence of pictures; -1: as in the file
    };

    /** Starts in the setup pose, without a skin, updated. */
    explicit Skeleton(std::shared_ptr<const SkeletonData> data);

    const SkeletonData& Data() const { return *data_; }

    Pose& Local() { return local_; }
    const Pose& Local() const { return local_; }

    /** Back to the file's pose: bones and constraints; slots and draw order; both. Looks attachments up again. */
    void SetupBones();
    void SetupSlots();
    void Setup();

    /**
     * Puts another skin on, or none. From none, slots whose setup attachment the skin has change to it; from another
     * skin, slots that show one of its attachments change to the new skin's under the same key. SetupSlots() brings the
     * rest. The same skin again changes nothing.
     */
    void Wear(std::shared_ptr<const Skin> skin);
    const std::shared_ptr<const Skin>& WornSkin() const { return skin_; }
    /** To be called after the worn skin's bones or constraints were changed. */
    void UpdateActive();

    /** What the slot would show under this key: the worn skin's attachment, else the default skin's, else none. */
    const std::shared_ptr<const Attachment>& FindAttachment(int slot, std::string_view key) const;

    const SlotState& SlotAt(int slot) const { return slots_[slot]; }
    /** Drops the slot's vertex offsets unless both attachments follow the same vertex keys. */
    void Show(int slot, const std::shared_ptr<const Attachment>& attachment);
    void ShowKey(int slot, std::string_view key);
    /** One for each point that vertex keys move, to be filled by the caller, or none at all. */
    std::vector<Point>& Offsets(int slot) { return slots_[slot].Offsets; }
    void SetFrame(int slot, int frame) { slots_[slot].Frame = frame; }

    /** Multiplies the colours of everything drawn. */
    Color Tint;
    /** Applied to the whole skeleton after everything else. */
    Point Position, Scale{1, 1};

    /** Computes the world transforms: bones from the local pose, parents first, then the constraints in their order. */
    void Update();

    /** As of the last update. Bones that the worn skin leaves out have a zero transform. */
    const Transform& World(int bone) const { return world_[bone]; }
    std::span<const Transform> World() const { return world_; }
    /** Local values that lead to the bone's place in the world, constraints included. */
    const BonePose& Applied(int bone) const { return applied_[bone]; }
    bool IsActive(int bone) const { return active_[bone]; }

  private:
    void Apply(int constraint);

    std::shared_ptr<const SkeletonData> data_;
    Pose local_;
    std::vector<BonePose> applied_;
    std::vector<Transform> world_;
    std::vector<SlotState> slots_;
    std::shared_ptr<const Skin> skin_;
    std::vector<std::uint8_t> active_;    // by bone
    std::vector<int> activeConstraints_;  // in their order
    PathWork pathWork_;
};

/** Where an object stands that follows a bone, in the axes of the skeleton's own object. */
struct BonePlace {
    Point Position;
    float Rotation;
    Point Scale;  // y is negative where the bone is mirrored
};
BonePlace PlaceOf(const Transform& bone);

}  // namespace skeleton
