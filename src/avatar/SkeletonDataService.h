#pragma once

#include "avatar/model/Catalogue.h"
#include "content/data/DataManager.h"
#include "engine/skeletal/SkeletonAsset.h"

namespace game {

/** The skeletons of all bodies and heads, by the TRN of their SpineAsset, each made once. */
class SkeletonDataService : public std::enable_shared_from_this<SkeletonDataService> {
  public:
    SkeletonDataService(Records<SpineAsset> spineAssets, Ref<Material> sourceMaterial)
        : spineAssets_(std::move(spineAssets)), sourceMaterial_(std::move(sourceMaterial)) {}
    ~SkeletonDataService() { Clear(); }

    /** Loads all skeletons. If an update has brought any that cannot be read, all are as the game came with them. */
    Task<> PreloadAllSkeletonDataAssets(CancellationToken token);
    /** None when there is no such skeleton, or when it is cancelled. */
    Task<Ref<SkeletonAsset>> GetSkeleton(std::string skeletonTRN, CancellationToken token);

  private:
    Task<> LoadAll(CancellationToken token);
    /** Goes back to the files that the game came with. False when there are none. */
    bool TakeOlderFiles() const;
    void Clear();
    Task<Ref<SkeletonAsset>> Load(std::string skeletonTRN, CancellationToken token);

    const Records<SpineAsset> spineAssets_;
    const Ref<Material> sourceMaterial_;
    std::map<std::string, Ref<SkeletonAsset>> loaded_;
    /** Pictures that skeletons come with, by TRN; several may share one. */
    std::map<std::string, Ref<Texture>> pages_;
};

}  // namespace game
