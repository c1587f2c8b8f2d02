#pragma once

#include <span>
#include <string>
#include <vector>

#include "avatar/look/CutOut.h"

namespace game {

/** What a skeleton shows in a slot under a key. */
struct Layer {
    int Slot;
    std::string Key;
    CutOut Content;
};

/**
 * Leaves out the triangles that others hide in every pose, since the same bones move them: most of a body lies under
 * clothes. Shapes for which that is not certain stay as they are.
 */
void LeaveOutHidden(const std::shared_ptr<const skeleton::SkeletonData>& data, std::span<Layer> layers);

}  // namespace game
