#pragma once

#include "framework/ui/CanvasFader.h"
#include "framework/ui/Screens.h"

namespace game {

/** Covers everything while something is prepared. With a fader beside it, it fades in and out. */
class LoadingScreenView : public Component, public IScreen, public IView {
  public:
    Ref<CanvasGroup> canvasGroup;

    std::string Name() const override { return UIConstants::LOADING_SCREEN_ID; }
    Task<> Show(CancellationToken token) override;
    Task<> Close(CancellationToken token) override;

    void OnCreate() override { fader_ = Object().Get<IFader>(); }

  private:
    Ref<IFader> fader_;
};
BOOST_DESCRIBE_STRUCT(LoadingScreenView, (Component), (canvasGroup))

}  // namespace game
