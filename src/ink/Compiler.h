#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace ink {

struct Program;

// Finds the texts that INCLUDE lines name. Both calls come on the compiling thread, once for each line, in source
// order.
class IncludeHandler {
  public:
    virtual ~IncludeHandler() = default;
    virtual std::string Resolve(const std::string& name) { return name; }
    virtual std::string Load(const std::string& fullName) = 0;
};

struct Problem {
    enum class Kind { Error, Warning, Note };

    Kind What;
    std::string File;  // the name as written after INCLUDE, empty for the main text
    int Line;          // from 1
    std::string Text;

    std::string ToText() const;
};

// A knot or stitch as the writer declared it.
struct Section {
    std::string Name;
    bool IsFunction = false;
    bool HasParameters = false;
    std::vector<Section> Stitches;
};

struct Compilation {
    std::shared_ptr<const Program> Program;  // none when there are errors; Story plays it
    std::vector<Problem> Problems;           // in the order of the source

    // One line for each error.
    std::string ErrorText() const;
};

// Compiles a story. Whatever the source holds, it reports all that is wrong with it and does not throw. Compilations
// share nothing, so they may run on any thread beside each other and beside running stories.
Compilation Compile(std::string_view source, IncludeHandler& includes);

}  // namespace ink
