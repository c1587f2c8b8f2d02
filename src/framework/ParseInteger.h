#pragma once

#include <algorithm>
#include <charconv>
#include <optional>
#include <string_view>

namespace game {

/** The number that somebody typed, also with blanks around it or a plus before it. None when it is anything else. */
inline std::optional<int> ParseInteger(std::string_view text) {
    constexpr auto blanks = " \t\r\n";
    text.remove_prefix(std::min(text.find_first_not_of(blanks), text.size()));
    text = text.substr(0, text.find_last_not_of(blanks) + 1);
    if (text.starts_with('+')) text.remove_prefix(1);
    int number = 0;
    const char* const end = text.data() + text.size();
    const auto [stop, error] = std::from_chars(text.data(), end, number);
    return error == std::errc() && stop == end ? std::optional(number) : std::nullopt;
}

}  // namespace game
