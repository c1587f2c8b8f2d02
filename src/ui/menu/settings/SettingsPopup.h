#pragma once

#include "engine/ui/Selectable.h"
#include "framework/ui/CanvasFader.h"
#include "framework/ui/ScreenIds.h"
#include "framework/ui/ScreenManager.h"

namespace game {

namespace ScreenId {
inline constexpr auto SETTINGS_POPUP = "SettingsPopup";
}

class ISettingsPopupView : public IView {
  public:
    Event<> OnClickBackButton;
    virtual Ref<SceneObject> TabsParent() const = 0;
};

/** Shows the settings in the popup, and closes it when it is time. */
class SettingsPresenter : public IPresenter<ISettingsPopupView>,
                          public std::enable_shared_from_this<SettingsPresenter> {
  public:
    void Init(ISettingsPopupView& view) override { Start(view, cancellationTokenSource_.Token()).Forget(); }
    void Shutdown() override;

  private:
    Task<> Start(ISettingsPopupView& view, CancellationToken token);
    const std::shared_ptr<IScreenManager> screenManager_ = Locator::Get<IScreenManager>();
    CancellationSource cancellationTokenSource_;
    Connections connections_;
};

/** The settings over whatever the player is doing. Everything that was opened from them closes with it. */
class SettingsPopupView : public Component, public IScreen, public ISettingsPopupView {
  public:
    Ref<SceneObject> tabsParent;
    Ref<Button> backButton;
    Ref<CanvasFader> fader;

    std::string Name() const override { return ScreenId::SETTINGS_POPUP; }
    Ref<SceneObject> TabsParent() const override { return tabsParent; }
    Task<> Show(CancellationToken token) override { return fader->FadeIn(token); }
    Task<> Close(CancellationToken token) override;

    void OnCreate() override;
    void OnDestroy() override;

  private:
    const std::shared_ptr<SettingsPresenter> presenter_ = std::make_shared<SettingsPresenter>();
    Connection pressing_;
    /** Selected again when this closes. */
    Ref<Selectable> selectedBefore_;
};
BOOST_DESCRIBE_STRUCT(SettingsPopupView, (Component), (tabsParent, backButton, fader))

/** On a button: opens the settings over the screen. They do not outlive the button. */
class OpenSettingsButton : public Component {
  public:
    void OnCreate() override;
    void OnDestroy() override;

  private:
    Connection pressing_;
};

/** On a button: says that there is no profile to see. */
class OpenProfileButton : public Component {
  public:
    void OnCreate() override;

  private:
    Connection pressing_;
};

}  // namespace game
