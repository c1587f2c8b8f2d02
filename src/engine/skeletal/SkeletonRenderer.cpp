/*
 * Plays, poses and draws a skeleton, and lets other objects follow its bones. Each update advances
 * the animation state, applies it to the pose, computes the world transforms and only then reports
 * events. Drawing turns that pose into triangles, and followers read the same transforms in their
 * late update. Pose and state exist together, from the moment an asset is set.
 */
#include "engine/skeletal/SkeletonRenderer.h"

#include <algorithm>
#include <bit>
#include <cmath>

#include "engine/core/Ambience.h"
#include "engine/core/Time.h"
#include "engine/scene/SceneObject.h"

namespace engine {

REGISTER_COMPONENT(SkeletonRenderer)
REGISTER_COMPONENT(BoneFollower)

namespace {

Vec2 ToVec2(skeleton::Point p) { return {p.X, p.Y}; }

/** The bytes lie in memory as red, green, blue, alpha. */
Color32 ToColor32(uint32_t bytes) { return std::bit_cast<Color32>(bytes); }

BlendMode ToBlendMode(skeleton::Blend blend) {
    switch (blend) {
        case skeleton::Blend::Additive:
            return BlendMode::Additive;
        case skeleton::Blend::Multiply:
            return BlendMode::Multiply;
        case skeleton::Blend::Screen:
            return BlendMode::Screen;
        default:
            return BlendMode::Normal;
    }
}

}  // namespace

void SkeletonRenderer::SetAsset(const Ref<SkeletonAsset>& asset) {
    asset_ = asset;
    content_.reset();
    separators_.clear();
    if (!asset) return;
    content_.emplace(asset->Data());
    // The names are looked up only here, so a change to Separators counts from the next SetAsset.
    for (const auto& name : Separators) separators_.push_back(asset->Data()->FindSlot(name));
}

SkeletonRenderer::Content& SkeletonRenderer::Shown() {
    if (!content_) throw std::logic_error(Object().Path() + " shows no skeleton yet");
    return *content_;
}

bool SkeletonRenderer::Play(std::string_view name, bool loop) {
    const skeleton::Animation* const animation = Shown().Pose.Data().FindAnimation(name);
    if (animation) content_->State.Play(0, *animation, loop);
    return animation != nullptr;
}

void SkeletonRenderer::OnUpdate() {
    if (!content_) return;
    auto& [pose, state] = *content_;
    if (state.JustLoops()) {
        const auto loop = state.Current(0);
        // Without an entry on track 0 the step is 0, yet the pose is still applied below.
        state.Advance(loop ? Ambience::Pass(loop->TrackTime(), loop->Playing().Duration) * TimeScale : 0);
    } else {
        state.Advance(Time::Delta() * TimeScale);
        Ambience::Stir();
    }
    const auto events = state.Apply(pose);
    OnPosed.Notify();
    pose.Update();
    // The names are copied before any handler runs, because a handler may call SetAsset, which
    // destroys the pose and the state that the events came from.
    std::vector<std::string> names;
    for (const auto* const event : events) names.push_back(event->Name);
    for (const auto& name : names) OnEvent.Notify(name);
}

void SkeletonRenderer::Draw(DrawList& list, const View&) {
    if (!content_) return;
    triangles_.Fill(content_->Pose, separators_);
    const Affine& toWorld = Object().ToWorld();
    const auto vertices = list.AddVertices(triangles_.Vertices.size());
    std::transform(triangles_.Vertices.begin(), triangles_.Vertices.end(), vertices.begin(), [&](const auto& from) {
        return Vertex{toWorld * ToVec2(from.Position), ToVec2(from.Uv), ToColor32(from.Light), ToColor32(from.Dark)};
    });
    int order = Order;
    for (const auto& part : triangles_.Parts) {
        list.SetPlace({SortingLayer, order, Object().Position().Z});
        for (const auto& batch : std::span(triangles_.Batches).subspan(part.FirstBatch, part.BatchCount)) {
            // Unwrap dereferences the pointer, so a batch without one must be left out first; the
            // Ref behind it may be empty as well.
            if (!batch.Material) continue;
            const Material* const material = SkeletonAsset::Unwrap(batch.Material).Get();
            if (!material) continue;
            list.AddTriangles({.Material = material, .Blend = ToBlendMode(batch.Blend)},
                              std::span(triangles_.Indices).subspan(batch.FirstIndex, batch.IndexCount));
        }
        // With Order 5 and a step of 2 the parts are drawn at 5, 7 and 9, which leaves 6 and 8 for
        // things in between. A part without batches takes up its step too.
        order += PartOrderStep;
    }
}

bool BoneFollower::HasBone() const {
    // The asset is checked first because Skeleton() throws while there is nothing to show.
    return Skeleton && Skeleton->GetAsset() && Skeleton->Skeleton().Data().FindBone(Bone) >= 0;
}

void BoneFollower::OnLateUpdate() {
    if (!HasBone()) return;
    const skeleton::Skeleton& pose = Skeleton->Skeleton();
    const auto place = skeleton::PlaceOf(pose.World(pose.Data().FindBone(Bone)));
    const SceneObject& body = Skeleton->Object();
    Object().SetPosition({body.ToWorld() * ToVec2(place.Position), Object().Position().Z});
    const auto isMirrored = [](const SceneObject* object) {
        const Affine to = object ? object->ToWorld() : Affine();
        // A negative determinant means mirrored: A = -1, D = 1 and B = C = 0 give -1. An object
        // without a parent counts as not mirrored.
        return to.A * to.D - to.B * to.C < 0;
    };
    // What stands on a mirrored object turns the other way by itself.
    const bool turnsBack = isMirrored(&body) != isMirrored(Object().Parent());
    // With the body at 10 degrees and the bone at 30 this gives 40, or -20 when just one of body
    // and parent is mirrored.
    if (FollowRotation) Object().SetRotation(body.Rotation() + (turnsBack ? -place.Rotation : place.Rotation));
    Vec2 scale = Object().LocalScale();
    // The size comes from the bone and the sign from the object: a bone scale of 2 on an object at
    // -1 gives -2.
    if (FollowScale) scale = {std::copysign(place.Scale.X, scale.X), std::copysign(place.Scale.Y, scale.Y)};
    // This comes after the size is set and changes only the sign of Y: for a bone at -2 and an
    // object at 1, the line above gives 2 and this one -2.
    if (FollowFlip) scale.Y = std::copysign(scale.Y, place.Scale.Y);
    Object().SetLocalScale(scale);
}

}  // namespace engine
