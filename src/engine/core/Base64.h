#pragma once

#include <string>
#include <string_view>

namespace engine {

std::string ToBase64(std::string_view bytes);
/** Line breaks and other blanks mean nothing. std::invalid_argument when the text is something else. */
std::string FromBase64(std::string_view text);

}  // namespace engine
