#pragma once

#include "framework/ui/PopUpTweener.h"
#include "framework/ui/Screens.h"

namespace game {

/** Tells the player that the connection is lost. Its texts are fixed as long as the game has none of its own. */
class NoConnectionView : public Component, public IScreen {
  public:
    Ref<SceneObject> localizedPanel, nonLocalizedPanel;

    Task<> Show(CancellationToken token) override;
    /** And it is gone. */
    Task<> Close(CancellationToken token) override;
    /** For its button. */
    void Dismiss() { Close({}).Forget(); }

    void OnCreate() override;

  private:
    Ref<IPopupTweener> popUpTweener_;
};
BOOST_DESCRIBE_STRUCT(NoConnectionView, (Component), (localizedPanel, nonLocalizedPanel, (void())Dismiss))

}  // namespace game
