/*
 * Works out where one letter's rectangle lies at a given moment, from the time, the letter's index
 * and the font size alone. Nothing is kept between calls, so equal arguments give equal
 * rectangles, and each effect ends as a shift, a growth, or no change.
 */
#include "engine/text/TextEffect.h"

#include <cmath>
#include <numbers>

namespace engine {
namespace {

constexpr double TURN = 2 * std::numbers::pi;

/** -1 to 1, the same for the same numbers. */
float Noise(uint32_t a, uint32_t b) {
    uint32_t mixed = a * 0x9e3779b1 ^ b * 0x85ebca77;
    mixed = (mixed ^ mixed >> 15) * 0x2c1b3c6d;
    mixed ^= mixed >> 12;
    return float(mixed & 0xffff) / 0x8000 - 1;
}

}  // namespace

void MoveLetter(TextRect& position, TextEffect effect, float fontSize, int character, double time) {
    float x = 0, y = 0, grow = 0;
    switch (effect) {
        case TextEffect::None:
            return;
        // A letter lags its neighbour by 0.08 of a turn, so 12.5 letters span one wave.
        case TextEffect::Wave:
            y = float(std::sin(TURN * (time - character * 0.08))) * 0.12f * fontSize;
            break;
        // Time is cut into 25 steps a second. Even numbers feed x and odd ones y, so the two
        // differ.
        case TextEffect::Shake: {
            const auto step = uint32_t(int64_t(time * 25));
            x = Noise(character, 2 * step) * 0.05f * fontSize;
            y = Noise(character, 2 * step + 1) * 0.05f * fontSize;
            break;
        }
        // Negative because y points down: letters leap up from their place, 1.5 times a second.
        case TextEffect::Bounce:
            y = -float(std::abs(std::sin(TURN / 2 * (1.5 * time - character * 0.1)))) * 0.25f * fontSize;
            break;
        case TextEffect::Pulse:
            grow = float(std::sin(TURN * (time - character * 0.05))) * 0.06f;
            break;
    }
    // Added on both sides, so the middle stays: a growth of 0.06 widens by 12%.
    const float width = (position.Right - position.Left) * grow, height = (position.Bottom - position.Top) * grow;
    position = {position.Left + x - width, position.Top + y - height, position.Right + x + width,
                position.Bottom + y + height};
}

}  // namespace engine
