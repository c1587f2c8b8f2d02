#pragma once

#include "engine/motion/Tween.h"
#include "engine/scene/SceneObject.h"
#include "framework/Game.h"

namespace game {

/** For the calls of templates: starts the tweens that carry an id from their beginning. */
class TweenPlayerById : public Component {
  public:
    std::string id;

    void Play() { Tweens::Restart(id); }
    /** Only those that move its own object. */
    void PlayInOwnObject() { Tweens::Restart(id, &Object()); }
};
BOOST_DESCRIBE_STRUCT(TweenPlayerById, (Component), (id, Play, PlayInOwnObject))

}  // namespace game
