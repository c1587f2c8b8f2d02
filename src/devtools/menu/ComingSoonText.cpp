#include "devtools/menu/ComingSoonText.h"

#include <boost/algorithm/string/trim.hpp>

namespace game {

static constexpr auto LINE_BREAKS = "\r\n";

/** Where the line after the first knot's header begins; 0 when there is no knot. */
static size_t EndOfFirstHeader(const std::string& content) {
    for (size_t line = 0; line < content.size();) {
        const size_t end = std::min(content.find('\n', line), content.size());
        const std::string text = boost::trim_copy(content.substr(line, end - line));
        const bool isKnot = text.starts_with("==") && text.find_first_not_of("= \t") != std::string::npos;
        if (isKnot && !boost::trim_left_copy_if(text, boost::is_any_of("= \t")).starts_with("function ")) {
            return std::min(end + 1, content.size());
        }
        line = end + 1;
    }
    return 0;
}

bool ComingSoonText::HasComingSoonContent(const std::string& content, const std::string& comingSoonContent) {
    return !comingSoonContent.empty() && content.find(comingSoonContent) != std::string::npos;
}

std::string ComingSoonText::AddComingSoonContent(const std::string& content, const std::string& comingSoonContent) {
    if (content.empty()) return comingSoonContent;
    if (comingSoonContent.empty() || HasComingSoonContent(content, comingSoonContent)) return content;
    const size_t place = EndOfFirstHeader(content);
    const std::string before = boost::trim_right_copy(content.substr(0, place));
    return boost::trim_copy(before + "\n\n" + comingSoonContent + "\n\n" +
                            boost::trim_left_copy_if(content.substr(place), boost::is_any_of(LINE_BREAKS)));
}

std::string ComingSoonText::RemoveComingSoonContent(const std::string& content, const std::string& comingSoonContent) {
    if (!HasComingSoonContent(content, comingSoonContent)) return content;
    std::string text = content;
    for (size_t place = 0; (place = text.find(comingSoonContent, place)) != std::string::npos;) {
        const size_t last = place == 0 ? std::string::npos : text.find_last_not_of(LINE_BREAKS, place - 1);
        const size_t begin = last == std::string::npos ? 0 : last + 1;
        const size_t end = std::min(text.find_first_not_of(LINE_BREAKS, place + comingSoonContent.size()), text.size());
        text.replace(begin, end - begin, "\n");
        place = begin;
    }
    return boost::trim_copy(text);
}

}  // namespace game
