#pragma once

#include "avatar/model/Avatar.h"
#include "engine/skeletal/SkeletonRenderer.h"

namespace game {

/** Shapes a body by its bones, each morph from 0 to 1, and writes it into the avatar's record. */
class BodyMorphs {
  public:
    BodyMorphs(Ref<SkeletonRenderer> skeleton, Avatar& avatar) : skeleton_(std::move(skeleton)), avatar_(avatar) {}

    void Morph(const MorphTargetDefinition& morph, float share, const BodyType& bodyType);
    /** The bone's place or size as the skeleton's file has it. */
    float OriginalValueOf(const MorphTargetDefinition& morph) const;
    /** Applies all morphs of the catalogue, as the record says, or else the body type. */
    void Refresh(const BodyType& bodyType);

  private:
    void Apply(const MorphTargetDefinition& morph, const MorphTargetSkeletonValues& values, float share);

    const Ref<SkeletonRenderer> skeleton_;
    Avatar& avatar_;
};

/** None when the morph does nothing to this skeleton. */
const MorphTargetSkeletonValues* GetSkeletonValue(const MorphTargetDefinition& morph, const std::string& skeletonTRN);

}  // namespace game
