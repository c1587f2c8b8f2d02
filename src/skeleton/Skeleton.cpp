/*
 * Keeps one skeleton's pose, slots and worn skin, and computes the bones' world transforms from
 * them. Setup and skin changes write the local pose and the slots; the skin also decides, through
 * UpdateActive, which bones and constraints take part. Update then works from the local pose on
 * copies, places the active bones, lets the active constraints alter them, and moves the whole
 * result last. Changes to pose, slots or skin therefore show in the world transforms only after
 * the next Update.
 */
#include "skeleton/Skeleton.h"

#include <algorithm>
#include <utility>

namespace skeleton {

Skeleton::Skeleton(std::shared_ptr<const SkeletonData> data)
    : data_(std::move(data)),
      local_(data_->Setup),
      applied_(data_->Setup.Bones),
      world_(data_->Bones.size()),
      slots_(data_->Slots.size()) {
    // Update reads the active lists, and path constraints read the slots, so both are prepared
    // before it.
    UpdateActive();
    SetupSlots();
    Update();
}

void Skeleton::SetupBones() {
    local_.Bones = data_->Setup.Bones;
    local_.Inherits = data_->Setup.Inherits;
    local_.Constraints = data_->Setup.Constraints;
    local_.Switches = data_->Setup.Switches;
}

void Skeleton::SetupSlots() {
    local_.Colors = data_->Setup.Colors;
    local_.DrawOrder = data_->Setup.DrawOrder;
    for (std::size_t slot = 0; slot < slots_.size(); ++slot) {
        // Emptied first, because Show returns early for an attachment that is already there and
        // would keep its offsets and frame.
        Show(static_cast<int>(slot), nullptr);
        ShowKey(static_cast<int>(slot), data_->Slots[slot].Attachment);
    }
}

void Skeleton::Setup() {
    SetupBones();
    SetupSlots();
}

void Skeleton::Wear(std::shared_ptr<const Skin> skin) {
    if (skin == skin_) return;
    const auto former = std::exchange(skin_, std::move(skin));
    // Taking a skin off skips the loop: slots go on showing the former skin's attachments until
    // something else changes them.
    for (int slot = 0; skin_ && slot < static_cast<int>(slots_.size()); ++slot) {
        const auto change = [&](std::string_view key) {
            if (const auto& attachment = skin_->Find(slot, key)) Show(slot, attachment);
        };
        if (!former) {
            change(data_->Slots[slot].Attachment);
            continue;
        }
        const auto entries = former->Entries(slot);
        // Searched by identity, since a slot does not record its key. A slot that shows something
        // from outside the former skin stays as it is.
        const auto shown = std::ranges::find(entries, slots_[slot].Attachment, &Skin::Entry::Attachment);
        if (shown != entries.end() && shown->Attachment) change(shown->Key);
    }
    UpdateActive();
}

void Skeleton::UpdateActive() {
    const std::vector<Bone>& bones = data_->Bones;
    active_.resize(bones.size());
    for (std::size_t i = 0; i < bones.size(); ++i) active_[i] = !bones[i].SkinOnly;
    if (skin_) {
        for (const int listed : skin_->Bones) {
            // A listed bone brings in its ancestors, without which the pass below would switch it
            // off again.
            for (int bone = listed; bone >= 0; bone = bones[bone].Parent) active_[bone] = true;
        }
    }
    // One pass is enough because parents come first. An ordinary bone under an inactive skin-only
    // bone becomes inactive too.
    for (std::size_t i = 1; i < bones.size(); ++i) active_[i] &= active_[bones[i].Parent];

    activeConstraints_.clear();
    const auto isActive = [&](int bone) { return active_[bone] != 0; };
    for (int i = 0; i < static_cast<int>(data_->Constraints.size()); ++i) {
        const Constraint& constraint = data_->Constraints[i];
        const bool worn = !constraint.SkinOnly || (skin_ && std::ranges::count(skin_->Constraints, i) > 0);
        const bool followsPath = std::holds_alternative<PathConstraint>(constraint.Content);
        const int target = followsPath ? data_->Slots[constraint.Target].Bone : constraint.Target;
        // One inactive bone, constrained or target, drops the whole constraint. Ascending indices
        // keep the order of application.
        if (worn && isActive(target) && std::ranges::all_of(constraint.Bones, isActive))
            activeConstraints_.push_back(i);
    }
}

const std::shared_ptr<const Attachment>& Skeleton::FindAttachment(int slot, std::string_view key) const {
    if (skin_) {
        if (const auto& attachment = skin_->Find(slot, key)) return attachment;
    }
    return data_->DefaultSkin->Find(slot, key);
}

void Skeleton::Show(int slot, const std::shared_ptr<const Attachment>& attachment) {
    SlotState& state = slots_[slot];
    if (state.Attachment == attachment) return;
    const auto keysOf = [](const auto& shown) { return shown ? shown->FollowedId : -1; };
    // Attachment ids start at 0, so -1 stands for an empty slot. Going from a mesh with followed
    // id 5 to another with 5 keeps the offsets; going to 7 or to nothing clears them.
    if (keysOf(attachment) < 0 || keysOf(attachment) != keysOf(state.Attachment)) state.Offsets.clear();
    state.Attachment = attachment;
    state.Frame = -1;
}

void Skeleton::ShowKey(int slot, std::string_view key) {
    if (key.empty()) {
        Show(slot, nullptr);
    } else {
        Show(slot, FindAttachment(slot, key));
    }
}

void Skeleton::Update() {
    BoneWork bones{*data_, local_.Inherits, applied_, world_, active_};
    // Constraints work on this copy, so their results do not leak into the local pose and add up
    // from frame to frame.
    std::ranges::copy(local_.Bones, applied_.begin());
    for (std::size_t i = 0; i < world_.size(); ++i) {
        if (active_[i]) {
            bones.Place(static_cast<int>(i));
        } else {
            world_[i] = {{}, {}, {}};
        }
    }
    for (const int constraint : activeConstraints_) Apply(constraint);

    if (Scale == Point{1, 1} && Position == Point{}) return;
    const Transform whole{{Scale.X, 0}, {0, Scale.Y}, Position};
    for (std::size_t i = 0; i < world_.size(); ++i) {
        // An inactive bone must keep its zero transform; multiplied, its origin would land on
        // Position. For an active one, scale 2 and position (10, 0) take the origin (3, 4) to (16,
        // 8).
        if (active_[i]) world_[i] = whole * world_[i];
    }
}

void Skeleton::Apply(int index) {
    const Constraint& constraint = data_->Constraints[index];
    const ConstraintPose& pose = local_.Constraints[index];
    BoneWork bones{*data_, local_.Inherits, applied_, world_, active_};
    if (std::holds_alternative<IkConstraint>(constraint.Content)) {
        ApplyIk(constraint, pose, local_.Switches[index], bones);
    } else if (std::holds_alternative<TransformConstraint>(constraint.Content)) {
        ApplyTransform(constraint, pose, bones);
    } else {
        const SlotState& slot = slots_[constraint.Target];
        const auto* path = slot.Attachment ? std::get_if<PathAttachment>(&slot.Attachment->Content) : nullptr;
        // What the slot shows can change between updates, so this is tested here and not in
        // UpdateActive; without a path the constraint does nothing.
        if (!path) return;
        pathWork_.Points.clear();
        path->Vertices.Place(world_[data_->Slots[constraint.Target].Bone], world_, slot.Offsets,
                             [&](Point p) { pathWork_.Points.push_back(p); });
        ApplyPath(constraint, pose, *path, pathWork_, bones);
    }
}

BonePlace PlaceOf(const Transform& bone) {
    // Lengths are never negative, so a mirrored bone is told by its determinant, and the sign goes
    // to y: axes (0, 2) and (3, 0) give -6 and the scale (2, -3).
    const float mirrored = bone.Determinant() < 0 ? -1 : 1;
    return {bone.Origin, Angle(bone.XAxis), {Length(bone.XAxis), Length(bone.YAxis) * mirrored}};
}

}  // namespace skeleton
