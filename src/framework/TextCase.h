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
inline bool EqualsIgnoringCase(const std::string& a, const std::string& b) {
    return a.size() == b.size() && ToLower(a) == ToLower(b);
}

}  // namespace game
