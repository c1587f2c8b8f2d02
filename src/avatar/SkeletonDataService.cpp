#include "avatar/SkeletonDataService.h"

#include "avatar/look/Loans.h"
#include "engine/draw/Display.h"
#include "engine/draw/Renderer.h"

namespace game {

namespace {

void Destroy(const Ref<SkeletonAsset>& skeleton) {
    if (!skeleton) return;
    for (const auto& material : skeleton->PageMaterials()) Assets::Destroy(material);
    Assets::Destroy(skeleton);
}

}  // namespace

void SkeletonDataService::Clear() {
    for (const auto& [trn, skeleton] : std::exchange(loaded_, {})) Destroy(skeleton);
    for (const auto& [trn, page] : std::exchange(pages_, {})) Assets::Destroy(page);
}

Task<> SkeletonDataService::PreloadAllSkeletonDataAssets(CancellationToken token) {
    try {
        co_return co_await LoadAll(token);
    } catch (const std::exception& error) {
        // All skeletons go back together, since they share their atlas and its pictures.
        if (token.IsCancelled() || !TakeOlderFiles()) throw;
        Debug::LogException("The latest skeletons cannot be used", DebugChannels::FILES, error);
    }
    Clear();
    co_await LoadAll(token);
}

Task<> SkeletonDataService::LoadAll(CancellationToken token) {
    std::vector<Task<Ref<SkeletonAsset>>> loads;
    for (const auto& [trn, record] : spineAssets_) loads.push_back(Load(trn, token));
    co_await AwaitAll(std::move(loads));
}

bool SkeletonDataService::TakeOlderFiles() const {
    std::set<std::string> files;
    for (const auto& [trn, record] : spineAssets_) {
        files.insert({record->AtlasTRN, record->SkeletonTRN});
        files.insert(record->TextureTRNs.begin(), record->TextureTRNs.end());
    }
    const auto assets = Locator::Get<IAssetManager>();
    return std::count_if(files.begin(), files.end(), [&](const auto& trn) { return assets->TakeOlderAsset(trn); }) > 0;
}

Task<Ref<SkeletonAsset>> SkeletonDataService::GetSkeleton(std::string skeletonTRN, CancellationToken token) {
    const auto known = loaded_.find(skeletonTRN);
    if (known != loaded_.end()) co_return known->second;
    if (!spineAssets_.Contains(skeletonTRN)) co_return nullptr;
    co_return co_await Load(skeletonTRN, token);
}

Task<Ref<SkeletonAsset>> SkeletonDataService::Load(std::string skeletonTRN, CancellationToken token) {
    const std::shared_ptr<const SpineAsset> record = spineAssets_.At(skeletonTRN);
    const auto assets = Locator::Get<IAssetManager>();
    Loans loans;
    const auto loadingAtlas = assets->GetAsset<std::string>(record->AtlasTRN, token);
    const auto loadingSkeleton = assets->GetAsset<std::string>(record->SkeletonTRN, token);
    const auto loadingPages = loans.Borrow({record->TextureTRNs.begin(), record->TextureTRNs.end()});
    const auto atlas = co_await loadingAtlas, skeleton = co_await loadingSkeleton;
    const Loans::Textures pages = co_await loadingPages;
    if (token.IsCancelled()) co_return nullptr;
    if (const auto known = loaded_.find(skeletonTRN); known != loaded_.end()) co_return known->second;
    if (!atlas || !skeleton) throw std::runtime_error("The skeleton " + skeletonTRN + " lacks its atlas or its file");
    for (const auto& trn : {record->AtlasTRN, record->SkeletonTRN}) assets->UnloadAsset(trn);

    // The skeletons have copies of their own, for the content's pictures come and go.
    SkeletonAsset::Files files{skeletonTRN, skeleton, atlas, {}};
    Renderer& renderer = Display::Get()->GetRenderer();
    for (const auto& trn : record->TextureTRNs) {
        const Ref<Texture> page = pages.at(trn);
        if (!page) throw std::runtime_error("The skeleton " + skeletonTRN + " lacks its picture " + trn);
        Ref<Texture>& own = pages_[trn];
        if (!own) own = Assets::Add(renderer.Process(*page, *Material::Plain()));
        files.Pages.push_back(own);
    }
    const Ref<SkeletonAsset> made = co_await SkeletonAsset::Make(std::move(files), sourceMaterial_);
    // When two calls made the same skeleton, the first one stays.
    const auto [known, isNew] = loaded_.try_emplace(skeletonTRN, made);
    if (!isNew) Destroy(made);
    co_return known->second;
}

}  // namespace game
