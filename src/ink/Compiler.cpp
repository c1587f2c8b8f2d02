#include "ink/Compiler.h"

#include <algorithm>
#include <list>

#include "ink/Generator.h"
#include "ink/Parser.h"
#include "ink/Source.h"

namespace ink {
namespace {

// Reads a file and all that it includes into one story.
class Reader {
  public:
    Reader(IncludeHandler& includes, Problems& problems) : includes_(includes), problems_(problems) {}

    void Read(const std::string& name, std::string_view text) {
        Story.Length += text.size();
        const Source& source = sources_.emplace_back(name, text, problems_);
        const auto file = static_cast<uint16_t>(Story.Files.size());
        Story.Files.push_back(name);
        Story.Memory.emplace_back();
        const auto include = [&](const std::string& included, uint32_t line) { Include(included, source, line); };
        Parser(source, file, Story, problems_, include).ParseFile();
    }

    syntax::Story Story;

  private:
    // Files that include each other under many names would go on for ever.
    static constexpr size_t MOST_FILES = 10'000;
    static constexpr size_t MOST_TEXT = 64 << 20;
    static constexpr size_t DEEPEST = 50;

    void Include(const std::string& name, const Source& from, uint32_t line) {
        const auto fail = [&](const std::string& text) {
            problems_.Add(Problem::Kind::Error, from.Name(), line, text);
        };
        std::string fullName, text;
        try {
            fullName = includes_.Resolve(name);
            if (std::find(open_.begin(), open_.end(), fullName) != open_.end()) {
                return fail("The file \"" + name + "\" includes itself");
            }
            if (Story.Length > MOST_TEXT) return fail("The text is too long for one story");
            if (open_.size() == DEEPEST || Story.Files.size() >= MOST_FILES) {
                return fail("Too many files are included");
            }
            text = includes_.Load(fullName);
        } catch (const std::exception& error) {
            return fail("The file \"" + name + "\" cannot be read: " + error.what());
        }
        open_.push_back(fullName);
        Read(name, text);
        open_.pop_back();
    }

    IncludeHandler& includes_;
    Problems& problems_;
    std::list<Source> sources_;  // which the story refers to
    std::vector<std::string> open_;
};

}  // namespace

std::string Problem::ToText() const {
    return (File.empty() ? "" : File + ", ") + "line " + std::to_string(Line) + ": " + Text;
}

std::string Compilation::ErrorText() const {
    std::string text;
    for (const Problem& problem : Problems) {
        if (problem.What == Problem::Kind::Error) text += problem.ToText() + "\n";
    }
    return text;
}

Compilation Compile(std::string_view source, IncludeHandler& includes) {
    Problems problems;
    Reader reader(includes, problems);
    reader.Read("", source);
    Compilation compilation;
    const auto files = reader.Story.Files;
    compilation.Program = Generator(std::move(reader.Story), problems).Generate();
    compilation.Problems = problems.Take(files);
    return compilation;
}

}  // namespace ink
