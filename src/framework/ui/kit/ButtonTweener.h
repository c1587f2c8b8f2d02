#pragma once

#include "engine/core/Task.h"
#include "engine/scene/SceneObject.h"
#include "framework/Game.h"

namespace game {

/** Lets a button pop up when it comes, and give way when it is pressed. */
class ButtonTweener : public Component {
  public:
    float spawnAnimationDuration = 0.3f;
    float fadeOutAnimationScaleDownSize = 0.9f, fadeOutAnimationDuration = 0.15f;

    /** To the scale that it had when it started. */
    Task<> SpawnButtonAnimation(CancellationToken token);
    /** Down and up again, to a scale of 1. */
    Task<> FadeOutButtonAnimation(CancellationToken token);

    void OnStart() override;

  private:
    Vec2 originalScale_{1, 1};
};
BOOST_DESCRIBE_STRUCT(ButtonTweener, (Component),
                      (spawnAnimationDuration, fadeOutAnimationScaleDownSize, fadeOutAnimationDuration))

}  // namespace game
