#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// Writes JSON for saved stories. Integers and floats stay apart: a float has a point or an exponent.

namespace ink::json {

void WriteString(std::string& out, std::string_view text);
void WriteNumber(std::string& out, int64_t number);
void WriteNumber(std::string& out, float number);

}  // namespace ink::json
