#include "engine/skeletal/SkeletonAsset.h"

#include "engine/core/Log.h"
#include "engine/core/Loop.h"
#include "skeleton/ReadSkeleton.h"

namespace engine {

namespace {

std::shared_ptr<const skeleton::SkeletonData> Read(const std::string& name, const std::string& skeleton,
                                                   const std::string& atlas,
                                                   const std::vector<skeleton::PageMaterial>& pages, float scale) {
    return skeleton::ReadSkeleton(name, skeleton, skeleton::Atlas(name + " (atlas)", atlas, pages), scale);
}

}  // namespace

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

Ref<SkeletonAsset> SkeletonAsset::Finish(std::unique_ptr<SkeletonAsset> asset,
                                         std::shared_ptr<const skeleton::SkeletonData> data) {
    asset->data_ = std::move(data);
    for (const auto& remark : asset->data_->Remarks) LogWarning(asset->Name + ": " + remark);
    return Assets::Add(std::move(asset));
}

Ref<SkeletonAsset> SkeletonAsset::Make(const Files& files, const Ref<Material>& material, float scale) {
    auto asset = std::make_unique<SkeletonAsset>();
    const auto pages = asset->AddPages(files, *material);
    return Finish(std::move(asset), Read(files.Name, files.Skeleton, files.Atlas, pages, scale));
}

Task<Ref<SkeletonAsset>> SkeletonAsset::MakeLater(Files files, Ref<Material> material, float scale) {
    auto asset = std::make_unique<SkeletonAsset>();
    const auto pages = asset->AddPages(files, *material);
    const auto reading =
        RunOnPool([name = std::move(files.Name), skeleton = std::move(files.Skeleton), atlas = std::move(files.Atlas),
                   pages, scale] { return Read(name, skeleton, atlas, pages, scale); });
    co_return Finish(std::move(asset), co_await reading);
}

}  // namespace engine
