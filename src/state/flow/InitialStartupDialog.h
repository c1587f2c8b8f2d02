#pragma once
#include "engine/scene/SceneObject.h"
#include "framework/Game.h"

namespace game {

/** Covers the screen from the first frame until the saved game is loaded. In the locator. */
class InitialStartupDialog : public Component {
  public:
    void Close() { Object().Destroy(); }
};

}  // namespace game
