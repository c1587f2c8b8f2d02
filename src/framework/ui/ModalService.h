#pragma once

#include "framework/ui/ModalModel.h"
#include "framework/ui/ScreenManager.h"

namespace game {

/**
 * The dialog over everything. Texts are localization keys; callbacks may be left out.
 *
 *     Locator::Get<IModalService>()->ShowDecision("QuitTitle", "QuitText", "Yes", "No", [] { Engine::Quit(); });
 *
 * There is one at a time: a new request replaces the one before, whose callbacks are never called. A button closes the
 * dialog, and when it is gone, the callback is called. The first answer counts. A press beside the dialog means nothing
 * unless it has a callback.
 */
class IModalService {
  public:
    using Callback = ModalModel::Callback;

    virtual ~IModalService() = default;
    virtual void ShowNotification(const std::string& titleTextKey, const std::string& descriptionTextKey,
                                  const std::string& confirmationTextKey, Callback onConfirmCallback = {},
                                  Callback onBackgroundCallback = {}) = 0;
    virtual void ShowDecision(const std::string& titleTextKey, const std::string& descriptionTextKey,
                              const std::string& positiveTextKey, const std::string& negativeTextKey,
                              Callback onPositiveCallback = {}, Callback onNegativeCallback = {},
                              Callback onBackgroundCallback = {}) = 0;
    /**
     * "Yes" or "No" to what cannot be undone: keys and controllers begin at "No", and "Yes" does not lie where the last
     * press was.
     */
    virtual void ShowWarning(const std::string& titleTextKey, const std::string& descriptionTextKey,
                             Callback onPositiveCallback, Callback onNegativeCallback = {}) {
        ShowDecision(titleTextKey, descriptionTextKey, "Yes", "No", std::move(onPositiveCallback),
                     std::move(onNegativeCallback));
    }
    /** Has no buttons and stays until Close. */
    virtual void ShowLoading(const std::string& titleTextKey, const std::string& descriptionTextKey) = 0;
    /** Fails when there is none. */
    virtual Task<> Close(CancellationToken token = {}) = 0;
};

class ModalService : public IModalService, public std::enable_shared_from_this<ModalService> {
  public:
    ModalService(std::shared_ptr<ModalModel> model, std::shared_ptr<IScreenManager> screenManager)
        : model_(std::move(model)), screenManager_(std::move(screenManager)) {}

    void ShowNotification(const std::string& titleTextKey, const std::string& descriptionTextKey,
                          const std::string& confirmationTextKey, Callback onConfirmCallback,
                          Callback onBackgroundCallback) override;
    void ShowDecision(const std::string& titleTextKey, const std::string& descriptionTextKey,
                      const std::string& positiveTextKey, const std::string& negativeTextKey,
                      Callback onPositiveCallback, Callback onNegativeCallback, Callback onBackgroundCallback) override;
    void ShowWarning(const std::string& titleTextKey, const std::string& descriptionTextKey,
                     Callback onPositiveCallback, Callback onNegativeCallback) override;
    void ShowLoading(const std::string& titleTextKey, const std::string& descriptionTextKey) override;
    Task<> Close(CancellationToken token) override;
    void Shutdown();

  private:
    void BeginRequest(const std::string& titleTextKey, const std::string& descriptionTextKey);
    void Show(ModalType type);

    const std::shared_ptr<ModalModel> model_;
    const std::shared_ptr<IScreenManager> screenManager_;
    CancellationSource cancellationTokenSource_;
};

class ModalServiceInitializer : public Component, public IInitializable, public IShutdowneable {
  public:
    void Init() override;
    void Shutdown() override;

  private:
    std::shared_ptr<ModalService> modalService_;
};

}  // namespace game
