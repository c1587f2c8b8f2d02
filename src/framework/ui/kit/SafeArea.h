#pragma once

#include "engine/core/Event.h"
#include "engine/scene/Component.h"
#include "framework/Game.h"

namespace game {

/** Moves some of its element's anchors in from the screen's edges, to where nothing is cut off. */
class SafeAreaExtended : public Component {
  public:
    bool anchorMinX = false, anchorMinY = false, anchorMaxX = false, anchorMaxY = false;

    void OnCreate() override;

  private:
    void Fit();
    Connection resizing_;
};
BOOST_DESCRIBE_STRUCT(SafeAreaExtended, (Component), (anchorMinX, anchorMinY, anchorMaxX, anchorMaxY))

/** Moves all of its element's anchors in. */
class SafeArea : public SafeAreaExtended {
  public:
    SafeArea() { anchorMinX = anchorMinY = anchorMaxX = anchorMaxY = true; }
};
BOOST_DESCRIBE_STRUCT(SafeArea, (SafeAreaExtended), ())

}  // namespace game
