#pragma once

#include <cstdint>

namespace engine {

/** Inside the engine: counts whatever makes textures look different than before. */
inline int64_t textureChanges = 0;

}  // namespace engine
