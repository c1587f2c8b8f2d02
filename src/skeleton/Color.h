#pragma once

namespace skeleton {

/** Channels from 0 to 1, alpha not multiplied in. */
struct Color {
    float R = 1, G = 1, B = 1, A = 1;
};

}  // namespace skeleton
