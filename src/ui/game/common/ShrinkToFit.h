#pragma once

#include "engine/ui/Element.h"
#include "framework/Game.h"

namespace game {

/** Draws its element smaller while it would reach higher than `above` below its parent's upper edge. */
class ShrinkToFit : public Component {
  public:
    float above = 0;

    void OnUpdate() override;
};
BOOST_DESCRIBE_STRUCT(ShrinkToFit, (Component), (above))

}  // namespace game
