#pragma once

#include "engine/scene/SceneObject.h"
#include "framework/Game.h"

namespace game {

/** Turns its object for ever. */
class Rotator : public Component {
  public:
    /** Degrees in each fixed step, counter-clockwise. */
    float rotationSpeed = 0;

    void OnFixedUpdate() override { Object().SetLocalRotation(Object().LocalRotation() + rotationSpeed); }
};
BOOST_DESCRIBE_STRUCT(Rotator, (Component), (rotationSpeed))

}  // namespace game
