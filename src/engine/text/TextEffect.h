#pragma once

#include <cstdint>

#include "engine/text/TextLayout.h"

namespace engine {

enum class TextEffect : uint8_t { None, Wave, Shake, Bounce, Pulse };

/** Moves a letter's rectangle to where it is at a time. Neighbours move one after the other. */
void MoveLetter(TextRect& position, TextEffect effect, float fontSize, int character, double time);

}  // namespace engine
