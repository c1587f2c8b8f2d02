#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/draw/Color32.h"

namespace engine {

/**
 * The picture in the form that every phone's GPU reads as it is, in a quarter of the room: blocks of 4 by 4 pixels with
 * alpha, row by row from the top. What reaches beyond the picture repeats its edge. For any thread.
 */
std::vector<uint8_t> CompressEtc2(std::span<const Color32> pixels, int width, int height);

}  // namespace engine
