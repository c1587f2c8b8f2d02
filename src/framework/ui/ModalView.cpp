#include "framework/ui/ModalView.h"

#include <algorithm>

#include "engine/input/Input.h"
#include "engine/ui/Layout.h"

namespace game {

REGISTER_COMPONENT(ModalView)
REGISTER_COMPONENT(ModalViewNavigationHandler)
REGISTER_COMPONENT(DialogPlace)

// ---- ModalPresenter

void ModalPresenter::Init(IModalView& view) {
    modalService_ = Locator::Get<IModalService>();
    model_ = Locator::Get<ModalModel>();
    connections_ += view.OnPositiveButtonClick.Subscribe([this] { Answer(model_->OnPositiveButtonCallback).Forget(); });
    connections_ += view.OnNegativeButtonClick.Subscribe([this] { Answer(model_->OnNegativeButtonCallback).Forget(); });
    connections_ += view.OnBackgroundButtonClick.Subscribe([this] {
        const ModalModel::Callback callback = model_->OnBackgroundButtonCallback;
        if (callback) Answer(callback).Forget();
    });
    connections_ += model_->Type.SubscribeAndInvoke([this, &view](ModalType) { SetupView(view); });
}

void ModalPresenter::Shutdown() {
    cancellationTokenSource_.Cancel();
    connections_.Clear();
}

void ModalPresenter::SetupView(IModalView& view) {
    switch (model_->Type) {
        case ModalType::Notification:
            return view.SetupForNotification(model_->TitleText, model_->DescriptionText, model_->ConfirmButtonText);
        case ModalType::Decision:
            return view.SetupForDecision(model_->TitleText, model_->DescriptionText, model_->PositiveButtonText,
                                         model_->NegativeButtonText);
        case ModalType::Warning:
            return view.SetupForWarning(model_->TitleText, model_->DescriptionText, model_->PositiveButtonText,
                                        model_->NegativeButtonText);
        case ModalType::Loading:
            return view.SetupForLoading(model_->TitleText, model_->DescriptionText);
    }
}

Task<> ModalPresenter::Answer(ModalModel::Callback callback) {
    // A fast second press changes nothing any more.
    if (std::exchange(isAnswered_, true)) co_return;
    const CancellationToken token = cancellationTokenSource_.Renew(), asking = model_->Asking.Token();
    co_await modalService_->Close(token);
    if (callback && !asking.IsCancelled()) callback();
}

// ---- ModalViewNavigationHandler

/** The handlers of all open dialogs; the last one is in front. */
static std::vector<ModalViewNavigationHandler*> opened;

void ModalViewNavigationHandler::OnCreate() {
    opened.push_back(this);
    prevSelectable_ = Selectable::Current();
    if (!prevSelectable_) return;
    // The selection may still be in the dialog before this one, which is not quite gone.
    const auto* const other = prevSelectable_->Object().GetInParents<ModalViewNavigationHandler>();
    if (other) prevSelectable_ = other->prevSelectable_;
}

void ModalViewNavigationHandler::OnUpdate() {
    if (opened.back() != this) return;
    const auto isOurs = [](const auto& control) { return control && control->IsSelected(); };
    if (!Selectable::UsesKeys() || std::any_of(selectables.begin(), selectables.end(), isOurs)) return;
    const auto first = std::find_if(selectables.begin(), selectables.end(),
                                    [](const auto& control) { return control && control->IsUsable(); });
    if (first == selectables.end()) return;
    // A control behind the dialog may have been selected meanwhile; it is selected again when the dialog is gone.
    if (Selectable::Current()) prevSelectable_ = Selectable::Current();
    (*first)->Select();
}

void ModalViewNavigationHandler::OnCancel() {
    SetEnabled(false);
    if (const auto before = std::exchange(prevSelectable_, {})) before->Select();
}

void ModalViewNavigationHandler::OnDestroy() {
    std::erase(opened, this);
    if (!Selectable::Current()) OnCancel();
}

// ---- DialogPlace

static std::vector<DialogPlace*> places;

DialogPlace* DialogPlace::Current() { return places.empty() ? nullptr : places.back(); }

void DialogPlace::OnEnable() { places.push_back(this); }
void DialogPlace::OnDisable() { std::erase(places, this); }

void DialogPlace::SetTaken(bool isTaken) {
    const auto fade = [](const Ref<CanvasGroup>& group, bool isSeen) {
        if (group) TweenTo(group->Object(), "Alpha", {isSeen ? 1.0f : 0.0f}, 0.2, {.Target = &group->Object()});
    };
    for (const auto& other : others) fade(other, !isTaken);
    fade(night, isTaken);
}

// ---- ModalView

void ModalView::OnCreate() {
    popUpTweener_ = Object().Get<IPopupTweener>();
    navHandler_ = Object().Get<ModalViewNavigationHandler>();
    presenter_ = std::make_shared<ModalPresenter>();
    presenter_->Init(*this);
    connections_ += positiveButton->Clicked.Subscribe([this] { OnPositiveButtonClick.Notify(); });
    connections_ += negativeButton->Clicked.Subscribe([this] {
        OnNegativeButtonClick.Notify();
        if (navHandler_) navHandler_->OnCancel();
    });
    connections_ += backgroundButton->Clicked.Subscribe([this] { OnBackgroundButtonClick.Notify(); });
}

void ModalView::OnDestroy() {
    if (place_) place_->SetTaken(false);
    presenter_->Shutdown();
}

void ModalView::FindPlace() {
    const auto stand = [this](const Stand& where) {
        panel->Anchor = where.Anchor;
        panel->Pivot = where.Pivot;
        panel->Size = {where.Width, panel->Size->Y};
        panel->Position = where.Position;
    };
    const Stand now{panel->Anchor, panel->Pivot, panel->Position, panel->Size->X};
    // Where this has not put the panel, its template has: at first, and when the screen was turned.
    if (now != taken_) own_ = now;
    const Ref<DialogPlace> place = DialogPlace::Current();
    if (place != place_ || bool(taken_) != bool(place)) {
        if (place_) place_->SetTaken(false);
        if (place) place->SetTaken(true);
        backgroundButton->Object().Need<CanvasGroup>().Alpha = place ? 0 : 1;
        place_ = place;
    }
    if (place) {
        const Rect there = place->Object().Need<Element>().Bounds(), all = Object().Need<Element>().Bounds();
        taken_ = Stand{.Position = there.Center() - all.Center(), .Width = there.Width()};
        stand(*taken_);
    } else if (std::exchange(taken_, std::nullopt)) {
        // The dialog has outlived the screen on which it took a place.
        stand(own_);
    }
}

Task<> ModalView::Show(CancellationToken token) {
    FindPlace();
    if (Locator::Get<ModalModel>()->Type == ModalType::Warning) MovePositiveButtonFromPointer();
    if (popUpTweener_) co_await popUpTweener_->Appear(token);
}

Task<> ModalView::Close(CancellationToken token) {
    if (popUpTweener_) co_await popUpTweener_->Leave(token);
}

void ModalView::SetupForWarning(const std::string& title, const std::string& description,
                                const std::string& positiveButtonText, const std::string& negativeButtonText) {
    SetupForDecision(title, description, positiveButtonText, negativeButtonText);
    if (navHandler_) navHandler_->selectables = {negativeButton, positiveButton};
}

void ModalView::MovePositiveButtonFromPointer() {
    constexpr float tremble = 24;
    Layout::RebuildChanged();
    const Vec2 pointer = Canvas::Of(Object())->FromScreen(Input::PointerPosition());
    Rect around = Element::On(positiveButton->Object())->Bounds();
    around.Min = around.Min - Vec2(tremble, tremble);
    around.Max = around.Max + Vec2(tremble, tremble);
    if (!around.Contains(pointer)) return;
    positiveButton->Object().SetSiblingIndex(negativeButton->Object().SiblingIndex());
}

void ModalView::SetupForNotification(const std::string& title, const std::string& description,
                                     const std::string& confirmButtonText) {
    positiveButtonLabel->Text = confirmButtonText;
    Setup(ModalType::Notification, title, description);
}

void ModalView::SetupForDecision(const std::string& title, const std::string& description,
                                 const std::string& positiveButtonText, const std::string& negativeButtonText) {
    positiveButtonLabel->Text = positiveButtonText;
    negativeButtonLabel->Text = negativeButtonText;
    Setup(ModalType::Decision, title, description);
}

void ModalView::SetupForLoading(const std::string& title, const std::string& description) {
    Setup(ModalType::Loading, title, description);
}

void ModalView::Setup(ModalType type, const std::string& title, const std::string& description) {
    if (navHandler_) navHandler_->selectables = {positiveButton, negativeButton};
    negativeButton->Object().SetActive(type == ModalType::Decision);
    positiveButton->Object().SetActive(type != ModalType::Loading);
    const auto model = Locator::Get<ModalModel>();
    backgroundButton->Interactable = type != ModalType::Loading && model->OnBackgroundButtonCallback.Value();
    // The back key only gets a button that decides nothing.
    negativeButton->IsWayBack = !model->OnNegativeButtonCallback.Value();
    positiveButton->IsWayBack = type == ModalType::Notification && !model->OnPositiveButtonCallback.Value();
    loadingPanel->SetActive(type == ModalType::Loading);
    Object().SetActive(true);
    titleLabel->Text = title;
    descriptionLabel->Text = description;
}

}  // namespace game
