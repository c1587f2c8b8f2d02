#pragma once

#include "framework/ScreenOrientation.h"
#include "framework/ui/ScreenManager.h"

namespace game {

/**
 * Makes the screen manager, with the screens for the orientation that the game manifest asks for, and the empty
 * NavigationService<SelectableIds>, through which those screens find each other's controls.
 */
class ScreenManagerInitializer : public Component, public IInitializable, public IShutdowneable {
  public:
    Ref<Canvas> mainCanvas;
    OrderedMap<OrlundScreenOrientation, std::string> screenDatabasePaths;

    void Init() override;
    void Shutdown() override;

  private:
    bool isRegistered_ = false;
};
BOOST_DESCRIBE_STRUCT(ScreenManagerInitializer, (Component), (mainCanvas, screenDatabasePaths))

}  // namespace game
