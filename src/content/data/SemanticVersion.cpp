#include "content/data/SemanticVersion.h"

#include <charconv>

#include "engine/core/Format.h"

namespace game {

std::string SemanticVersion::ToText() const { return engine::Format("{0}.{1}.{2}", Major, Minor, Build); }

bool SemanticVersion::TryParse(std::string_view text, SemanticVersion& version) {
    version = {};
    int numbers[3] = {};
    for (int i = 0; i < 3; ++i) {
        const size_t point = text.find('.');
        if (point == std::string_view::npos && i < 2) return false;
        std::string_view part = text.substr(0, point);
        text.remove_prefix(std::min(text.size(), part.size() + 1));
        part.remove_prefix(std::min(part.size(), part.find_first_not_of(" \t")));
        part.remove_suffix(part.size() - std::min(part.size(), part.find_last_not_of(" \t") + 1));
        if (part.starts_with('+')) part.remove_prefix(1);
        const auto [end, error] = std::from_chars(part.data(), part.data() + part.size(), numbers[i]);
        if (error != std::errc() || end != part.data() + part.size()) return false;
    }
    version = {numbers[0], numbers[1], numbers[2]};
    return true;
}

SemanticVersion SemanticVersion::ParseOrDefault(std::string_view text, SemanticVersion defaultVersion) {
    SemanticVersion version;
    return TryParse(text, version) ? version : defaultVersion;
}

}  // namespace game
