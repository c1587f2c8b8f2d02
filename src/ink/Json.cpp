#include "ink/Json.h"

#include <charconv>

namespace ink::json {

void WriteString(std::string& out, std::string_view text) {
    out += '"';
    for (const char c : text) {
        if (c == '"' || c == '\\') {
            out += '\\';
            out += c;
        } else if (c == '\n') {
            out += "\\n";
        } else if (static_cast<uint8_t>(c) < 0x20) {
            static constexpr char DIGITS[] = "0123456789abcdef";
            out += "\\u00";
            out += DIGITS[c >> 4];
            out += DIGITS[c & 15];
        } else {
            out += c;
        }
    }
    out += '"';
}

void WriteNumber(std::string& out, int64_t number) {
    char buffer[24];
    out.append(buffer, std::to_chars(buffer, buffer + sizeof buffer, number).ptr);
}

void WriteNumber(std::string& out, float number) {
    char buffer[64];
    const std::string_view text(
        buffer, static_cast<size_t>(
                    std::to_chars(buffer, buffer + sizeof buffer, number, std::chars_format::scientific).ptr - buffer));
    out += text;
}

}  // namespace ink::json
