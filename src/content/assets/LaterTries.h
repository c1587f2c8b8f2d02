#pragma once

#include <set>

#include "engine/core/Task.h"
#include "framework/Game.h"

namespace game {

/**
 * For those who show something without assets that could not be had, or with what stands in for them:
 *
 *     for (LaterTries tries; !IsComplete();) {
 *         co_await tries.Next(missing);
 *         ...try again
 *     }
 */
class LaterTries {
  public:
    /** Waits for a while, longer each time, and until there is hope that one of the missing assets can be had. */
    Task<> Next(std::set<std::string> missing);

  private:
    double pause_ = 2;
};

}  // namespace game
