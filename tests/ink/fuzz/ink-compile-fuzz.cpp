// Compiles whatever comes and plays it beside a twin that is saved and loaded again at every line: both must agree.

#include <cstdint>
#include <cstdlib>
#include <iostream>
#include <string>
#include <vector>

#include "ink/Story.h"

namespace {

// Files are separated by lines that hold only "%"; INCLUDE 1 names the second one.
class Pieces : public ink::IncludeHandler {
  public:
    explicit Pieces(std::string_view text) {
        for (size_t end; (end = text.find("\n%\n")) != text.npos; text.remove_prefix(end + 3)) {
            files_.emplace_back(text.substr(0, end + 1));
        }
        files_.emplace_back(text);
    }
    std::string Load(const std::string& name) override {
        const size_t index = name[0] - '0';
        return name.size() == 1 && index < files_.size() ? files_[index] : "";
    }

  private:
    std::vector<std::string> files_;
};

// The line with its tags and choices, or what went wrong.
std::string Step(ink::Story& story, int choice) {
    std::string result;
    try {
        if (story.CanContinue()) {
            result = story.Continue();
        } else {
            story.Choose(choice);
        }
    } catch (const ink::Error& error) {
        result = error.what();
    }
    for (const std::string& tag : story.Tags()) result += "\n# " + tag;
    for (const ink::Choice& offered : story.Choices()) result += "\n* " + offered.Text;
    return result;
}

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    const std::string_view text(reinterpret_cast<const char*>(data), size);
    Pieces pieces(text);
    const ink::Compilation compilation = ink::Compile(pieces.Load("0"), pieces);
    if (!compilation.Program) return 0;

    ink::Story story(compilation.Program), twin(compilation.Program);
    for (ink::Story* each : {&story, &twin}) {
        each->Seed(1);
        each->LimitSteps(2000);
        each->Bind("act", {}, [](const auto&) { return ink::Value(); });
        each->Bind(
            "ask", {}, [each](const auto&) { return each->Call("f", {}); }, ink::Story::Effect::None);
    }
    for (int step = 0; step < 30; ++step) {
        const std::string state = story.Save();
        twin.Load(state);
        if (twin.Save() != state) {
            std::cerr << state << "\nbecomes\n" << twin.Save() << "\n";
            std::abort();
        }
        const size_t choices = story.Choices().size();
        if (!story.CanContinue() && choices == 0) break;
        const int choice = choices == 0 ? 0 : static_cast<int>((size + static_cast<size_t>(step)) % choices);
        const std::string line = Step(story, choice);
        const std::string again = Step(twin, choice);
        if (line != again) {
            std::cerr << line << "\nis, from a saved state,\n" << again << "\n";
            std::abort();
        }
    }
    return 0;
}
