#pragma once

#include "engine/ui/Selectable.h"
#include "framework/Game.h"

namespace game {

/** Leads back from what the dice have made, and there again. Only there as long as there is another look. */
class OtherLookButton : public Component {
  public:
    Required<Button> button;
    /** Points back. */
    Required<SceneObject> icon;

    void OnCreate() override;
    void OnDestroy() override { connections_.Clear(); }

  private:
    Connections connections_;
};
BOOST_DESCRIBE_STRUCT(OtherLookButton, (Component), (button, icon))

}  // namespace game
