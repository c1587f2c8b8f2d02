#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "skeleton/Color.h"

namespace skeleton {

/** Where a bone stands in its parent's axes. Angles in degrees, counter-clockwise. */
struct BonePose {
    float X = 0, Y = 0, Rotation = 0;
    float ScaleX = 1, ScaleY = 1;
    float ShearX = 0, ShearY = 0;
};

/** What a bone takes over from its parent beside the place. */
enum class Inherit : std::uint8_t { Normal, OnlyTranslation, NoRotationOrReflection, NoScale, NoScaleOrReflection };

/** A slot's tint; with a dark colour, that is what black parts of the picture are drawn in. */
struct SlotColor {
    Color Light;
    float DarkR = 0, DarkG = 0, DarkB = 0;
};

/** The numbers of one constraint; which of them have a meaning depends on its kind. */
struct ConstraintPose {
    /** How far the constraint moves each property, from 0 to 1. Inverse kinematics uses the first only. */
    float MixRotation = 1, MixX = 1, MixY = 1, MixScaleX = 1, MixScaleY = 1, MixShearY = 1;
    float Softness = 0;
    float Position = 0, Spacing = 0;
};

/** How inverse kinematics bends and stretches. */
struct IkSwitches {
    bool BendPositive = true, Compress = false, Stretch = false;
};

/** All that animations change of a skeleton, apart from attachments. Lists are in the order of the skeleton data's. */
struct Pose {
    std::vector<BonePose> Bones;
    std::vector<SlotColor> Colors;
    std::vector<ConstraintPose> Constraints;
    std::vector<Inherit> Inherits;     // by bone
    std::vector<IkSwitches> Switches;  // by constraint
    std::vector<int> DrawOrder;        // slots, first drawn first
};

/**
 * The numbers of a pose in one row, which is how animations are mixed: bones, then slots, then constraints, the members
 * of each in the order of its struct. Filled up to a multiple of four.
 */
struct NumberRow {
    static constexpr int BONE = sizeof(BonePose) / sizeof(float);
    static constexpr int SLOT = sizeof(SlotColor) / sizeof(float);
    static constexpr int CONSTRAINT = sizeof(ConstraintPose) / sizeof(float);

    std::size_t FirstSlot = 0, FirstConstraint = 0, Size = 0;

    NumberRow() = default;
    explicit NumberRow(const Pose& pose)
        : FirstSlot(pose.Bones.size() * BONE),
          FirstConstraint(FirstSlot + pose.Colors.size() * SLOT),
          Size((FirstConstraint + pose.Constraints.size() * CONSTRAINT + 3) / 4 * 4) {}

    std::vector<float> Read(const Pose& pose) const;
    /** Writes those numbers for which `chosen` is not 0. */
    void Write(const std::vector<float>& numbers, const std::vector<std::uint8_t>& chosen, Pose& pose) const;
};

}  // namespace skeleton
