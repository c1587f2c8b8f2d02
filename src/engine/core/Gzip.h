#pragma once

#include <string>
#include <string_view>

namespace engine {

/** What a .gz file holds. On any thread. */
std::string Gzip(std::string_view bytes);
/** FileError when it is damaged, or no such file. */
std::string Gunzip(std::string_view packed);

}  // namespace engine
