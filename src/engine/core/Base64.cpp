/*
 * Turns bytes into Base64 text with padding and back, three bytes to four digits.
 */
#include "engine/core/Base64.h"

#include <cstdint>
#include <stdexcept>

namespace engine {
namespace {

constexpr std::string_view DIGITS = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

}  // namespace

std::string ToBase64(std::string_view bytes) {
    std::string text;
    // Room for each group, a begun one included: 4 bytes need (4 + 2) / 3 * 4 = 8 digits.
    text.reserve((bytes.size() + 2) / 3 * 4);
    for (size_t i = 0; i < bytes.size(); i += 3) {
        uint32_t bits = 0;
        for (size_t j = i; j < i + 3; ++j) bits = bits << 8 | (j < bytes.size() ? static_cast<uint8_t>(bytes[j]) : 0);
        // A last group of n bytes has n + 1 digits: "M" is 77, its bits give 19 and 16, hence
        // "TQ==".
        for (size_t j = 0; j < 4; ++j) text += i + j <= bytes.size() ? DIGITS[bits >> (18 - 6 * j) & 63] : '=';
    }
    return text;
}

std::string FromBase64(std::string_view text) {
    std::string bytes;
    bytes.reserve(text.size() / 4 * 3);
    uint32_t bits = 0;
    int count = 0;
    for (const char c : text.substr(0, text.find_last_not_of("= \t\r\n") + 1)) {
        if (c == ' ' || c == '\t' || c == '\r' || c == '\n') continue;
        const size_t digit = DIGITS.find(c);
        if (digit == DIGITS.npos) throw std::invalid_argument("This is no Base64");
        bits = bits << 6 | static_cast<uint32_t>(digit);
        count += 6;
        if (count < 8) continue;
        count -= 8;
        // Bits already written stay above `count`; the cast to char drops them.
        bytes += static_cast<char>(bits >> count);
    }
    return bytes;
}

}  // namespace engine
