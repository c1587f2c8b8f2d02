#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "ink/Lexer.h"
#include "ink/Source.h"
#include "ink/Syntax.h"

namespace ink {

// Reads one file into a story. Text before its first knot goes where the story's top-level text stands at that moment,
// its knots behind those already read. A line that cannot be read is reported and left out.
class Parser {
  public:
    // Called at an INCLUDE line, to read the named file into the same story.
    using Include = std::function<void(const std::string& name, uint32_t line)>;

    Parser(const Source& source, uint16_t file, syntax::Story& story, Problems& problems, Include include);

    void ParseFile();

  private:
    struct Failure {
        size_t Position;
        std::string Text;
    };
    // One level of nesting. There is a limit, or a hostile file could use up the thread's stack.
    class Level {
      public:
        explicit Level(Parser& parser) : parser_(parser) {
            if (parser.depth_ == DEEPEST) parser.Fail("This is nested too deeply");
            ++parser.depth_;
        }
        ~Level() { --parser_.depth_; }
        Level(const Level&) = delete;
        Level& operator=(const Level&) = delete;

      private:
        static constexpr int DEEPEST = 60;
        Parser& parser_;
    };
    // What ends a piece of content besides the line end and a closing brace.
    enum Stop : unsigned { BARS = 1, BRACKETS = 2, QUOTE = 4, TAG = 8, BARE_ARROW = 16 };

    // Lines
    void ParseHeader();
    void ParseKnot(uint32_t line);
    void ParseStitch(uint32_t line);
    void ParseParameters(std::vector<Parameter>& parameters);
    void ParseLines(syntax::Block& block);
    void ParseStatement(syntax::Block& block);
    bool ParseDeclaration();
    void ParseConstantOrVariable(bool isConstant);
    void ParseFamily();
    syntax::Family::Item ParseFamilyItem(int64_t number);
    void ParseExternal();
    void ParseInclude();
    void ParseLogic(syntax::Block& block);
    std::optional<syntax::Assignment> ParseAssignment(std::string_view name);
    void ParseChoice(syntax::Block& block);
    void ParseGather(syntax::Block& block);
    void ParseContentLine(syntax::Block& block);
    std::string ParseLabel();

    // Content
    syntax::Content ParseContent(unsigned stops);
    void ParseDiverts(syntax::Content& content, bool mayBeBare);
    syntax::Divert ParseTarget(syntax::Divert::Kind kind);
    syntax::Part ParseBraces();
    syntax::Branches ParseConditional();
    void ParseBranches(syntax::Branches& branches);
    syntax::Variation ParseVariation();
    syntax::Block ParseInlineElement();
    // The keyword of an alternative block with its colon, when the line holds nothing else.
    std::optional<Alternative::Kind> TakeBlockKeyword();
    syntax::Variation ParseVariationBlock(Alternative::Kind kind);
    // Lines up to a dash or the closing brace.
    syntax::Block ParseBlock();
    void TakeDash();

    // Logic
    syntax::Expression ParseExpression(int loosest = 0);
    syntax::Expression ParseOperand();
    syntax::Expression ParseName();
    syntax::Expression ParseString();
    syntax::Expression ParseBrackets();
    std::vector<syntax::Expression> ParseArguments();
    // The character behind the expression that starts here; 0 when there is none. Decides what a brace means.
    char BehindExpression() const;

    // Reading
    char At(size_t offset = 0) const { return position_ + offset < text_.size() ? text_[position_ + offset] : '\0'; }
    bool AtText(std::string_view text) const { return text_.substr(position_).starts_with(text); }
    bool AtDash() const { return At() == '-' && At(1) != '>'; }
    bool AtEndOfStatement() const { return At() == '\n' || At() == '\0' || (At() == '}' && braces_ > 0); }
    void SkipBlanks();
    void SkipSpace();
    bool Skip(std::string_view text);
    void Expect(char sign, const char* problem);
    void ExpectEnd(const char* problem);
    std::string TakeName(const char* problem);
    void CheckName(std::string_view name) const;
    Token Peek() const { return Lexer(text_, position_).Peek(); }
    Token Take();

    [[noreturn]] void Fail(std::string text) const { throw Failure{position_, std::move(text)}; }
    void Report(const Failure& failure);
    // Reports a failure in what began at `start` and goes to the next line.
    void Recover(const Failure& failure, size_t start);
    uint32_t Line() const { return source_.LineOf(position_); }
    template <class T>
    void Add(syntax::Block& block, size_t position, T what) const {
        block.push_back({source_.LineOf(position), file_, std::move(what)});
    }
    syntax::Named Here(std::string name) const { return {std::move(name), Line(), file_}; }

    const Source& source_;
    const std::string_view text_;
    const uint16_t file_;
    syntax::Story& story_;
    Problems& problems_;
    const Include include_;

    size_t position_ = 0;
    syntax::Passage* body_;
    int depth_ = 0;
    int braces_ = 0;      // blocks of lines in braces that we are in
    int lostBraces_ = 0;  // opened in what was left out, and still to be closed
};

}  // namespace ink
