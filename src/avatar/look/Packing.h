#pragma once

#include <span>
#include <vector>

namespace game {

/** Whole pixels, y down. */
struct PixelBox {
    int X = 0, Y = 0, Width = 0, Height = 0;
};

/** Gives every box a place of its own, on a sheet that is as small as possible. Answers the sheet's size. */
PixelBox Pack(std::span<PixelBox> boxes);

}  // namespace game
