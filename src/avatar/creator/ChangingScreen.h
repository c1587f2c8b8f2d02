#pragma once

#include "engine/core/Task.h"
#include "engine/scene/Component.h"
#include "framework/Game.h"

namespace game {

/** The curtain before the mirror while somebody changes behind it. */
class ChangingScreen : public Component {
  public:
    /** Draws it. Ends when nothing can be seen any more; at once when another call is drawing it already. */
    Task<> Open(CancellationToken token);
    /** Opens the view again, also when the curtain is still on its way. Does not wait. */
    void Close();
    /** Called by the end of the movement. */
    void FinishOpening() { opening_ = false; }

  private:
    bool opening_ = false;
};

}  // namespace game
