/*
 * Fills numbered places in a text and writes numbers as text.
 */
#include "engine/core/Format.h"

#include <array>
#include <charconv>
#include <stdexcept>

namespace engine {

std::string FormatWith(std::string_view format, std::span<const std::string> values) {
    std::string text;
    for (size_t i = 0; i < format.size(); ++i) {
        const char c = format[i];
        if (c != '{' && c != '}') {
            text += c;
            continue;
        }
        // A doubled brace stands for one: "{{0}}" gives "{0}" and takes no value.
        if (i + 1 < format.size() && format[i + 1] == c) {
            text += c;
            ++i;
            continue;
        }
        // A lone '}' gets no end and so runs into the throw below.
        const size_t end = c == '{' ? format.find('}', i) : format.npos;
        const char* const last = format.data() + std::min(end, format.size());
        size_t index = 0;
        const auto parsed = std::from_chars(format.data() + i + 1, last, index);
        // The number must reach up to the brace: "{0x}" and "{}" are refused.
        if (end == format.npos || parsed.ec != std::errc() || parsed.ptr != last || index >= values.size()) {
            throw std::invalid_argument("The text cannot be filled with " + std::to_string(values.size()) +
                                        " values: " + std::string(format));
        }
        // Appended as it is; braces inside a value are not filled again.
        text += values[index];
        i = end;
    }
    return text;
}

std::string ToText(double value) {
    std::array<char, 40> buffer;
    // The shortest digits that read back as the same double, whatever the locale; 40 characters
    // are enough for them.
    return {buffer.data(), std::to_chars(buffer.data(), buffer.data() + buffer.size(), value).ptr};
}

}  // namespace engine
