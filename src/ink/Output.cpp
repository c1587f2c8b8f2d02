#include "ink/Output.h"

namespace ink {

void Output::Clear() {
    text_.clear();
    tags_.clear();
    lineEnded_ = isGlued_ = hasText_ = false;
    tagsOfLine_ = split_ = tagsAtSplit_ = 0;
}

void Tidy(std::string_view text, std::string& result) {
    result.clear();
    bool blank = false;
    for (const char c : text) {
        if (c == ' ' || c == '\t') {
            blank = true;
            continue;
        }
        if (blank && c != '\n' && !result.empty() && result.back() != '\n') result += ' ';
        blank = false;
        result += c;
    }
}

std::string Tidied(std::string_view text) {
    std::string result;
    Tidy(text, result);
    return result;
}

}  // namespace ink
