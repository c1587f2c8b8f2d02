#include "ink/Parser.h"

#include <algorithm>

#include "ink/Builtins.h"

namespace ink {

using namespace syntax;

namespace {

constexpr uint32_t DEEPEST_LEVEL = 50;

}  // namespace

Parser::Parser(const Source& source, uint16_t file, Story& story, Problems& problems, Include include)
    : source_(source),
      text_(source.Text()),
      file_(file),
      story_(story),
      memory_(story.Memory[file]),
      problems_(problems),
      include_(std::move(include)),
      body_(&story.Text) {}

void Parser::ParseFile() {
    for (;;) {
        ParseLines(body_->Block);
        if (At() == '\0') return;
        const size_t start = position_;
        try {
            ParseHeader();
        } catch (const Failure& failure) {
            Recover(failure, start);
        }
    }
}

void Parser::ParseHeader() {
    const uint32_t line = Line();
    const bool isKnot = AtText("==");
    while (At() == '=') ++position_;
    SkipBlanks();
    isKnot ? ParseKnot(line) : ParseStitch(line);
    SkipBlanks();
    while (At() == '=') ++position_;
    ExpectEnd("There is text behind this header; start it on the next line");
}

void Parser::ParseKnot(uint32_t line) {
    // The knot exists even when its header is faulty, so that what follows is not taken for the knot before.
    Knot& knot = story_.Knots.emplace_back();
    body_ = &knot;
    knot.Line = line;
    knot.File = file_;
    if (Peek().Is("function")) {
        Take();
        knot.IsFunction = true;
    }
    knot.Name = TakeName("A knot needs a name");
    ParseParameters(knot.Parameters);
}

void Parser::ParseStitch(uint32_t line) {
    if (story_.Knots.empty() || body_ == &story_.Text) Fail("A stitch can only stand in a knot");
    Knot& knot = story_.Knots.back();
    if (knot.IsFunction) Fail("A function cannot have stitches");
    Passage& stitch = knot.Stitches.emplace_back();
    body_ = &stitch;
    stitch.Line = line;
    stitch.File = file_;
    stitch.Name = TakeName("A stitch needs a name");
    ParseParameters(stitch.Parameters);
}

void Parser::ParseParameters(std::vector<Parameter>& parameters) {
    SkipBlanks();
    if (!Skip("(")) return;
    SkipBlanks();
    while (!Skip(")")) {
        if (!parameters.empty()) {
            Expect(',', "Parameters are separated by commas and end with )");
            SkipBlanks();
        }
        Parameter parameter;
        if (Peek().Is("ref")) {
            Take();
            parameter.Reference = true;
        }
        if (Peek().Is("->")) {
            Take();
            parameter.Target = true;
        }
        parameter.Name = TakeName("A parameter needs a name");
        parameters.push_back(std::move(parameter));
        SkipBlanks();
    }
}

// Reads statements up to a header or the end of the text; in braces also up to a dash or the closing brace.
void Parser::ParseLines(Statements& block) {
    for (;;) {
        SkipSpace();
        if (At() == '\0' || At() == '=') return;
        if (braces_ > 0 && (At() == '}' || AtDash())) return;
        if (At() == '}' && lostBraces_ > 0) {
            ++position_;
            --lostBraces_;
            continue;
        }
        const size_t start = position_;
        try {
            ParseStatement(block);
        } catch (const Failure& failure) {
            Recover(failure, start);
        }
    }
}

void Parser::ParseStatement(Statements& block) {
    if (ParseDeclaration()) return;
    switch (At()) {
        case '~':
            return ParseLogic(block);
        case '*':
        case '+':
            return ParseChoice(block);
        case '-':
            if (AtDash()) return ParseGather(block);
            break;
        default:
            break;
    }
    ParseContentLine(block);
}

bool Parser::ParseDeclaration() {
    if (Skip("TODO:")) {
        const size_t end = text_.find('\n', position_);
        SkipBlanks();
        problems_.Add(Problem::Kind::Note, source_.Name(), Line(),
                      "TODO: " + std::string(text_.substr(position_, end - position_)));
        position_ = end;
        return true;
    }
    const std::string_view word = ReadName(text_.substr(position_));
    if (!IsBlank(At(word.size()))) return false;
    const bool known = word == "VAR" || word == "CONST" || word == "LIST" || word == "EXTERNAL" || word == "INCLUDE";
    if (!known) return false;
    position_ += word.size();
    SkipBlanks();
    if (word == "INCLUDE") {
        ParseInclude();
        return true;
    }
    if (word == "LIST") {
        ParseFamily();
    } else if (word == "EXTERNAL") {
        ParseExternal();
    } else {
        ParseConstantOrVariable(word == "CONST");
    }
    ExpectEnd("There is something behind this declaration");
    return true;
}

// What is declared exists even when the rest is faulty, so that its uses are not reported as well.
void Parser::ParseConstantOrVariable(bool isConstant) {
    Declaration named{Here(TakeName("A variable needs a name")), {}};
    Declaration& declaration = isConstant ? story_.Constants.emplace_back(std::move(named))
                                          : std::get<Declaration>(story_.Variables.emplace_back(std::move(named)));
    Expect('=', "A variable needs a value: name = value");
    declaration.Value = ParseExpression();
}

void Parser::ParseFamily() {
    Family named{Here(TakeName("A list needs a name")), {}};
    auto& family = std::get<Family>(story_.Variables.emplace_back(std::move(named)));
    Expect('=', "A list needs items: LIST name = item, item");
    int64_t number = 0;
    do {
        const Family::Item item = ParseFamilyItem(number + 1);
        number = item.Number;
        family.Items.push_back(item);
        SkipBlanks();
    } while (Skip(","));
}

Family::Item Parser::ParseFamilyItem(int64_t number) {
    const auto parseNumber = [&] {
        SkipBlanks();
        if (!Skip("=")) return;
        SkipBlanks();
        const bool negative = Skip("-");
        const Token token = Take();
        if (token.What != Token::Kind::Integer || token.Text.size() > 10) Fail("An item's number must be an integer");
        number = std::stoll(std::string(token.Text)) * (negative ? -1 : 1);
    };
    SkipBlanks();
    Family::Item item;
    item.IsIncluded = Skip("(");
    item.Name = TakeName("A list item needs a name");
    parseNumber();
    if (item.IsIncluded) {
        Expect(')', "A bracket is open: (item)");
        parseNumber();
    }
    item.Number = static_cast<int>(number);
    if (item.Number != number) Fail("This number is too large for a list item");
    return item;
}

void Parser::ParseExternal() {
    Announcement named{Here(TakeName("An external function needs a name")), {}};
    Announcement& external = story_.Externals.emplace_back(std::move(named));
    SkipBlanks();
    if (At() != '(') Fail("An external function needs brackets: EXTERNAL name(a, b)");
    ParseParameters(external.Parameters);
}

void Parser::ParseInclude() {
    const size_t end = text_.find('\n', position_);
    std::string_view name = text_.substr(position_, end - position_);
    while (!name.empty() && IsBlank(name.back())) name.remove_suffix(1);
    if (body_ != &story_.Text || braces_ > 0) Fail("INCLUDE lines belong at the top of a file");
    if (name.empty()) Fail("INCLUDE needs the name of a file");
    const uint32_t line = Line();
    position_ = end;
    include_(std::string(name), line);
}

void Parser::ParseLogic(Statements& block) {
    const size_t start = position_++;
    SkipBlanks();
    const std::string_view name = ReadName(text_.substr(position_));
    const auto add = [&](const auto& statement) {
        ExpectEnd("This logic cannot be understood");
        block.push_back(StatementAt(start, statement));
    };
    if (name == "temp") {
        Take();
        Assignment assignment{TakeName("A temporary variable needs a name"), nullptr};
        body_->Temporaries.push_back(Here(assignment.Name));
        Expect('=', "A temporary variable needs a value: temp name = value");
        assignment.Value = memory_.Keep(ParseExpression());
        add(assignment);
    } else if (name == "return") {
        Take();
        SkipBlanks();
        Return result{nullptr};
        if (!AtEndOfStatement()) result.Value = memory_.Keep(ParseExpression());
        add(result);
    } else if (const std::optional<Assignment> assignment = ParseAssignment(name)) {
        add(*assignment);
    } else {
        add(memory_.Keep(ParseExpression()));
    }
}

// name = e, name += e, name -= e, name++, name--
std::optional<Assignment> Parser::ParseAssignment(std::string_view name) {
    const size_t start = position_;
    position_ += name.size();
    SkipBlanks();
    const bool sets = At() == '=' && At(1) != '=';
    const bool steps = AtText("++") || AtText("--");
    if (name.empty() || !(sets || steps || AtText("+=") || AtText("-="))) {
        position_ = start;
        return {};
    }
    if (Skip("=")) return Assignment{name, memory_.Keep(ParseExpression())};
    const Operator operation = At() == '+' ? Operator::Add : Operator::Subtract;
    position_ += 2;
    Expression before, step;
    before.What = Expression::Kind::Name;
    before.Name = name;
    step.Constant = 1;
    if (!steps) step = ParseExpression();
    return Assignment{name, memory_.Keep(Binary(operation, before, step))};
}

void Parser::ParseChoice(Statements& block) {
    const size_t start = position_;
    Choice choice;
    for (; At() == '*' || At() == '+'; SkipBlanks()) {
        choice.Sticky = At() == '+';
        ++choice.Level;
        ++position_;
    }
    if (choice.Level > DEEPEST_LEVEL) Fail("There are too many bullets here");
    // Behind a label or a condition the rest may stand on a later line, unless that line is something of its own.
    const auto skipToText = [&] {
        const size_t here = position_;
        SkipSpace();
        const bool other = At() == '*' || At() == '+' || At() == '=' || At() == '~' || At() == '}' || AtDash() ||
                           At() == '\0' || AtText("<-");
        if (other) position_ = here;
    };
    choice.Label = ParseLabel();
    if (!choice.Label.empty()) skipToText();
    NewRow<Expression> conditions(memory_);
    while (At() == '{') {
        ++position_;
        const char behind = BehindExpression();
        if (behind == '=') Fail(NO_COMPARISON);
        if (behind != '}') {
            Fail("Braces at the start of a choice hold a condition; for varying text write \"\\ \" in front of them");
        }
        conditions.Add(ParseExpression());
        Expect('}', "A condition ends with }");
        skipToText();
    }
    choice.Conditions = conditions.Finish();
    SkipBlanks();

    // A divert at the end of the line is followed after the choice's own text.
    const auto splitDivert = [&](Content& content) {
        const Part* const divert = std::find_if(
            content.begin(), content.end(), [](const Part& part) { return std::holds_alternative<Divert>(part.What); });
        choice.Divert = {divert, content.end()};
        content = {content.begin(), divert};
    };
    choice.Start = ParseContent(BRACKETS | BARE_ARROW);
    splitDivert(choice.Start);
    if (At() == '[') {
        if (!choice.Divert.empty()) Fail("The divert of a choice stands at the end of its line");
        ++position_;
        choice.Only = ParseContent(BRACKETS);
        Expect(']', "The [ of this choice is never closed");
        choice.Rest = ParseContent(BARE_ARROW);
        splitDivert(choice.Rest);
    }
    choice.Fallback = std::all_of(choice.Start.begin(), choice.Start.end(), IsBlankText) &&
                      std::all_of(choice.Only.begin(), choice.Only.end(), IsBlankText);
    ExpectEnd("This bracket or brace was never opened");
    block.push_back(StatementAt(start, memory_.Keep(choice)));
}

void Parser::ParseGather(Statements& block) {
    const size_t start = position_;
    Gather gather{0, {}};
    for (; AtDash(); SkipBlanks()) {
        ++gather.Level;
        ++position_;
    }
    if (gather.Level > DEEPEST_LEVEL) Fail("There are too many dashes here");
    gather.Label = ParseLabel();
    block.push_back(StatementAt(start, gather));
    SkipBlanks();
    if (At() != '\n') ParseStatement(block);
}

std::string_view Parser::ParseLabel() {
    const size_t start = position_;
    if (Skip("(")) {
        SkipBlanks();
        const std::string_view name = ReadName(text_.substr(position_));
        position_ += name.size();
        SkipBlanks();
        if (!name.empty() && Skip(")")) {
            CheckName(name);
            body_->Labels.push_back(Here(name));
            SkipBlanks();
            return name;
        }
    }
    position_ = start;
    return {};
}

void Parser::ParseContentLine(Statements& block) {
    const size_t start = position_;
    NewRow<Part> content(memory_);
    syntax::Line line{{}, false, false};
    if (Skip("<-")) {
        content.Add({ParseTarget(Divert::Kind::Thread)});
        line.Content = content.Finish();
    } else {
        ParseContent(content, 0);
        if (content.IsEmpty()) Fail("This } was never opened");
        if (auto* last = std::get_if<Text>(&content.Last().What)) {
            while (!last->Text.empty() && IsBlank(last->Text.back())) last->Text.remove_suffix(1);
            if (last->Text.empty()) content.RemoveLast();
        }
        line.Content = content.Finish();
        // Blocks bring their own line ends, and a tunnel alone is no text.
        line.Ends = std::any_of(line.Content.begin(), line.Content.end(), [](const Part& part) {
            const auto* branches = std::get_if<Branches>(&part.What);
            const auto* variation = std::get_if<Variation>(&part.What);
            const bool isBlock = (branches && branches->IsBlock) || (variation && variation->IsBlock);
            return !isBlock && !std::holds_alternative<Divert>(part.What);
        });
    }
    block.push_back(StatementAt(start, line));
    ExpectEnd(At() == '}' ? "This } was never opened" : "There is text behind this thread");
}

void Parser::SkipBlanks() {
    while (IsBlank(At())) ++position_;
}

void Parser::SkipSpace() {
    while (IsBlank(At()) || At() == '\n') ++position_;
}

bool Parser::Skip(std::string_view text) {
    if (!AtText(text)) return false;
    position_ += text.size();
    return true;
}

void Parser::Expect(char sign, const char* problem) {
    SkipBlanks();
    if (At() != sign) Fail(problem);
    ++position_;
}

void Parser::ExpectEnd(const char* problem) {
    SkipBlanks();
    if (!AtEndOfStatement()) Fail(problem);
}

std::string_view Parser::TakeName(const char* problem) {
    const Token token = Take();
    if (token.What != Token::Kind::Name) Fail(problem);
    CheckName(token.Text);
    return token.Text;
}

void Parser::CheckName(std::string_view name) const {
    if (IsReserved(name) || FindBuiltin(name))
        Fail("\"" + std::string(name) + "\" is a word of the language, not a name");
}

Token Parser::Peek() {
    if (ahead_.Start != position_) {
        Lexer lexer(text_, position_);
        ahead_ = {position_, 0, lexer.Take()};
        ahead_.End = lexer.Position();
    }
    return ahead_.Token;
}

Token Parser::Take() {
    const Token token = Peek();
    position_ = ahead_.End;
    return token;
}

void Parser::Report(const Failure& failure) {
    problems_.Add(Problem::Kind::Error, source_.Name(), source_.LineOf(failure.Position), failure.Text);
}

void Parser::Recover(const Failure& failure, size_t start) {
    Report(failure);
    // What stopped a block may be the start of the next line already, such as a header.
    size_t first = position_;
    while (first > start && IsBlank(text_[first - 1])) --first;
    if (first == start || text_[first - 1] != '\n') position_ = std::min(text_.find('\n', position_), text_.size());

    int open = 0;
    for (size_t i = start; i < position_; ++i) {
        if (text_[i] == '\\') {
            ++i;
        } else {
            open += (text_[i] == '{') - (text_[i] == '}');
        }
    }
    lostBraces_ += std::max(open, 0);
}

}  // namespace ink
