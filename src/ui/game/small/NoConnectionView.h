#pragma once

#include "framework/ui/PopUpTweener.h"
#include "framework/ui/Screens.h"

namespace game {

/** Tells the player that the connection is lost. Its texts are fixed as long as the game has none of its own. */
class NoConnectionView : public Component, public IScreen {
  public:
    Ref<SceneObject> localizedPanel, nonLocalizedPanel;

    Task<> Show(CancellationToken token) override;
    /** Also destroys the view. */
    Task<> Close(CancellationToken token) override;
    /** Called by the view's button. */
    void Dismiss() { Close({}).Forget(); }

    void OnCreate() override;

  private:
    Ref<IPopupTweener> popUpTweener_;
};
BOOST_DESCRIBE_STRUCT(NoConnectionView, (Component), (localizedPanel, nonLocalizedPanel, (void())Dismiss))

}  // namespace game
