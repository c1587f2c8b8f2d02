#pragma once

#include "engine/draw/Sprite.h"
#include "framework/ScreenOrientation.h"

namespace game {

/** Gives the sprite renderer beside it the sprite for the way in which the game is played, if there is one. */
class OrientationSpriteLoader : public Component {
  public:
    OrderedMap<OrlundScreenOrientation, Ref<Sprite>> sprites;

    void OnCreate() override;
};
BOOST_DESCRIBE_STRUCT(OrientationSpriteLoader, (Component), (sprites))

}  // namespace game
