#pragma once

#include "engine/core/Task.h"
#include "engine/scene/Component.h"
#include "framework/Game.h"

namespace game {

/** When it starts, its object's children grow to their full size, one after the other. */
class SequenceTweener : public Component {
  public:
    float animationDuration = 2;
    /** In real time. */
    float delayBetweenChildren = 0.2f;

    void OnStart() override { GrowChildren().Forget(); }

  private:
    Task<> GrowChildren();
};
BOOST_DESCRIBE_STRUCT(SequenceTweener, (Component), (animationDuration, delayBetweenChildren))

}  // namespace game
