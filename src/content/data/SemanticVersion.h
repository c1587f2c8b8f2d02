#pragma once

#include <compare>
#include <string>
#include <string_view>

namespace game {

/** "2.10.3". What follows the third number is ignored, if a point stands before it. */
struct SemanticVersion {
    int Major = 0, Minor = 0, Build = 0;

    auto operator<=>(const SemanticVersion&) const = default;
    std::string ToText() const;
    /** False, and all zero, when the text is no version. */
    static bool TryParse(std::string_view text, SemanticVersion& version);
    static SemanticVersion ParseOrDefault(std::string_view text, SemanticVersion defaultVersion);
};

}  // namespace game
