#pragma once

#include "engine/core/Event.h"
#include "engine/scene/Component.h"
#include "framework/Game.h"

namespace game {

/**
 * The curtain before the mirror while somebody changes behind it: drawn as long as AvatarCreatorModel::WaitingForAvatar
 * is true. Whoever changes waits until OpeningChangingScreen is false and nothing can be seen any more.
 *
 * The screen's other form has to wait for them. When the phone is turned meanwhile, all but the curtain goes at once.
 */
class ChangingScreen : public Component {
  public:
    /** Called by the end of the movement. */
    void FinishOpening();

    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override;

  private:
    /** Makes it as large as the mirror, which grows with the height of the screen. */
    void Fit();
    void StayAlone();

    Connection waiting_, turning_, resizing_;
};

}  // namespace game
