/*
 * Declares the displayer that turns avatar data into a runtime avatar asynchronously; the skeleton
 * service, spawn object and settings it is given stay fixed for its whole life.
 */
#pragma once

#include "avatar/IAvatarDisplayer.h"
#include "avatar/RuntimeAvatar.h"
#include "avatar/SkeletonDataService.h"

namespace game {

class AvatarDisplayer : public IAvatarDisplayer, public std::enable_shared_from_this<AvatarDisplayer> {
  public:
    AvatarDisplayer(std::shared_ptr<SkeletonDataService> skeletons, Ref<SceneObject> spawnObject,
                    std::shared_ptr<const RuntimeAvatar::Settings> settings)
        : skeletons_(std::move(skeletons)), spawnObject_(std::move(spawnObject)), settings_(std::move(settings)) {}

    Task<std::shared_ptr<IRuntimeAvatar>> DisplayAvatar(Avatar data, CancellationToken token) override;
    Ref<SceneObject> GetSpawnObject() const override { return spawnObject_; }

  private:
    const std::shared_ptr<SkeletonDataService> skeletons_;
    const Ref<SceneObject> spawnObject_;
    // The settings are const behind the pointer too, so sharing them lets nobody change them
    // through it.
    const std::shared_ptr<const RuntimeAvatar::Settings> settings_;
};

}  // namespace game
