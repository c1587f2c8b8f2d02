#include "ink/Source.h"

#include <algorithm>
#include <unordered_map>
#include <utility>

namespace ink {
namespace {

// Length of the well-formed character at the start of `text`, 0 when it is malformed. So is a zero, which stands for
// the end of the text: what follows it would be lost.
size_t CharacterLength(std::string_view text) {
    const auto lead = static_cast<uint8_t>(text[0]);
    if (lead < 0x80) return lead > 0;
    const size_t length = lead >= 0xF0 ? 4 : lead >= 0xE0 ? 3 : 2;
    if (lead < 0xC2 || lead > 0xF4 || text.size() < length) return 0;
    for (size_t i = 1; i < length; ++i) {
        if ((text[i] & 0xC0) != 0x80) return 0;
    }
    const auto second = static_cast<uint8_t>(text[1]);
    const bool overlong = (lead == 0xE0 && second < 0xA0) || (lead == 0xF0 && second < 0x90);
    const bool beyond = (lead == 0xED && second > 0x9F) || (lead == 0xF4 && second > 0x8F);
    return overlong || beyond ? 0 : length;
}

}  // namespace

void Problems::Add(Problem::Kind kind, const std::string& file, uint32_t line, std::string text) {
    constexpr size_t MOST = 10'000;
    size_t& count = kind == Problem::Kind::Error ? errors_ : others_;
    if (++count > MOST) return;
    problems_.push_back({kind, file, static_cast<int>(line), std::move(text)});
}

std::vector<Problem> Problems::Take(const std::vector<std::string>& files) {
    std::unordered_map<std::string_view, size_t> places;
    for (const std::string& file : files) places.emplace(file, places.size());
    std::stable_sort(problems_.begin(), problems_.end(), [&](const Problem& a, const Problem& b) {
        return std::pair(places[a.File], a.Line) < std::pair(places[b.File], b.Line);
    });
    // The text of a choice is compiled twice.
    const auto same = [](const Problem& a, const Problem& b) {
        return a.Line == b.Line && a.Text == b.Text && a.File == b.File;
    };
    problems_.erase(std::unique(problems_.begin(), problems_.end(), same), problems_.end());
    return std::move(problems_);
}

Source::Source(std::string name, std::string_view text, Problems& problems) : name_(std::move(name)) {
    if (text.starts_with("\xEF\xBB\xBF")) text.remove_prefix(3);
    text_.reserve(text.size() + 1);
    lineStarts_.push_back(0);

    size_t i = 0;
    const auto endLine = [&] {
        text_ += '\n';
        lineStarts_.push_back(text_.size());
    };
    const auto report = [&](std::string problem) {
        problems.Add(Problem::Kind::Error, name_, static_cast<uint32_t>(lineStarts_.size()), std::move(problem));
    };
    const auto isPlain = [](char c) { return c >= ' ' && c < 0x7F && c != '\\' && c != '/'; };
    while (i < text.size()) {
        if (isPlain(text[i])) {
            const size_t start = i;
            while (++i < text.size() && isPlain(text[i])) {
            }
            text_.append(text, start, i - start);
            continue;
        }
        const char c = text[i];
        const char next = i + 1 < text.size() ? text[i + 1] : '\0';
        if (c == '\n') {
            endLine();
            ++i;
        } else if (c == '\r' && next == '\n') {
            ++i;
        } else if (c == '\\' && next != '\n' && next != '\r' && next > 0) {
            text_.append(text, i, 2);
            i += 2;
        } else if (c == '/' && next == '/') {
            i = std::min(text.find('\n', i), text.size());
        } else if (c == '/' && next == '*') {
            const size_t end = text.find("*/", i + 2);
            if (end == text.npos) report("This comment is never closed with */");
            const size_t behind = std::min(end, text.size() - 2) + 2;
            for (; i < behind; ++i) {
                if (text[i] == '\n') endLine();
            }
        } else if (const size_t length = CharacterLength(text.substr(i))) {
            text_.append(text, i, length);
            i += length;
        } else {
            report("This is not UTF-8 text");
            i = std::min(text.find('\n', i), text.size());
        }
    }
    endLine();
}

uint32_t Source::LineOf(size_t position) const {
    const auto startsAfter = [&](size_t line) { return line > lineStarts_.size() || lineStarts_[line - 1] > position; };
    if (!startsAfter(lastLine_ + 1)) ++lastLine_;  // at least one further
    if (startsAfter(lastLine_) || !startsAfter(lastLine_ + 1)) {
        lastLine_ = std::upper_bound(lineStarts_.begin(), lineStarts_.end(), position) - lineStarts_.begin();
    }
    return static_cast<uint32_t>(lastLine_);
}

}  // namespace ink
