#include "ui/game/end/FatalErrorView.h"

#include "engine/scene/Engine.h"
#include "flow/restart/RestartBehindDialog.h"
#include "framework/localization/LocalizationManager.h"
#include "framework/localization/ToLocalized.h"
#include "framework/ui/ModalService.h"
#include "state/flow/FatalErrorModel.h"
#include "state/flow/IRestartService.h"

namespace game {

REGISTER_COMPONENT(FatalErrorView)

namespace {

/** The text of this key, or `otherwise` when the project failed before it had any texts. */
std::string Say(const char* key, const char* otherwise) {
    return Locator::Find<ILocalizationManager>() ? ToLocalized(key) : otherwise;
}

std::string MessageOf(const std::exception_ptr& error) {
    try {
        if (error) std::rethrow_exception(error);
    } catch (const std::exception& e) {
        return e.what();
    } catch (...) {
    }
    return "";
}

}  // namespace

// ---- FatalErrorPresenter

void FatalErrorPresenter::Init(IFatalErrorView& view) {
    const bool canReset = Locator::Find<IRestartService>() && Locator::Find<IModalService>();
    view.SetButtonText(Say("Quit", "Quit"));
    view.SetErrorText(Say("FatalErrorMessage", "The game cannot go on.") + "\n" +
                      MessageOf(Locator::Get<FatalErrorModel>()->Exception));
    view.ToggleResetProgressButton(canReset);
    connections_ += view.OnButtonClick.Subscribe([] { Engine::Quit(); });
    if (!canReset) return;
    view.SetResetProgressButtonText(ToLocalized("ResetGameProgress"));
    connections_ += view.OnResetProgressButton.Subscribe([this] {
        const std::weak_ptr<FatalErrorPresenter> self = weak_from_this();
        Locator::Get<IModalService>()->ShowWarning("ConfirmResetProgressPopupTitle",
                                                   "ConfirmResetProgressPopupDescription", [self] {
                                                       if (const auto it = self.lock()) it->ResetProgress().Forget();
                                                   });
    });
}

Task<> FatalErrorPresenter::ResetProgress() {
    // When the restart fails this screen has to stay: there is no other one.
    if (co_await RestartBehindDialog("ResetProgressLoadingTitle", "ResetProgressLoadingDesc", true)) Engine::Quit();
}

// ---- FatalErrorView

void FatalErrorView::OnCreate() {
    presenter_ = std::make_shared<FatalErrorPresenter>();
    presenter_->Init(*this);
    connections_ += button->Clicked.Subscribe([this] { OnButtonClick.Notify(); });
    connections_ += resetProgressButton->Clicked.Subscribe([this] { OnResetProgressButton.Notify(); });
    button->Select();
}

void FatalErrorView::OnDestroy() {
    presenter_->Shutdown();
    connections_.Clear();
}

}  // namespace game
