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
    /** After a pause, longer each time, and as soon as there is hope that one of them can be had now. */
    Task<> Next(std::set<std::string> missing);

  private:
    double pause_ = 2;
};

}  // namespace game
