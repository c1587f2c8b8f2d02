#include "avatar/motion/BodyMorphs.h"

#include <algorithm>

#include "avatar/model/FindRecord.h"
#include "engine/core/Format.h"

namespace game {

namespace {

constexpr auto CHANNEL = "AvatarMorphing";

/** The number of a bone's pose that each type changes, or only reads. */
struct Effector {
    MorphTargetType Type;
    float skeleton::BonePose::*Number;
    bool Changes;
};
constexpr Effector EFFECTORS[] = {{MorphTargetType::ScaleX, &skeleton::BonePose::ScaleX, true},
                                  {MorphTargetType::ScaleY, &skeleton::BonePose::ScaleY, true},
                                  {MorphTargetType::MoveX, &skeleton::BonePose::X, false},
                                  {MorphTargetType::MoveY, &skeleton::BonePose::Y, true}};

const Effector* EffectorOf(MorphTargetType type) {
    const auto* const found =
        std::find_if(std::begin(EFFECTORS), std::end(EFFECTORS), [&](const auto& entry) { return entry.Type == type; });
    return found == std::end(EFFECTORS) ? nullptr : found;
}

}  // namespace

const MorphTargetSkeletonValues* GetSkeletonValue(const MorphTargetDefinition& morph, const std::string& skeletonTRN) {
    const auto& all = morph.MorphTargetSkeletonValues;
    const auto found = std::find_if(all.begin(), all.end(),
                                    [&](const auto& values) { return values.SpineSkeletonTrn == skeletonTRN; });
    return found == all.end() ? nullptr : &*found;
}

float BodyMorphs::OriginalValueOf(const MorphTargetDefinition& morph) const {
    const Effector* const effector = EffectorOf(morph.MorphTargetType);
    if (!effector) {
        Debug::LogWarning(Format("There is no single value for morphs of type {0}", EnumName(morph.MorphTargetType)),
                          CHANNEL);
        return 0;
    }
    const skeleton::SkeletonData& data = skeleton_->Skeleton().Data();
    const int bone = data.FindBone(morph.BoneId);
    if (bone >= 0) return data.Setup.Bones[bone].*effector->Number;
    Debug::LogError("Tried to get a bone using an invalid bone name: " + morph.BoneId, CHANNEL);
    return 0;
}

void BodyMorphs::Apply(const MorphTargetDefinition& morph, const MorphTargetSkeletonValues& values, float share) {
    const Effector* const effector = EffectorOf(morph.MorphTargetType);
    if (!effector || !effector->Changes) {
        Debug::LogError("Could not get a morph effector of type " + EnumName(morph.MorphTargetType), CHANNEL);
        return;
    }
    skeleton::Skeleton& pose = skeleton_->Skeleton();
    const int bone = pose.Data().FindBone(morph.BoneId);
    if (bone < 0) {
        Debug::LogError("Tried to morph an invalid bone: " + morph.BoneId, CHANNEL);
        return;
    }
    const float factor = values.DefaultValue + std::lerp(values.MinimumValueDifference, values.MaximumValueDifference,
                                                         std::clamp(share, 0.0f, 1.0f));
    pose.Local().Bones[bone].*effector->Number = pose.Data().Setup.Bones[bone].*effector->Number * factor;
}

void BodyMorphs::Morph(const MorphTargetDefinition& morph, float share, const BodyType& bodyType) {
    const auto* const values = GetSkeletonValue(morph, bodyType.SpineSkeletonTRN);
    if (!values) {
        Debug::LogError(
            "There were no available morph target skeleton values for skeleton trn " + bodyType.SpineSkeletonTRN,
            CHANNEL);
        return;
    }
    Apply(morph, *values, share);
    avatar_.MorphTargetValues.Set(morph.TRN, share);
}

void BodyMorphs::Refresh(const BodyType& bodyType) {
    for (const auto& [trn, morph] : Locator::Get<IDataManager>()->GetByType<MorphTargetDefinition>()) {
        const auto* const values = GetSkeletonValue(*morph, bodyType.SpineSkeletonTRN);
        if (!values) continue;
        if (!avatar_.MorphTargetValues.Contains(trn)) {
            const float original = OriginalValueOf(*morph);
            const float* const wanted = bodyType.InitialMorphTargetValues.Find(trn);
            const float low = original + values->MinimumValueDifference,
                        high = original + values->MaximumValueDifference;
            const float share = high == low ? 0 : ((wanted ? *wanted : original) - low) / (high - low);
            avatar_.MorphTargetValues.Set(trn, std::clamp(share, 0.0f, 1.0f));
        }
        Apply(*morph, *values, avatar_.MorphTargetValues.At(trn));
    }
}

}  // namespace game
