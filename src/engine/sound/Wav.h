#pragma once

#include <string>
#include <string_view>

#include "engine/sound/AudioData.h"

namespace engine {

/** One or two channels of whole numbers with 16 bits or more. AudioError for all else. */
void ReadWav(std::string_view bytes, AudioData& into);

/** With 16 bits; the channels take turns. */
std::string WriteWav(std::span<const int16_t> samples, int channels, int rate);

}  // namespace engine
