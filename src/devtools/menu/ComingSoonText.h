#pragma once

#include <string>

namespace game {

/**
 * A block of ink that ends a scene for now: it stands first in the scene's first knot, so nothing behind it is reached.
 */
struct ComingSoonText {
    static bool HasComingSoonContent(const std::string& content, const std::string& comingSoonContent);
    /** At most once. What stands around it stays as it is. */
    static std::string AddComingSoonContent(const std::string& content, const std::string& comingSoonContent);
    /** Wherever it stands, with the line breaks around it. */
    static std::string RemoveComingSoonContent(const std::string& content, const std::string& comingSoonContent);
};

}  // namespace game
