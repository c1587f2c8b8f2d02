#pragma once
#include "framework/services/ActionRouter.h"
#include "framework/services/Context.h"

namespace game {

/**
 * Moves the loading bar while contexts start. At the start of the game one bar shows the project's context and that of
 * the first scene; later each scene has the whole of it.
 */
class ContextObserverService {
  public:
    explicit ContextObserverService(Ref<Context> projectContext);

  private:
    void Follow(Ref<Context> context);
    void Show(float progress);

    const Ref<Context> projectContext_;
    Ref<Context> activeContext_;
    Connection projectStages_, activeStages_, contexts_;
    bool firstContextLoaded_ = false;
};

}  // namespace game
