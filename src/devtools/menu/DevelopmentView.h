#pragma once

#include "devtools/menu/Unlockers.h"
#include "framework/models/Store.h"
#include "framework/ui/ScreenManager.h"
#include "framework/ui/ViewList.h"
#include "stage/entities/RelationshipAdjuster.h"

namespace game {

/** A switch with a name. */
class FeatureToggle : public Component {
  public:
    Ref<Toggle> toggle;
    Ref<Label> text;
    /** Tells the switch's name, and whether it is on. Not raised by Setup. */
    Event<const std::string&, bool> OnValueChanged;

    void Setup(const std::string& name, bool isOn);
    void OnCreate() override;

  private:
    Connection switching_;
};
BOOST_DESCRIBE_STRUCT(FeatureToggle, (Component), (toggle, text))

class DevelopmentView;

/** What the buttons of the menu do. What they begin goes on when the menu is closed. */
class DevelopmentPresenter : public IPresenter<DevelopmentView>,
                             public std::enable_shared_from_this<DevelopmentPresenter> {
  public:
    void Init(DevelopmentView& view) override;
    void Shutdown() override;

  private:
    void GoToMenu();
    Task<> ResetProgress();
    void CopyInkPath();
    void PasteAutomationConfig();
    void ChangeCurrency(std::optional<int> amount, int change);

    /** Stays true until the game ends. */
    bool isResetting_ = false;
    bool hasPastedRun_ = false;
    Connections connections_;
};

/**
 * The development menu. It covers a part of the screen only, so that one sees the game change. Each of its tabs shows
 * what is true when it is opened.
 */
class DevelopmentView : public Component, public IScreen, public IView {
  public:
    Ref<Label> versionText, varnetSdkVersionText, selectedLanguageText, currencyText;
    /** Each tab shows the object in the same place of `contents`. */
    std::vector<Ref<Toggle>> tabs;
    std::vector<Ref<SceneObject>> contents;
    /** Only where the game can change its stories. */
    Ref<Toggle> comingSoonToggle;

    Ref<Template> featureToggleTemplate;
    Ref<SceneObject> featureTogglesContainer;

    Ref<Button> goToMenuButton, resetProgressButton, reloadButton, forceCrashButton, triggerCSConversationButton,
        showFAQButton, completeAchievementsButton, completeOneAchievementButton, downloadLogButton, copyInkPathButton,
        pasteAutomationConfigButton, closeButton;
    /** For -100, -1, =0, +1 and +100, each with a label. */
    std::vector<Ref<Button>> currencyButtons;
    Ref<InputField> currencyCustomValueInputField;
    Ref<Button> currencyCustomSetButton;
    Ref<Toggle> debugDisplayToggle;

    Ref<RelationshipAdjuster> relationshipAdjuster;
    Ref<ItemUnlocker> itemUnlocker;
    Ref<EntityFlagUnlock> entityFlagUnlock;

    std::string Name() const override;
    Task<> Show(CancellationToken token) override;
    Task<> Close(CancellationToken) override { return {}; }

    void OnCreate() override;
    void OnUpdate() override;
    void OnDestroy() override { presenter_->Shutdown(); }

  private:
    const std::shared_ptr<DevelopmentPresenter> presenter_ = std::make_shared<DevelopmentPresenter>();
    ViewList<FeatureToggle> featureToggles_;
    Connections connections_;
};
BOOST_DESCRIBE_STRUCT(DevelopmentView, (Component),
                      (versionText, varnetSdkVersionText, selectedLanguageText, currencyText, tabs, contents,
                       comingSoonToggle, featureToggleTemplate, featureTogglesContainer, goToMenuButton,
                       resetProgressButton, reloadButton, forceCrashButton, triggerCSConversationButton, showFAQButton,
                       completeAchievementsButton, completeOneAchievementButton, downloadLogButton, copyInkPathButton,
                       pasteAutomationConfigButton, closeButton, currencyButtons, currencyCustomValueInputField,
                       currencyCustomSetButton, debugDisplayToggle, relationshipAdjuster, itemUnlocker,
                       entityFlagUnlock))

}  // namespace game
