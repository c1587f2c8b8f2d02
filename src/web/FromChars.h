#pragma once

// Read before every file of the page: its standard library knows std::from_chars only for whole numbers.
#include <charconv>
#include <concepts>
#include <cstdlib>
#include <limits>
#include <string>
#include <string_view>
#include <system_error>

namespace std {

template <floating_point Number>
from_chars_result from_chars(const char* first, const char* last, Number& value) {
    const string_view all(first, last - first);
    const string number(all.substr(0, all.find_first_not_of("0123456789.eE+-")));
    char* end = nullptr;
    // strtod takes a plus sign, too.
    const double read = number.starts_with('+') ? 0 : strtod(number.c_str(), &end);
    if (!end || end == number.c_str()) return {first, errc::invalid_argument};
    const char* const stop = first + (end - number.c_str());
    if (read > numeric_limits<Number>::max() || read < numeric_limits<Number>::lowest()) {
        return {stop, errc::result_out_of_range};
    }
    value = static_cast<Number>(read);
    return {stop, errc()};
}

}  // namespace std
