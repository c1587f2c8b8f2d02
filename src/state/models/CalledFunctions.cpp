#include "state/models/CalledFunctions.h"

namespace game {

std::string CalledFunctions::FingerprintOf(std::string_view storyState) {
    uint64_t hash = 0xCBF29CE484222325;
    for (const char byte : storyState) hash = (hash ^ static_cast<uint8_t>(byte)) * 0x100000001B3;
    char text[17];
    snprintf(text, sizeof text, "%016llx", static_cast<unsigned long long>(hash));
    return text;
}

}  // namespace game
