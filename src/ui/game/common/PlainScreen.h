#pragma once

#include "engine/scene/SceneObject.h"
#include "framework/ui/Screens.h"

namespace game {

/** A screen that appears at once, and whose object just goes when it is closed. */
class PlainScreen : public Component, public IScreen, public IView {
  public:
    Task<> Show(CancellationToken) override {
        Object().SetActive(true);
        co_return;
    }
    Task<> Close(CancellationToken) override { co_return; }
};
BOOST_DESCRIBE_STRUCT(PlainScreen, (Component), ())

}  // namespace game
