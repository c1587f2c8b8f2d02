#pragma once

#include "engine/core/Event.h"
#include "engine/core/Geometry.h"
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
    /** Where the mirror is when the phone is held the other way. */
    Vec2 placeWhenTurned;

    /** Called by the end of the movement. */
    void FinishOpening();

    void OnCreate() override;
    void OnDestroy() override;

  private:
    void StayAlone();

    Connection waiting_, turning_;
};

}  // namespace game
