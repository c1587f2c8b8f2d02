#pragma once

#include "engine/core/Event.h"
#include "engine/scene/Component.h"
#include "framework/Game.h"

namespace game {

/**
 * The curtain before the mirror while somebody changes behind it: drawn as long as AvatarCreatorModel::WaitingForAvatar
 * is true. Whoever changes waits until OpeningChangingScreen is false and nothing can be seen any more.
 */
class ChangingScreen : public Component {
  public:
    /** Called by the end of the movement. */
    void FinishOpening();

    void OnCreate() override;
    void OnDestroy() override;

  private:
    Connection waiting_;
};

}  // namespace game
