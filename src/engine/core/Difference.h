#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace engine {

/**
 * What makes one text of another: short when they have much in common, and UTF-8 when they are. Takes about as long as
 * reading both. On any thread.
 */
std::string MakeDifference(std::string_view from, std::string_view to);
/** None when the difference is not one from this text. Not all are recognised: whoever cannot be sure has to check. */
std::optional<std::string> ApplyDifference(std::string_view from, std::string_view difference);

}  // namespace engine
