#include "devtools/menu/AssetManagerDevelopmentPanel.h"

#include <boost/algorithm/string.hpp>
#include <ranges>

#include "engine/core/Format.h"
#include "framework/Debug.h"
#include "framework/ParseInteger.h"

namespace game {

REGISTER_COMPONENT(AssetGroupButton)
REGISTER_COMPONENT(AssetManagerDevelopmentPanel)

static constexpr auto FAILED_TO_DOWNLOAD = "FAILED TO DOWNLOAD";
/** Colours for assets that were there in time, and for those that were not. */
static constexpr auto GREEN = "#7BE08F", ORANGE = "orange";

/** Entries by the type of their asset, in the order in which the types come. */
template <class Entries>
static auto GroupByType(const Entries& entries) {
    OrderedMap<std::string, std::vector<typename Entries::value_type>> groups;
    for (const auto& entry : entries) groups[entry.AssetData ? entry.AssetData->Type : ""].push_back(entry);
    return groups;
}

void AssetGroupButton::OnCreate() {
    assignedText->Object().SetActive(false);
    pressing_ = button->Clicked.Subscribe([this] {
        isShowingText_ = !isShowingText_;
        assignedText->Object().SetActive(isShowingText_);
    });
}

void AssetManagerDevelopmentPanel::OnCreate() {
    const auto onClick = [this](const Ref<Button>& button, std::function<void()> action) {
        connections_ += button->Clicked.Subscribe(std::move(action));
    };
    onClick(refreshButton, [this] { isStale_ = true; });
    onClick(showLoadedAssetsButton, [this] { ShowView(true); });
    onClick(showDownloadedAssetsButton, [this] { ShowView(false); });
    onClick(unloadAllButton, [this] { Unload(true); });
    onClick(unloadNextButton, [this] { Unload(false); });
    onClick(applyButton, [this] { ApplyPreloadSettings(); });
    const auto onDownload = [this](auto&) { isStale_ = isStale_ || !isShowingLoadedAssets_; };
    connections_ += assetManager_->OnAssetDownloaded.Subscribe(onDownload);
    connections_ += assetManager_->OnAssetDownloadFailed.Subscribe(onDownload);
    preloadToggle->SetQuietly(dependenciesManager_->PreloadIsActive());
    nextStitchesInput->SetQuietly(std::to_string(dependenciesManager_->NumberOfNextContextDeep()));
    ShowView(true);
}

void AssetManagerDevelopmentPanel::ShowView(bool isShowingLoadedAssets) {
    isShowingLoadedAssets_ = isShowingLoadedAssets;
    showLoadedAssetsButton->Object().Need<Graphic>().Color = isShowingLoadedAssets ? selectedColor : unselectedColor;
    showDownloadedAssetsButton->Object().Need<Graphic>().Color =
        isShowingLoadedAssets ? unselectedColor : selectedColor;
    loadedAssetsContainer->SetActive(isShowingLoadedAssets);
    downloadedAssetsContainer->SetActive(!isShowingLoadedAssets);
    isStale_ = true;
}

void AssetManagerDevelopmentPanel::OnLateUpdate() {
    if (std::exchange(isStale_, false)) isShowingLoadedAssets_ ? RefreshLoadedAssets() : RefreshExistingAssets();
}

void AssetManagerDevelopmentPanel::ShowGroups(Groups& groups, SceneObject& parent,
                                              const OrderedMap<std::string, Texts>& texts) const {
    for (const auto& [type, text] : texts) {
        auto& group = groups[type];
        if (!group) group = Instantiate<AssetGroupButton>(assetGroupButtonTemplate, &parent);
        group->RefreshButtonText(text.Header);
        group->RefreshAssignedText(text.List);
    }
    for (const auto& [type, group] : groups) {
        if (texts.Contains(type)) continue;
        group->RefreshButtonText(boost::to_upper_copy(type) + " 0");
        group->RefreshAssignedText("");
    }
}

void AssetManagerDevelopmentPanel::RefreshLoadedAssets() {
    std::vector<LoadedAssetData> loaded;
    for (const auto& [trn, asset] : assetManager_->GetLoadedAssetsInMemory()) loaded.push_back(asset);
    size_t allLazy = 0;
    OrderedMap<std::string, Texts> texts;
    for (const auto& [type, assets] : GroupByType(loaded)) {
        size_t lazy = 0;
        std::string list;
        for (const auto& asset : std::views::reverse(assets)) {
            const bool isPersistent = dependenciesManager_->IsPersistentDependency(asset.TRN);
            const bool isQueued = dependenciesManager_->IsQueueablePersistentDependency(asset.TRN);
            char seconds[32];
            std::snprintf(seconds, sizeof seconds, "%.2f", static_cast<double>(asset.TimeToLoad()));
            list += Format("{0}<color={1}>{2} | {3} secs</color>\n\n",
                           isPersistent ? "(P) "
                           : isQueued   ? "(QP) "
                                        : "",
                           asset.WasLazyLoaded ? ORANGE : GREEN, asset.AssetData ? asset.AssetData->Path : asset.TRN,
                           seconds);
            lazy += asset.WasLazyLoaded;
        }
        allLazy += lazy;
        texts.Set(type, {Format("{0}: {1} | <color={4}>Preload: {2}</color> | <color={5}>LazyLoad: {3}</color>",
                                boost::to_upper_copy(type), assets.size(), assets.size() - lazy, lazy, GREEN, ORANGE),
                         list});
    }
    ShowGroups(loadedAssetGroupButtons_, *loadedAssetsContainer, texts);
    totalLoadedAssetsText->Text =
        Format("Loaded Assets for '{0}' | {1} | Preload: {2} | LazyLoad: {3}",
               dependenciesManager_->CurrentContextName(), loaded.size(), loaded.size() - allLazy, allLazy);
}

void AssetManagerDevelopmentPanel::RefreshExistingAssets() {
    auto existing = assetManager_->GetExistingAssetsData();
    std::erase_if(existing,
                  [&](const auto& asset) { return !assetManager_->IsPartOfTheManifest(asset.AssetData->TRN); });
    const auto failed = assetManager_->GetFailedDownloadRequests();
    const auto isDownloaded = [](const ExistingAssetData& asset) { return asset.WasDownloaded; };
    const auto isWritten = [](const ExistingAssetData& asset) { return asset.IsInPersistentData; };
    OrderedMap<std::string, Texts> texts;
    for (const auto& [type, assets] : GroupByType(existing)) {
        std::string list;
        for (const auto& asset : std::views::reverse(assets)) {
            list += Format("<color={0}>{1} {2}</color>\n\n", asset.WasDownloaded ? ORANGE : GREEN,
                           asset.IsInPersistentData ? "(PD)" : "(SA)", asset.AssetData->Path);
        }
        const auto downloaded = std::ranges::count_if(assets, isDownloaded);
        const auto written = std::ranges::count_if(assets, isWritten);
        const auto count = std::ssize(assets);
        texts.Set(type, {Format("{0}: {1} | <color={6}>Existing: {2}</color> | <color={7}>Downloaded: {3}</color> | "
                                "SA: {4} | PD: {5}",
                                boost::to_upper_copy(type), count, count - downloaded, downloaded, count - written,
                                written, GREEN, ORANGE),
                         list});
    }
    Texts failures{Format("{0}: {1}", FAILED_TO_DOWNLOAD, failed.size()), ""};
    for (const auto& request : failed) {
        failures.List += request.AssetData->Path + " | Exception: " + request.Exception + "\n\n";
    }
    texts.Set(FAILED_TO_DOWNLOAD, failures);
    ShowGroups(existingAssetGroupButtons_, *downloadedAssetsContainer, texts);

    const auto all = std::ssize(assetManager_->GetAssetsDataInManifest()), there = std::ssize(existing);
    const auto downloaded = std::ranges::count_if(existing, isDownloaded);
    const auto written = std::ranges::count_if(existing, isWritten);
    totalDownloadedAssetsText->Text = Format(
        "Total Assets in Manifest: {0} | Existing: {1} | Downloaded: {2} | Missing: {3} | SA: {4} | PD: {5} | "
        "Failed {6}",
        all, there - downloaded, downloaded, all - there, there - written, written, failed.size());
}

void AssetManagerDevelopmentPanel::Unload(bool includeCurrentStitch) {
    dependenciesManager_->UnloadPreloadedStitches(includeCurrentStitch);
    LogInfo(includeCurrentStitch ? "Unloading all stitches." : "Unloading next preloaded stitches.");
    isStale_ = true;
}

void AssetManagerDevelopmentPanel::ApplyPreloadSettings() const {
    const auto deep = ParseInteger(*nextStitchesInput->Text);
    if (!deep) return LogError("The number of next stitches is no number: " + *nextStitchesInput->Text);
    dependenciesManager_->SetNumberOfNextContentDeep(*deep);
    dependenciesManager_->SetPreloadIsActive(preloadToggle->IsOn);
    LogInfo(Format("Applied preload settings. Is Enabled {0} | Next Stitches: {1}.", *preloadToggle->IsOn, *deep));
}

}  // namespace game
