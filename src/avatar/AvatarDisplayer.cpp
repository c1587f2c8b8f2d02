#include "avatar/AvatarDisplayer.h"

namespace game {

namespace {

Ref<AvatarRenderer> MakePart(const std::string& name, SceneObject* parent, const Ref<SkeletonAsset>& skeleton) {
    auto* const part = SceneObject::Create(name, parent)->Add<AvatarRenderer>();
    part->Separators = {"face-split"};
    part->SetAsset(skeleton);
    // A short blend, because loops can end anywhere and the next animation begins at rest.
    part->Animations().DefaultMix = 0.15f;
    return part;
}

}  // namespace

Task<std::shared_ptr<IRuntimeAvatar>> AvatarDisplayer::DisplayAvatar(Avatar data, CancellationToken token) {
    const std::shared_ptr<const BodyType> bodyType = Locator::Get<IDataManager>()->GetByTRN<BodyType>(data.BodyTypeTRN);
    if (!bodyType) {
        LogError("Could not find the body type with the id: " + data.BodyTypeTRN.Value());
        co_return nullptr;
    }
    const auto body = co_await skeletons_->GetSkeleton(bodyType->SpineSkeletonTRN, token);
    const auto head = co_await skeletons_->GetSkeleton(bodyType->SpineHeadSkeletonTRN, token);
    if (token.IsCancelled() || !spawnObject_) co_return nullptr;
    if (!body || !head) {
        LogError("Could not find the skeleton with the id: " +
                 (body ? bodyType->SpineHeadSkeletonTRN : bodyType->SpineSkeletonTRN));
        co_return nullptr;
    }
    // The avatar owns its objects from here on, so they go with it, whatever happens.
    const auto avatar =
        std::make_shared<RuntimeAvatar>(data, bodyType, MakePart(data.TRN + "-body", spawnObject_.Get(), body),
                                        MakePart(data.TRN + "-head", spawnObject_.Get(), head), settings_);
    co_await avatar->Init(token);
    co_return avatar;
}

}  // namespace game
