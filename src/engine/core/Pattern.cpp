#include "engine/core/Pattern.h"

#include <regex>

namespace engine {

struct Pattern::Expression : std::regex {
    using std::regex::regex;
};

Pattern::Pattern(const std::string& expression) : expression_(std::make_shared<const Expression>(expression)) {}

static Pattern::Match PartsOf(const std::cmatch& match) {
    Pattern::Match parts;
    for (const auto& part : match) parts.emplace_back(part.first, part.length());
    return parts;
}

Pattern::Match Pattern::Find(std::string_view text) const {
    std::cmatch match;
    std::regex_search(text.data(), text.data() + text.size(), match, *expression_);
    return PartsOf(match);
}

std::vector<Pattern::Match> Pattern::FindAll(std::string_view text) const {
    std::vector<Match> all;
    for (std::cregex_iterator match(text.data(), text.data() + text.size(), *expression_), end; match != end; ++match) {
        all.push_back(PartsOf(*match));
    }
    return all;
}

std::string Pattern::Replace(std::string_view text,
                             const std::function<std::string(std::string_view place)>& with) const {
    std::string replaced;
    const char* rest = text.data();
    for (const Match& match : FindAll(text)) {
        replaced.append(rest, match[0].data()) += with(match[0]);
        rest = match[0].data() + match[0].size();
    }
    return replaced.append(rest, text.data() + text.size());
}

}  // namespace engine
