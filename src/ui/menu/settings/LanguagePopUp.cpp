#include "ui/menu/settings/LanguagePopUp.h"

#include "content/localization/Localization.h"
#include "framework/localization/ToLocalized.h"
#include "framework/models/SavedModels.h"
#include "framework/models/Store.h"
#include "state/flow/IGameSceneService.h"
#include "state/flow/LoadingScreenConfig.h"
#include "ui/game/history/HistoryView.h"
#include "ui/menu/settings/SettingsTabView.h"

namespace game {

REGISTER_COMPONENT(LanguageButton)
REGISTER_COMPONENT(LanguagePopUpView)
REGISTER_COMPONENT(LanguagePopupViewNavigationHandler)

void LanguageButton::OnCreate() {
    pressing_ = Object().Need<Button>().Clicked.Subscribe([this] { OnLanguageSelected.Notify(*this); });
}

void LanguageButton::SetSelectedState(bool isSelected) {
    check->SetActive(isSelected);
    constexpr float gap = 14;
    focus->Size = Vec2(gap, gap) + (isSelected ? *Element::On(*check)->Size : Vec2());
    label->Color = isSelected ? chosenColor : color;
}

// ---- LanguagePresenter

void LanguagePresenter::Init(ILanguageView& view) {
    languageView_ = &view;
    connections_ += view.OnMissingLanguageSelected.Subscribe([&view] { view.LanguageMissingError(); });
    connections_ += view.OnConfirmButtonSelected.Subscribe([this, &view] {
        if (const auto chosen = view.CurrentLanguageButtonSelected()) ChangeLanguage(chosen->language).Forget();
    });
    connections_ += view.OnCloseButtonSelected.Subscribe([this] { screenManager_->Leave(ScreenId::LANGUAGE_POPUP); });
    connections_ +=
        Locator::Get<ILocalizationManager>()->OnLanguageChanged.Subscribe([this](Languages) { RefreshLanguageView(); });
    RefreshLanguageView();
}

void LanguagePresenter::Shutdown() {
    connections_.Clear();
    languageView_ = nullptr;
}

void LanguagePresenter::RefreshLanguageView() {
    languageView_->RefreshView(ToLocalized("Selected"), ToLocalized("LanguageName"),
                               Locator::Get<ILocalizationManager>()->TextLanguage());
}

Task<> LanguagePresenter::ChangeLanguage(Languages language) {
    const auto texts = Locator::Get<ILocalizationManager>();
    if (language == texts->TextLanguage() || std::exchange(isChanging_, true)) co_return;
    const auto loading = Locator::Get<LoadingScreenConfig>();
    loading->TipsEnabled = false;
    co_await screenManager_->ShowScreen(ScreenId::LOADING_SCREEN_ID);

    HistoryView::KeepNames();
    // From here on it goes to its end, also when the popup is gone: nothing else takes the loading screen away.
    const auto missing = co_await LocalizationUtilities::UpdateLocalizationMap(language, texts, {});
    const bool hasChanged = missing.empty();
    if (hasChanged) {
        auto& settings = Model<SettingsModel>();
        settings.IsDefaultLanguage = false;
        settings.Language = static_cast<int64_t>(language);
        if (texts->TextLanguage() != language) texts->SetLanguage(language);
    }
    loading->TipsEnabled = true;
    if (hasChanged) {
        const Task<> saving = Locator::Get<IModelFileHandler<SettingsModel>>()->SaveModel();
        co_await saving.End();
        // A story is written in one language: it is left and entered again, at the same line.
        if (const auto story = IGameSceneService::Running()) co_return story->Exit(GameTriggers::Reload);
    }
    isChanging_ = false;
    if (languageView_) RefreshLanguageView();
    if (languageView_ && !hasChanged) languageView_->LanguageMissingError();
    if (screenManager_->IsScreenOpened(ScreenId::LOADING_SCREEN_ID))
        co_await screenManager_->CloseScreen(ScreenId::LOADING_SCREEN_ID);
    if (hasChanged && screenManager_->IsScreenOpened(ScreenId::LANGUAGE_POPUP))
        co_await screenManager_->CloseScreen(ScreenId::LANGUAGE_POPUP);
}

// ---- LanguagePopUpView

void LanguagePopUpView::OnCreate() {
    connections_ += confirmButton->Clicked.Subscribe([this] { OnConfirmButtonSelected.Notify(); });
    connections_ += closeButton->Clicked.Subscribe([this] { OnCloseButtonSelected.Notify(); });
    for (const auto& button : languageButtons)
        connections_ += button->OnLanguageSelected.Subscribe([this](LanguageButton& pressed) { Choose(pressed); });
    presenter_->Init(*this);
}

void LanguagePopUpView::RefreshView(const std::string& selected, const std::string& language,
                                    Languages currentLanguage) {
    currentLanguage_ = currentLanguage;
    selectedWord_ = selected;
    for (const auto& button : languageButtons) {
        button->SetSelectedState(false);
        if (button->language == currentLanguage && button->Active) Choose(*button);
    }
    confirmButton->Interactable = false;
    SelectedLanguageText->Text = selected + ": " + language;
    SelectedLanguageText->Color = Color(1, 1, 1, 1);
}

void LanguagePopUpView::Choose(LanguageButton& button) {
    if (!button.Active) return OnMissingLanguageSelected.Notify();
    if (chosen_) chosen_->SetSelectedState(false);
    chosen_ = &button;
    button.SetSelectedState(true);
    SelectedLanguageText->Text = selectedWord_ + ": " + *button.label->Text;
    confirmButton->Interactable = button.language != currentLanguage_;
}

void LanguagePopUpView::LanguageMissingError() {
    SelectedLanguageText->Text = "Language not available.";
    SelectedLanguageText->Color = Color(1, 0, 0, 1);
}

// ---- LanguagePopupViewNavigationHandler

void LanguagePopupViewNavigationHandler::OnCreate() {
    languages_ = std::make_shared<GridNavItem>(languageSelectables, gridLayoutGroup, 0);
    back_ = std::make_shared<SelectableNavItem>(backButton);
    confirm_ = std::make_shared<SelectableNavItem>(confirmButton);
    languages_->SetNavigation({}, {}, backButton, confirmButton, true);
    back_->SetNavigation({}, {}, {}, languages_->Selectable(), false);
    confirm_->SetNavigation({}, {}, languages_->LastSelectable(), {}, false);
    languages_->Select();
}

void LanguagePopupViewNavigationHandler::OnDestroy() {
    if (const auto settings = Locator::Get<NavigationService<>>()->GetNavItem(SelectableIds::SettingsTab))
        settings->Select();
}

}  // namespace game
