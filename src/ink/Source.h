#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "ink/Compiler.h"

namespace ink {

// Collects what is wrong with a story, up to a number that nobody would read.
class Problems {
  public:
    void Add(Problem::Kind kind, const std::string& file, uint32_t line, std::string text);
    bool HasErrors() const { return errors_ > 0; }
    // In the order of the source, each once.
    std::vector<Problem> Take(const std::vector<std::string>& files);

  private:
    std::vector<Problem> problems_;
    size_t errors_ = 0, others_ = 0;
};

// The text of one file without its comments. Line ends are single line feeds, those inside comments too, so that line
// numbers are those of the file. The text ends with a line end.
class Source {
  public:
    Source(std::string name, std::string_view text, Problems& problems);

    const std::string& Name() const { return name_; }
    const std::string& Text() const { return text_; }
    // From 1.
    uint32_t LineOf(size_t position) const;

  private:
    std::string name_;
    std::string text_;
    std::vector<size_t> lineStarts_;
    mutable size_t lastLine_ = 1;  // the last answer; mostly the next one is that line or the one behind it
};

}  // namespace ink
