#pragma once

#include "content/settings/SettingsModel.h"
#include "engine/ui/Label.h"
#include "engine/ui/Selectable.h"
#include "framework/ui/PopUpTweener.h"
#include "framework/ui/ScreenIds.h"
#include "framework/ui/ScreenManager.h"
#include "framework/ui/navigation/NavigationService.h"

namespace game {

namespace ScreenId {
inline constexpr auto LANGUAGE_POPUP = "LanguagePopUp";
}

/** On a button: the language that it stands for. One that is not active can be pressed, but not be had. */
class LanguageButton : public Component {
  public:
    bool Active = true;
    Ref<SceneObject> check;
    /** Goes round the sign, which grows when it is chosen. */
    Ref<Element> focus;
    Ref<Label> label;
    /** The label's colours. */
    Color color, chosenColor;
    Languages language = Languages::en_US;

    Event<LanguageButton&> OnLanguageSelected;

    void SetSelectedState(bool isSelected);
    void OnCreate() override;

  private:
    Connection pressing_;
};
BOOST_DESCRIBE_STRUCT(LanguageButton, (Component), (Active, check, focus, label, color, chosenColor, language))

class ILanguageView : public IView {
  public:
    Event<> OnConfirmButtonSelected, OnCloseButtonSelected, OnMissingLanguageSelected;
    /** None before anything was chosen. */
    virtual Ref<LanguageButton> CurrentLanguageButtonSelected() const = 0;
    virtual void RefreshView(const std::string& selected, const std::string& language, Languages currentLanguage) = 0;
    virtual void LanguageMissingError() = 0;
};

/** Changes the language behind the loading screen. If its texts cannot be had, everything is as it was. */
class LanguagePresenter : public IPresenter<ILanguageView>, public std::enable_shared_from_this<LanguagePresenter> {
  public:
    void Init(ILanguageView& view) override;
    void Shutdown() override;

  private:
    void RefreshLanguageView();
    Task<> ChangeLanguage(Languages language);

    ILanguageView* languageView_ = nullptr;
    const std::shared_ptr<IScreenManager> screenManager_ = Locator::Get<IScreenManager>();
    Connections connections_;
    bool isChanging_ = false;
};

class LanguagePopUpView : public Component, public IScreen, public ILanguageView {
  public:
    Ref<Label> SelectedLanguageText;
    Ref<Button> confirmButton, closeButton;
    Ref<PopUpTweener> popUpTweener;
    std::vector<Ref<LanguageButton>> languageButtons;

    std::string Name() const override { return ScreenId::LANGUAGE_POPUP; }
    Task<> Show(CancellationToken token) override { return popUpTweener->Appear(token); }
    Task<> Close(CancellationToken token) override { return popUpTweener->Leave(token); }
    Ref<LanguageButton> CurrentLanguageButtonSelected() const override { return chosen_; }
    void RefreshView(const std::string& selected, const std::string& language, Languages currentLanguage) override;
    void LanguageMissingError() override;

    void OnCreate() override;
    void OnDestroy() override { presenter_->Shutdown(); }

  private:
    void Choose(LanguageButton& button);

    const std::shared_ptr<LanguagePresenter> presenter_ = std::make_shared<LanguagePresenter>();
    Languages currentLanguage_ = Languages::en_US;
    Ref<LanguageButton> chosen_;
    std::string selectedWord_;
    Connections connections_;
};
BOOST_DESCRIBE_STRUCT(LanguagePopUpView, (Component),
                      (SelectedLanguageText, confirmButton, closeButton, popUpTweener, languageButtons))

class LanguagePopupViewNavigationHandler : public Component {
  public:
    Ref<Selectable> backButton, confirmButton;
    Ref<Grid> gridLayoutGroup;
    std::vector<Ref<Selectable>> languageSelectables;

    void OnCreate() override;
    /** Takes the selection back to the settings. */
    void OnDestroy() override;

  private:
    std::shared_ptr<INavItem> languages_, back_, confirm_;
};
BOOST_DESCRIBE_STRUCT(LanguagePopupViewNavigationHandler, (Component),
                      (backButton, confirmButton, gridLayoutGroup, languageSelectables))

}  // namespace game
