#pragma once

#include <memory>
#include <string_view>

#include "skeleton/ReadSkeleton.h"

namespace skeleton {

/** Two pages of 64 by 64 pixels with the pictures a, b (first page) and c (second page), 32 by 32 each. */
inline Atlas MakeAtlas() {
    const std::vector<PageMaterial> materials{{std::make_shared<int>(1), 0, 0}, {std::make_shared<int>(2), 0, 0}};
    return Atlas("test.atlas",
                 "one.png\nsize:64,64\na\nbounds:0,0,32,32\nb\nbounds:32,0,32,32\n\n"
                 "two.png\nsize:64,64\nc\nbounds:0,0,32,32\n",
                 materials);
}

inline std::shared_ptr<const SkeletonData> Load(std::string_view json) {
    return ReadSkeleton("test.json", json, MakeAtlas());
}

}  // namespace skeleton
