#pragma once

#include <optional>

#include "engine/core/Event.h"
#include "engine/draw/Drawable.h"
#include "engine/skeletal/SkeletonAsset.h"
#include "skeleton/AnimationState.h"
#include "skeleton/DrawList.h"

namespace engine {

/**
 * Shows a skeleton where its object stands, and plays its animations in game time. Animations are applied in OnUpdate;
 * what the caller changes in the pose after that, or in `OnPosed`, is seen in the same frame.
 */
class SkeletonRenderer : public Drawable {
  public:
    /** Names of slots at which the drawing is cut, so that other things can be drawn in between. */
    std::vector<std::string> Separators;
    /** How much the sorting order grows from one part of the drawing to the next. */
    int PartOrderStep = 2;
    float TimeScale = 1;

    /** Replaces what was shown: setup pose, no skin, no animation. None shows nothing. */
    void SetAsset(const Ref<SkeletonAsset>& asset);
    const Ref<SkeletonAsset>& GetAsset() const { return asset_; }

    /** Throw std::logic_error while there is no asset. */
    skeleton::Skeleton& Skeleton() { return Shown().Pose; }
    skeleton::AnimationState& Animations() { return Shown().State; }
    /** On track 0, replacing what played there. False when the skeleton has no such animation. */
    bool Play(std::string_view animation, bool loop);

    /** After the animations wrote their pose, before the world transforms are computed: the place for morphs. */
    Event<> OnPosed;
    /** The names of animation events, as they come. */
    Event<const std::string&> OnEvent;

    void OnUpdate() override;
    void Draw(DrawList& list, const View& view) override;

  private:
    struct Content {
        explicit Content(std::shared_ptr<const skeleton::SkeletonData> data) : Pose(data), State(data) {}
        skeleton::Skeleton Pose;
        skeleton::AnimationState State;
    };
    Content& Shown();

    Ref<SkeletonAsset> asset_;
    std::optional<Content> content_;
    std::vector<int> separators_;
    skeleton::DrawList triangles_;
};
BOOST_DESCRIBE_STRUCT(SkeletonRenderer, (Drawable), (Separators, PartOrderStep, TimeScale))

/** Keeps its object at a bone, in the same frame. */
class BoneFollower : public Component {
  public:
    Ref<SkeletonRenderer> Skeleton;
    std::string Bone;
    bool FollowRotation = true;
    /** Turned over when the bone is. */
    bool FollowFlip = true;
    bool FollowScale = false;

    /** False when the skeleton has no such bone; then the object stays where it is. */
    bool HasBone() const;
    void OnLateUpdate() override;
};
BOOST_DESCRIBE_STRUCT(BoneFollower, (Component), (Skeleton, Bone, FollowRotation, FollowFlip, FollowScale))

}  // namespace engine
