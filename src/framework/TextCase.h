#pragma once

#include <string>
#include <string_view>

#include "framework/Game.h"

/** For ids and keys, which are ASCII. */
namespace game {

inline std::string ToLower(std::string text) {
    for (char& letter : text) letter += letter >= 'A' && letter <= 'Z' ? 'a' - 'A' : 0;
    return text;
}
inline bool EqualsIgnoringCase(std::string_view a, std::string_view b) {
    return a.size() == b.size() && ToLower(std::string(a)) == ToLower(std::string(b));
}

}  // namespace game
