#pragma once

namespace engine {

/** Gives the system what was freed. Takes a few milliseconds: for moments when nobody looks, as after a scene is
 * loaded. */
void ReturnFreeMemory();

}  // namespace engine
