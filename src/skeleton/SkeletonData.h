#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <variant>
#include <vector>

#include "skeleton/Animation.h"
#include "skeleton/Pose.h"
#include "skeleton/Skin.h"

namespace skeleton {

struct Bone {
    std::string Name;
    int Parent = -1;  // precedes its children; -1 for the root
    float Length = 0;
    /** Exists only while a skin that lists it is worn. */
    bool SkinOnly = false;
};

enum class Blend : std::uint8_t { Normal, Additive, Multiply, Screen };

struct Slot {
    std::string Name;
    int Bone = 0;
    skeleton::Blend Blend = Blend::Normal;
    /** Its setup colour has a dark part. */
    bool HasDark = false;
    /** Key of what it shows in the setup pose; empty for nothing. */
    std::string Attachment;
};

/** Turns one bone, or a bone and its child, so that the end reaches the target. */
struct IkConstraint {
    bool Uniform = false;
};

/** Makes bones take over the target's place. */
struct TransformConstraint {
    bool Local = false, Relative = false;
    BonePose Offset{0, 0, 0, 0, 0, 0, 0};
};

/** Lines bones up along the path that the target slot shows. */
struct PathConstraint {
    enum class Spacing : std::uint8_t { Length, Fixed, Percent, Proportional };
    enum class Rotate : std::uint8_t { Tangent, Chain, ChainScale };

    bool PercentPosition = true;
    PathConstraint::Spacing SpacingMode = Spacing::Length;
    PathConstraint::Rotate RotateMode = Rotate::Tangent;
    float Rotation = 0;
};

struct Constraint {
    std::string Name;
    std::variant<IkConstraint, TransformConstraint, PathConstraint> Content;
    std::vector<int> Bones;
    int Target = 0;  // a bone; the slot with the path for a path constraint
    bool SkinOnly = false;
    /** The constrained bones and all that hang on them, parents first. */
    struct AffectedBone {
        int Bone;
        int Place;  // in Bones; -1 when it only hangs on one of them
    };
    std::vector<AffectedBone> Affected;
};

/** First index of each name. */
class NameIndex {
  public:
    void Add(std::string_view name, int index) { indices_.emplace(name, index); }
    /** -1 when there is none. */
    int Find(std::string_view name) const {
        const auto found = indices_.find(name);
        return found == indices_.end() ? -1 : found->second;
    }

  private:
    struct Hash : std::hash<std::string_view> {
        using is_transparent = void;
    };
    std::unordered_map<std::string, int, Hash, std::equal_to<>> indices_;
};

/** All that a skeleton file says. Built once, never changed afterwards, shared by all skeletons that are made of it. */
struct SkeletonData {
    std::string Name;           // the file's
    std::string Version, Hash;  // as the file gives them
    float X = 0, Y = 0, Width = 0, Height = 0;

    std::vector<std::shared_ptr<const AtlasPage>> Pages;  // of the atlas that it was read with
    std::vector<skeleton::Bone> Bones;
    std::vector<skeleton::Slot> Slots;
    std::vector<skeleton::Constraint> Constraints;  // in the order in which they are applied
    std::vector<std::shared_ptr<const Skin>> Skins;
    std::shared_ptr<const Skin> DefaultSkin;  // what every skeleton can show; never null
    std::vector<Event> Events;
    std::vector<Animation> Animations;

    Pose Setup;
    NumberRow Row;
    std::vector<float> SetupNumbers;

    /** What the file contains but cannot be used; each finding once. Worth a warning in the log. */
    std::vector<std::string> Remarks;

    NameIndex BoneNames, SlotNames, SkinNames, AnimationNames;

    /** Exact names. -1 or null when there is none. */
    int FindBone(std::string_view name) const { return BoneNames.Find(name); }
    int FindSlot(std::string_view name) const { return SlotNames.Find(name); }
    std::shared_ptr<const Skin> FindSkin(std::string_view name) const {
        const int skin = SkinNames.Find(name);
        return skin < 0 ? nullptr : Skins[skin];
    }
    const Animation* FindAnimation(std::string_view name) const {
        const int animation = AnimationNames.Find(name);
        return animation < 0 ? nullptr : &Animations[animation];
    }
};

}  // namespace skeleton
