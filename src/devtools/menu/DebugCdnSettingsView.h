#pragma once

#include "content/PlatformService.h"
#include "devtools/menu/DevelopmentView.h"

namespace game {

/**
 * Leads the game to a test network's content. Changes count from the next start on, which begins with nothing: applying
 * them deletes everything that the game has written, and ends it.
 */
class DebugCdnSettingsView : public Component {
  public:
    Ref<InputField> gameIdField;
    Ref<FeatureToggle> useDebugCdnToggle;
    Ref<Button> applyButton, confirmButton, cancelButton;
    /** The dialog's ground, with the question or with the word that it is being done. */
    Ref<SceneObject> confirmationPopupOverlay, dialogView, loadingView;
    /** Seen on web pages, which choose the network by themselves. */
    Ref<SceneObject> notSupportedOverlay;

    void OnCreate() override;

    /** Deletes all but the preferences, and logs what stays. Nothing when the folder cannot be the game's own. */
    static void DeleteLocalContent(const std::filesystem::path& folder);

  private:
    Task<> ClearAllDataAndRestart();

    const std::shared_ptr<DebugCdnSettings> debugCdnSettings_ = Locator::Get<DebugCdnSettings>();
    bool isLoading_ = false;
    Connections connections_;
};
BOOST_DESCRIBE_STRUCT(DebugCdnSettingsView, (Component),
                      (gameIdField, useDebugCdnToggle, applyButton, confirmButton, cancelButton,
                       confirmationPopupOverlay, dialogView, loadingView, notSupportedOverlay))

}  // namespace game
