#pragma once

#include "content/assets/IAssetManager.h"
#include "engine/ui/InputField.h"
#include "state/flow/IDependenciesManager.h"

namespace game {

/** The assets of one type: a line that tells of them all, and below it, while it is open, each of them. */
class AssetGroupButton : public Component {
  public:
    Ref<Button> button;
    Ref<Label> buttonText, assignedText;

    void RefreshButtonText(const std::string& text) { buttonText->Text = text; }
    void RefreshAssignedText(const std::string& text) { assignedText->Text = text; }
    void OnCreate() override;

  private:
    bool isShowingText_ = false;
    Connection pressing_;
};
BOOST_DESCRIBE_STRUCT(AssetGroupButton, (Component), (button, buttonText, assignedText))

/** What is in memory, or what is on the device, by type; and how far ahead the story's content is loaded. */
class AssetManagerDevelopmentPanel : public Component {
  public:
    Color selectedColor, unselectedColor;
    Ref<Button> showLoadedAssetsButton, showDownloadedAssetsButton;
    Ref<SceneObject> loadedAssetsContainer, downloadedAssetsContainer;
    Ref<Label> totalLoadedAssetsText, totalDownloadedAssetsText;
    Ref<Template> assetGroupButtonTemplate;
    Ref<Button> refreshButton, unloadAllButton, unloadNextButton, applyButton;
    Ref<Toggle> preloadToggle;
    Ref<InputField> nextStitchesInput;

    void OnCreate() override;
    void OnEnable() override { isStale_ = true; }
    void OnLateUpdate() override;

  private:
    using Groups = std::map<std::string, Ref<AssetGroupButton>>;
    struct Texts {
        std::string Header, List;
    };
    void ShowView(bool isShowingLoadedAssets);
    void RefreshLoadedAssets();
    void RefreshExistingAssets();
    /** Groups without a text stay, and are empty. */
    void ShowGroups(Groups& groups, SceneObject& parent, const OrderedMap<std::string, Texts>& texts) const;
    void Unload(bool includeCurrentStitch);
    void ApplyPreloadSettings() const;

    const std::shared_ptr<IAssetManager> assetManager_ = Locator::Get<IAssetManager>();
    const std::shared_ptr<IDependenciesManager> dependenciesManager_ = Locator::Get<IDependenciesManager>();
    Groups loadedAssetGroupButtons_, existingAssetGroupButtons_;
    bool isShowingLoadedAssets_ = true;
    /** The lists are made anew once a frame at most, for many downloads may end in one. */
    bool isStale_ = true;
    Connections connections_;
};
BOOST_DESCRIBE_STRUCT(AssetManagerDevelopmentPanel, (Component),
                      (selectedColor, unselectedColor, showLoadedAssetsButton, showDownloadedAssetsButton,
                       loadedAssetsContainer, downloadedAssetsContainer, totalLoadedAssetsText,
                       totalDownloadedAssetsText, assetGroupButtonTemplate, refreshButton, unloadAllButton,
                       unloadNextButton, applyButton, preloadToggle, nextStitchesInput))

}  // namespace game
