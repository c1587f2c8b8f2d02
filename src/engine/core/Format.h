#pragma once

#include <concepts>
#include <span>
#include <string>
#include <string_view>

namespace engine {

/**
 * Fills "{0}", "{1}" ... of a text that may come from content; "{{" and "}}" are braces. Throws std::invalid_argument
 * when the text asks for something that is not there or has a single brace.
 */
std::string FormatWith(std::string_view format, std::span<const std::string> values);

inline std::string ToText(std::string_view text) { return std::string(text); }
std::string ToText(double value);
template <std::integral Number>
std::string ToText(Number value) {
    if constexpr (std::is_same_v<Number, bool>) return value ? "True" : "False";
    return std::to_string(value);
}

template <class... Values>
std::string Format(std::string_view format, const Values&... values) {
    const std::string texts[] = {ToText(values)..., {}};
    return FormatWith(format, std::span(texts, sizeof...(values)));
}

}  // namespace engine
