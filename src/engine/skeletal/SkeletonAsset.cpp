#include "engine/skeletal/SkeletonAsset.h"

#include "engine/core/Log.h"
#include "skeleton/ReadSkeleton.h"

namespace engine {

Ref<SkeletonAsset> SkeletonAsset::Make(const Files& files, const Ref<Material>& material, float scale) {
    auto asset = std::make_unique<SkeletonAsset>();
    asset->Name = files.Name;
    std::vector<skeleton::PageMaterial> pages;
    for (const auto& texture : files.Pages) {
        const Ref<Material> page = Material::CopyOf(*material);
        page->SetTexture("_MainTex", texture);
        asset->materials_.push_back(page);
        pages.push_back({Wrap(page), texture->Width(), texture->Height()});
    }
    const skeleton::Atlas atlas(files.Name + " (atlas)", files.Atlas, pages);
    asset->data_ = skeleton::ReadSkeleton(files.Name, files.Skeleton, atlas, scale);
    for (const auto& remark : asset->data_->Remarks) LogWarning(files.Name + ": " + remark);
    return Assets::Add(std::move(asset));
}

}  // namespace engine
