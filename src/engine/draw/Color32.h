#pragma once

#include <algorithm>
#include <cstdint>

#include "engine/core/Color.h"

namespace engine {

/** A byte for each part; alpha is not multiplied in. */
struct Color32 {
    uint8_t R = 255, G = 255, B = 255, A = 255;

    Color32() = default;
    constexpr Color32(uint8_t r, uint8_t g, uint8_t b, uint8_t a = 255) : R(r), G(g), B(b), A(a) {}
    Color32(const Color& color) : R(ToByte(color.R)), G(ToByte(color.G)), B(ToByte(color.B)), A(ToByte(color.A)) {}
    friend bool operator==(Color32, Color32) = default;

  private:
    static uint8_t ToByte(float part) { return static_cast<uint8_t>(std::clamp(part, 0.0f, 1.0f) * 255 + 0.5f); }
};

}  // namespace engine
