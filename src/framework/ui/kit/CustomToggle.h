#pragma once

#include "engine/ui/Selectable.h"
#include "framework/Game.h"

namespace game {

/** A toggle that tells the animator beside it, by the parameter "isOn". */
class CustomToggle : public Toggle {
  public:
    void OnCreate() override;

  private:
    Connection animating_;
};
BOOST_DESCRIBE_STRUCT(CustomToggle, (Toggle), ())

}  // namespace game
