// Plays the stories of a folder against the transcripts that lie beside them.

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <map>
#include <set>
#include <sstream>
#include <string>
#include <vector>

#include "ink/Story.h"

namespace {

std::string ReadFile(const std::filesystem::path& path) {
    std::ifstream file(path, std::ios::binary);
    if (!file) throw std::runtime_error("cannot open " + path.string());
    return {std::istreambuf_iterator<char>(file), {}};
}

class Folder : public ink::IncludeHandler {
  public:
    explicit Folder(std::filesystem::path path) : path_(std::move(path)) {}
    std::string Load(const std::string& name) override { return ReadFile(path_ / name); }

  private:
    std::filesystem::path path_;
};

std::string Trimmed(std::string_view text) {
    const size_t first = text.find_first_not_of(" \t\r\n");
    if (first == text.npos) return {};
    return std::string(text.substr(first, text.find_last_not_of(" \t\r\n") + 1 - first));
}

// The two sides of "name = value"; the name may be a call with arguments.
std::pair<std::string, std::string> Sides(const std::string& text) {
    int depth = 0;
    bool quoted = false;
    for (size_t i = 0; i < text.size(); ++i) {
        if (text[i] == '"') quoted = !quoted;
        if (!quoted) depth += (text[i] == '(') - (text[i] == ')');
        if (text[i] == '=' && !quoted && depth == 0) return {Trimmed(text.substr(0, i)), Trimmed(text.substr(i + 1))};
    }
    return {Trimmed(text), ""};
}

class Player {
  public:
    Player(std::filesystem::path path, const std::string& source) : source_(source), folder_(path.parent_path()) {
        const ink::Compilation compilation = ink::Compile(source_, folder_);
        error_ = compilation.ErrorText();
        if (compilation.Program) story_ = std::make_unique<ink::Story>(compilation.Program);
    }

    // Returns what is wrong, or nothing.
    std::string Play(const std::string& transcript) {
        std::istringstream lines(transcript);
        std::vector<std::string> all;
        for (std::string line; std::getline(lines, line);) {
            if (!Trimmed(line).empty() && line[0] != ';') all.push_back(Trimmed(line));
        }
        for (size_t i = 0; i < all.size(); ++i) {
            // A line, a row of choices and a row of calls belong together.
            const char kind = all[i][0];
            std::string wanted = all[i];
            const auto belongs = [&](const std::string& next) {
                return (kind == '=' && next[0] == '#') || (kind == '*' && next[0] == '*') ||
                       (kind == '@' && next[0] == '@');
            };
            while (i + 1 < all.size() && belongs(all[i + 1])) wanted += "\n" + all[++i];
            const bool leadsToText = kind == '=' || (kind == '@' && i + 1 < all.size() && all[i + 1][0] == '=');
            std::string got;
            try {
                got = Step(kind, wanted, leadsToText);
            } catch (const std::exception& error) {
                got = std::string("error: ") + error.what();
            }
            if (got != wanted) return "expected:\n" + wanted + "\ngot:\n" + got;
        }
        return {};
    }

  private:
    std::string Step(char kind, const std::string& wanted, bool leadsToText) {
        if (wanted == "! compile-error") return story_ ? "a story" : wanted;
        if (!story_) return error_;
        if (kind == '!') return Command(wanted);
        if (kind == '>') {
            story_->Choose(std::stoi(wanted.substr(1)));
            return wanted;
        }
        if (!isReady_) Advance(leadsToText);
        if (kind == '@') return TakeCalls();
        isReady_ = false;
        if (!calls_.empty()) return TakeCalls() + "\nbefore " + wanted;
        return line_.empty() ? Choices() : line_;
    }

    // Goes on to the next line, or to the point where the story stops. With `toText`, tags alone count as a line.
    void Advance(bool toText) {
        line_.clear();
        while (story_->CanContinue() && line_.empty()) {
            const std::string text = Trimmed(story_->Continue());
            if (text.empty() && (story_->Tags().empty() || !toText)) continue;
            line_ = Trimmed("= " + text);
            for (const std::string& tag : story_->Tags()) line_ += "\n" + Trimmed("# " + tag);
        }
        isReady_ = true;
    }

    std::string TakeCalls() {
        std::string text;
        for (const std::string& call : calls_) text += (text.empty() ? "@ " : "\n@ ") + call;
        calls_.clear();
        return text;
    }

    std::string Choices() {
        std::string text;
        for (const ink::Choice& choice : story_->Choices()) {
            if (choice.IsFallback) continue;
            text += (text.empty() ? "" : "\n") + Trimmed("* " + choice.Text);
            for (const std::string& tag : choice.Tags) text += "\n" + Trimmed("*# " + tag);
        }
        return text.empty() ? "." : text;
    }

    std::string Command(const std::string& wanted) {
        std::istringstream words(wanted.substr(1));
        std::string name, rest;
        words >> name;
        std::getline(words, rest);
        rest = Trimmed(rest);
        const auto [left, right] = Sides(rest);
        const auto answer = [&, &expected = right](const std::string& got) { return got == expected ? wanted : got; };

        if (name == "set") {
            story_->SetVariable(left, Values(right).at(0));
        } else if (name == "value") {
            return answer(story_->Variable(left).ToText());
        } else if (name == "visits") {
            return answer(std::to_string(story_->Visits(left)));
        } else if (name == "returns" || name == "prints") {
            const auto [function, arguments] = Call(left);
            std::string printed;
            const ink::Value result = story_->Call(function, arguments, &printed);
            return answer(Trimmed(name == "returns" ? result.ToText() : printed));
        } else if (name == "goto") {
            const auto [path, arguments] = Call(rest);
            story_->GoTo(path, arguments);
        } else if (name == "flow") {
            story_->SwitchFlow(rest);
        } else if (name == "default") {
            story_->SwitchToDefaultFlow();
        } else if (name == "bind") {
            Bind(rest, false, {});
        } else if (name == "bind-pure") {
            Bind(left, true, Values(right).at(0));
        } else if (name == "reload") {
            const std::string state = story_->Save();
            const auto bindings = std::move(bindings_);
            bindings_.clear();
            story_ = std::make_unique<ink::Story>(ink::Compile(source_, folder_).Program);
            story_->Load(state);
            for (const auto& [function, binding] : bindings) Bind(function, binding.first, binding.second);
        } else {
            return "unknown command";
        }
        return wanted;
    }

    void Bind(const std::string& name, bool isPure, const ink::Value& result) {
        bindings_[name] = {isPure, result};
        const auto function = [this, name, isPure, result](const std::vector<ink::Value>& arguments) {
            std::string text;
            for (const ink::Value& argument : arguments)
                text += (&argument == &arguments[0] ? "" : ", ") + argument.ToText();
            if (!isPure) calls_.push_back(name + "(" + text + ")");
            return result;
        };
        story_->Bind(name, {}, function, isPure ? ink::Story::Effect::None : ink::Story::Effect::Any);
    }

    std::pair<std::string, std::vector<ink::Value>> Call(const std::string& text) {
        const size_t bracket = text.find('(');
        if (bracket == text.npos) return {text, {}};
        return {Trimmed(text.substr(0, bracket)), Values(text.substr(bracket + 1, text.rfind(')') - bracket - 1))};
    }

    // Lets the compiler read the values: as the first ones of variables.
    std::vector<ink::Value> Values(const std::string& text) {
        std::vector<std::string> parts(1);
        int depth = 0;
        bool quoted = false;
        for (const char c : text) {
            if (c == '"') quoted = !quoted;
            if (!quoted) depth += (c == '(') - (c == ')');
            if (c == ',' && !quoted && depth == 0) {
                parts.emplace_back();
            } else {
                parts.back() += c;
            }
        }
        std::vector<ink::Value> values;
        for (const std::string& part : parts) {
            if (Trimmed(part).empty()) continue;
            const std::string line = "VAR value_of_the_player = " + Trimmed(part) + "\n";
            const ink::Compilation compilation = ink::Compile(line + source_, folder_);
            if (!compilation.Program) throw std::runtime_error(compilation.ErrorText());
            values.push_back(ink::Story(compilation.Program).Variable("value_of_the_player"));
        }
        return values;
    }

    const std::string source_;
    Folder folder_;
    std::string error_;
    std::unique_ptr<ink::Story> story_;
    std::map<std::string, std::pair<bool, ink::Value>> bindings_;
    std::vector<std::string> calls_;
    std::string line_;
    bool isReady_ = false;
};

}  // namespace

int main(int count, char** arguments) {
    if (count != 2) {
        std::cerr << "usage: ink-cases FOLDER\n";
        return 2;
    }
    std::set<std::filesystem::path> stories;
    for (const auto& entry : std::filesystem::directory_iterator(arguments[1])) {
        if (entry.path().extension() == ".ink") stories.insert(entry.path());
    }
    int passed = 0;
    for (std::filesystem::path path : stories) {
        std::string problem;
        try {
            const std::string source = ReadFile(path);
            problem = Player(path, source).Play(ReadFile(std::filesystem::path(path).replace_extension(".expected")));
        } catch (const std::exception& error) {
            problem = error.what();
        }
        if (problem.empty()) {
            ++passed;
        } else {
            std::cout << path.stem().string() << ": " << problem << "\n\n";
        }
    }
    const size_t failed = stories.size() - static_cast<size_t>(passed);
    std::cout << passed << " passed, " << failed << " failed\n";
    return failed == 0 && passed > 0 ? 0 : 1;
}
