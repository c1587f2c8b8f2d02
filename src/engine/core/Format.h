#pragma once

#include <span>
#include <string>
#include <string_view>
#include <type_traits>

namespace engine {

/**
 * Fills "{0}", "{1}" ... of a text that may come from content; "{{" and "}}" are braces. Throws std::invalid_argument
 * when the text asks for something that is not there or has a single brace.
 */
std::string FormatWith(std::string_view format, std::span<const std::string> values);

inline std::string ToText(std::string_view text) { return std::string(text); }
inline std::string ToText(bool value) { return value ? "True" : "False"; }
std::string ToText(double value);
template <class Number>
requires std::is_integral_v<Number> std::string ToText(Number value) { return std::to_string(value); }

template <class... Values>
std::string Format(std::string_view format, const Values&... values) {
    const std::string texts[] = {ToText(values)..., {}};
    return FormatWith(format, std::span(texts, sizeof...(values)));
}

}  // namespace engine
