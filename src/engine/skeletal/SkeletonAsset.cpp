/*
 * Builds a skeleton asset in two stages. One material per atlas page is made first, in the
 * coroutine itself; then the texts are parsed in a pool job that needs those pages. After the wait
 * the result is stored, its remarks are logged and the asset is registered.
 */
#include "engine/skeletal/SkeletonAsset.h"

#include "engine/core/Log.h"
#include "engine/core/Loop.h"
#include "skeleton/ReadSkeleton.h"

namespace engine {

std::vector<skeleton::PageMaterial> SkeletonAsset::AddPages(const Files& files, const Material& material) {
    Name = files.Name;
    std::vector<skeleton::PageMaterial> pages;
    for (const auto& texture : files.Pages) {
        const Ref<Material> page = Material::CopyOf(material);
        page->SetTexture("_MainTex", texture);
        materials_.push_back(page);
        pages.push_back({Wrap(page), texture->Width(), texture->Height()});
    }
    return pages;
}

Task<Ref<SkeletonAsset>> SkeletonAsset::Make(Files files, Ref<Material> material, float scale) {
    auto asset = std::make_unique<SkeletonAsset>();
    const auto pages = asset->AddPages(files, *material);
    // The job captures copies, whose shared pointers keep both texts alive until it is done.
    const auto reading = RunOnPool([files, pages, scale]() -> std::shared_ptr<const skeleton::SkeletonData> {
        const skeleton::Atlas atlas(files.Name + " (atlas)", *files.Atlas, pages);
        return skeleton::ReadSkeleton(files.Name, *files.Skeleton, atlas, scale);
    });
    asset->data_ = co_await reading;
    for (const auto& remark : asset->data_->Remarks) LogWarning(asset->Name + ": " + remark);
    co_return Assets::Add(std::move(asset));
}

}  // namespace engine
