#pragma once

#include "engine/draw/Texture.h"
#include "framework/Game.h"

namespace game {

/** The picture a little out of focus and darker, so that people stand out from it. Small: that is enough for it. */
Ref<Texture> Soften(const Texture& picture);

}  // namespace game
