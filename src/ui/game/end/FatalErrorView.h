#pragma once

#include "engine/ui/Label.h"
#include "engine/ui/Selectable.h"
#include "framework/ui/PopUpTweener.h"
#include "framework/ui/ScreenIds.h"
#include "framework/ui/Screens.h"

namespace game {

class IFatalErrorView : public IView {
  public:
    Event<> OnButtonClick, OnResetProgressButton;

    virtual void SetButtonText(const std::string& text) = 0;
    virtual void SetErrorText(const std::string& text) = 0;
    virtual void SetResetProgressButtonText(const std::string& text) = 0;
    virtual void ToggleResetProgressButton(bool active) = 0;
};

/** The game cannot go on. One can leave it, as it is or after forgetting all progress. */
class FatalErrorPresenter : public IPresenter<IFatalErrorView>,
                            public std::enable_shared_from_this<FatalErrorPresenter> {
  public:
    void Init(IFatalErrorView& view) override;
    void Shutdown() override { connections_.Clear(); }

  private:
    Task<> ResetProgress();
    Connections connections_;
};

class FatalErrorView : public Component, public IScreen, public IFatalErrorView {
  public:
    Ref<Button> button;
    Ref<Label> buttonText, errorText;
    Ref<IPopupTweener> popUpTweener;
    Ref<Button> resetProgressButton;
    Ref<Label> resetProgressButtonText;

    std::string Name() const override { return ScreenId::FATAL_ERROR; }
    Task<> Show(CancellationToken token) override { return popUpTweener->Appear(std::move(token)); }
    Task<> Close(CancellationToken token) override { return popUpTweener->Leave(std::move(token)); }
    void SetButtonText(const std::string& text) override { buttonText->Text = text; }
    void SetErrorText(const std::string& text) override { errorText->Text = text; }
    void SetResetProgressButtonText(const std::string& text) override { resetProgressButtonText->Text = text; }
    void ToggleResetProgressButton(bool active) override { resetProgressButton->Object().SetActive(active); }

    void OnCreate() override;
    void OnDestroy() override;

  private:
    std::shared_ptr<FatalErrorPresenter> presenter_;
    Connections connections_;
};
BOOST_DESCRIBE_STRUCT(FatalErrorView, (Component),
                      (button, buttonText, errorText, popUpTweener, resetProgressButton, resetProgressButtonText))

}  // namespace game
