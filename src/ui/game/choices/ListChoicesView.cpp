#include "ui/game/choices/ListChoicesView.h"

#include "content/localization/Localization.h"
#include "framework/ui/navigation/NavigationService.h"
#include "ui/game/choices/ListChoicesPresenter.h"
#include "ui/game/hud/GameHUDView.h"

namespace game {

REGISTER_COMPONENT(ListButton)
REGISTER_COMPONENT(ListChoicesViewNavigationHandler)
REGISTER_COMPONENT(ListChoicesView)

// ---- ListButton

void ListButton::OnCreate() {
    pressing_ = button->Clicked.Subscribe([this] {
        const Ref<ListButton> self = this;
        OnSelectChoice.Notify(SceneChoice(currentChoice_));
        // ListChoicesPresenter::Choose has just switched off all buttons, also this one.
        if (self) SetButtonEnabledState(!selected_);
    });
}

void ListButton::Setup(SceneChoice choice, bool selected) {
    currentChoice_ = std::move(choice);
    choiceText->Text = LocalizationUtilities::ToLocalizedWithPronouns(currentChoice_.Text);
    SetButtonEnabledState(selected);
}

void ListButton::SetButtonEnabledState(bool selected) {
    selected_ = selected;
    if (selectedObject) selectedObject->SetActive(selected);
    if (unselectedObject) unselectedObject->SetActive(!selected);
    if (auto* const animator = Object().Get<Animator>()) animator->SetBool("isOn", selected);
}

// ---- ListChoicesViewNavigationHandler

void ListChoicesViewNavigationHandler::OnChoicesCreated(std::vector<INavItem::Control> selectables,
                                                        INavItem::Control continueButton) {
    if (selectables.empty()) return;
    const auto group = std::make_shared<VerticalGroupNavItem>(std::move(selectables), 0);
    SelectableNavItem below(continueButton);
    LinkToHome(*group);
    group->SetNavigation({}, {}, {}, continueButton, false);
    below.SetNavigation({}, {}, group->LastSelectable(), {}, true);
    Locator::Get<NavigationService<>>()->RegisterNavItem(SelectableIds::ListChoicesGroup, group);
    group->Select();
}

// ---- ListChoicesView

void ListChoicesView::OnCreate() {
    // The buttons at the top stay in use, so they are seen in front.
    if (const SceneObject* const hud = Object().Parent()->Find(ScreenId::GAME))
        Object().SetSiblingIndex(hud->SiblingIndex());
    presenter_ = std::make_shared<ListChoicesPresenter>();
    presenter_->Init(*this);
    going_ = nextButton->Clicked.Subscribe([this] { OnNextButtonClick.Notify(); });
}

void ListChoicesView::OnDestroy() { presenter_->Shutdown(); }

Ref<ListButton> ListChoicesView::CreateChoice() {
    return Instantiate<ListButton>(listButtonTemplate, choicesPanel.Get());
}

void ListChoicesView::OnChoicesCreated(std::vector<INavItem::Control> selectables) {
    auto* const handler = Object().Get<ListChoicesViewNavigationHandler>();
    if (handler) handler->OnChoicesCreated(std::move(selectables), nextButton);
}

void ListChoicesView::ForceRebuildLayout() {
    Layout::RebuildNow(*Element::On(verticalLayoutGroup->Object()));
    edge->SetActive(scrollView->Range().Y > 0);
}

}  // namespace game
