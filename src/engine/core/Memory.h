#pragma once

namespace engine {

/** Once, before a game starts: lets the system bring the memory that a start fills in large pages. */
void PrepareMemory();

/**
 * Gives the system what was freed, and all code. What still runs comes back by itself, from the file's cache; most of
 * it was only needed for a start, or by a driver's compiler, and stays away. Takes a few milliseconds: for another
 * thread, and for moments when nobody looks, as after a scene is loaded.
 */
void ReturnFreeMemory();

/** Whether so much code has come since then that giving it back is worth it, as after a driver's compiler ran. */
bool HasMuchCodeCome();

}  // namespace engine
