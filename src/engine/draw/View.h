#pragma once

#include "engine/core/Geometry.h"

namespace engine {

/** How a camera looks at the world, or the screen at what lies over it. */
struct View {
    /** From the units of what is drawn to the picture, which reaches from -1 to 1 in both directions, y up. */
    Affine ToPicture;
    /** The picture's size in pixels. */
    int Width = 0, Height = 0;

    /** Units are pixels from the bottom left corner. */
    static View OfPixels(int width, int height) { return {{2.0f / width, 0, 0, 2.0f / height, -1, -1}, width, height}; }
};

}  // namespace engine
