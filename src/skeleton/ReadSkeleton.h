#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "skeleton/Atlas.h"
#include "skeleton/SkeletonData.h"

namespace skeleton {

/**
 * Reads a skeleton file of version 3.8, 4.0 or 4.1. `file` is its name for messages, `scale` what one of its lengths
 * measures in skeleton units. The atlas is not needed afterwards. Throws FileError when the file is damaged; newer or
 * dangling parts that it can do without are left out and listed in SkeletonData::Remarks.
 */
std::shared_ptr<const SkeletonData> ReadSkeleton(const std::string& file, std::string_view text, const Atlas& atlas,
                                                 float scale = 1);

}  // namespace skeleton
