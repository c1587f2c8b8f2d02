#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace ink {

// Text while it is being printed. Knows what becomes of line ends: there are no blank lines, and glue joins what stands
// on both sides of it.
class Output {
  public:
    void Print(std::string_view text, bool isVisible) {
        if (isVisible) {
            if (lineEnded_) text_ += '\n';
            lineEnded_ = isGlued_ = false;
            hasText_ = true;
            ++printed_;
        }
        text_ += text;
    }
    // Blanks in a line: one is enough, and none at its start.
    void PrintBlank() {
        if (hasText_ && text_.back() != ' ') text_ += ' ';
    }
    void AddTag(std::string tag) { tags_.push_back(std::move(tag)); }
    void Glue() {
        lineEnded_ = false;
        isGlued_ = true;
    }
    // Returns whether a line has now ended that had not before.
    bool EndLine() {
        if (lineEnded_ || isGlued_ || !hasText_) return false;
        lineEnded_ = true;
        tagsOfLine_ = tags_.size();
        return true;
    }
    void JoinLines() { lineEnded_ = false; }
    // Visible text has been printed, and a line end behind it.
    bool LineEnded() const { return lineEnded_; }
    // Grows with every visible text.
    uint32_t Printed() const { return printed_; }

    // Says that the first part ends here: of a choice, that is what is printed again when it is taken.
    void Split() {
        split_ = text_.size();
        tagsAtSplit_ = tags_.size();
    }
    std::string_view FirstPart() const { return std::string_view(text_).substr(0, split_); }
    std::vector<std::string> FirstTags() const { return {tags_.begin(), tags_.begin() + tagsAtSplit_}; }

    const std::string& RawText() const { return text_; }
    const std::vector<std::string>& Tags() const { return tags_; }
    // Without the tags that came behind the end of the line.
    std::vector<std::string> TagsOfLine() const {
        return {tags_.begin(), lineEnded_ ? tags_.begin() + tagsOfLine_ : tags_.end()};
    }
    void Clear();

  private:
    std::string text_;
    std::vector<std::string> tags_;
    bool lineEnded_ = false;
    bool isGlued_ = false;
    bool hasText_ = false;
    uint32_t printed_ = 0;
    size_t tagsOfLine_ = 0;
    size_t split_ = 0, tagsAtSplit_ = 0;
};

// Single blanks between words, none at the ends of lines.
void Tidy(std::string_view text, std::string& result);
std::string Tidied(std::string_view text);

}  // namespace ink
