#pragma once

#include "engine/draw/Texture.h"
#include "framework/Game.h"

namespace game {

/**
 * The picture a little out of focus and darker, with a lamp in the middle, so that people stand out from it. Small:
 * that is enough for it, and quick to draw.
 */
Ref<Texture> Soften(const Texture& picture);

}  // namespace game
