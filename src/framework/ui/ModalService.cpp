/*
 * Turns requests for a dialog into values of the shared model and shows the one modal screen for
 * them. Each request empties the model through BeginRequest, fills in what its kind needs and ends
 * in Show, which announces the type and opens the screen if it is not open. The initializer takes
 * the model and the screen manager from the locator, so both must be registered before its Init.
 */
#include "framework/ui/ModalService.h"

#include "framework/localization/ToLocalized.h"
#include "framework/services/ServiceModule.h"

namespace game {

REGISTER_COMPONENT(ModalServiceInitializer)

void ModalService::ShowNotification(const std::string& titleTextKey, const std::string& descriptionTextKey,
                                    const std::string& confirmationTextKey, Callback onConfirmCallback,
                                    Callback onBackgroundCallback) {
    BeginRequest(titleTextKey, descriptionTextKey);
    model_->ConfirmButtonText = ToLocalized(confirmationTextKey);
    model_->OnPositiveButtonCallback = std::move(onConfirmCallback);
    model_->OnBackgroundButtonCallback = std::move(onBackgroundCallback);
    Show(ModalType::Notification);
}

void ModalService::ShowDecision(const std::string& titleTextKey, const std::string& descriptionTextKey,
                                const std::string& positiveTextKey, const std::string& negativeTextKey,
                                Callback onPositiveCallback, Callback onNegativeCallback,
                                Callback onBackgroundCallback) {
    BeginRequest(titleTextKey, descriptionTextKey);
    model_->PositiveButtonText = ToLocalized(positiveTextKey);
    model_->NegativeButtonText = ToLocalized(negativeTextKey);
    model_->OnPositiveButtonCallback = std::move(onPositiveCallback);
    model_->OnNegativeButtonCallback = std::move(onNegativeCallback);
    model_->OnBackgroundButtonCallback = std::move(onBackgroundCallback);
    Show(ModalType::Decision);
}

void ModalService::ShowWarning(const std::string& titleTextKey, const std::string& descriptionTextKey,
                               Callback onPositiveCallback, Callback onNegativeCallback) {
    // A warning takes no background callback; the one of an earlier request is gone with the reset
    // in here.
    BeginRequest(titleTextKey, descriptionTextKey);
    model_->PositiveButtonText = ToLocalized("Yes");
    model_->NegativeButtonText = ToLocalized("No");
    model_->OnPositiveButtonCallback = std::move(onPositiveCallback);
    model_->OnNegativeButtonCallback = std::move(onNegativeCallback);
    Show(ModalType::Warning);
}

void ModalService::ShowLoading(const std::string& titleTextKey, const std::string& descriptionTextKey) {
    BeginRequest(titleTextKey, descriptionTextKey);
    Show(ModalType::Loading);
}

void ModalService::BeginRequest(const std::string& titleTextKey, const std::string& descriptionTextKey) {
    // Must come first: a loading request after a decision sets no buttons and would otherwise keep
    // that decision's texts and callbacks.
    model_->Reset();
    model_->TitleText = ToLocalized(titleTextKey);
    model_->DescriptionText = ToLocalized(descriptionTextKey);
}

void ModalService::Show(ModalType type) {
    const CancellationToken token = cancellationTokenSource_.Renew();
    const std::string id = UIConstants::MODAL_SCREEN_ID;
    // A dialog that is on its way out makes room at once; any other takes over the new texts.
    if (screenManager_->IsScreenLeaving(id)) screenManager_->CloseScreenImmediately(id);
    // Forced, because two notifications in a row have the same type and the second must be
    // announced too. It stays behind the texts and callbacks, so that whoever reacts finds them
    // complete.
    model_->Type.ForceValueChange(type);
    // Nobody waits for the opening, so the request returns to its caller without the screen's task
    // being awaited.
    if (!screenManager_->IsScreenOpened(id)) screenManager_->ShowScreen(id, token).Forget();
}

Task<> ModalService::Close(CancellationToken token) {
    return screenManager_->CloseScreen(UIConstants::MODAL_SCREEN_ID, token);
}

void ModalService::Shutdown() {
    // Ends the token given to the last opening. The model outlives this service, so its callbacks
    // are emptied as well, or they would keep alive what they captured.
    cancellationTokenSource_.Cancel();
    model_->Reset();
}

void ModalServiceInitializer::Init() {
    LogLifeCycle(*this, "Init");
    modalService_ = std::make_shared<ModalService>(Locator::Get<ModalModel>(), Locator::Get<IScreenManager>());
    Locator::Register<IModalService>(modalService_);
}

void ModalServiceInitializer::Shutdown() {
    LogLifeCycle(*this, "Shutdown");
    // Unregistering gives up only the registry's share, and this module still holds its own, so
    // the service has to be told to clean up.
    modalService_->Shutdown();
    Locator::Unregister<IModalService>();
}

}  // namespace game
