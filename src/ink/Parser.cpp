#include "ink/Parser.h"

#include <algorithm>

#include "ink/Builtins.h"

namespace ink {

using namespace syntax;

namespace {

constexpr uint32_t kDeepestLevel = 50;

}  // namespace

Parser::Parser(const Source& source, uint16_t file, Story& story, Problems& problems, Include include)
    : source_(source),
      text_(source.Text()),
      file_(file),
      story_(story),
      problems_(problems),
      include_(std::move(include)),
      body_(&story.text) {}

void Parser::ParseFile() {
    for (;;) {
        ParseLines(body_->block);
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
    Knot& knot = story_.knots.emplace_back();
    body_ = &knot;
    knot.line = line;
    knot.file = file_;
    if (Peek().Is("function")) {
        Take();
        knot.isFunction = true;
    }
    knot.name = TakeName("A knot needs a name");
    ParseParameters(knot.parameters);
}

void Parser::ParseStitch(uint32_t line) {
    if (story_.knots.empty() || body_ == &story_.text) Fail("A stitch can only stand in a knot");
    Knot& knot = story_.knots.back();
    if (knot.isFunction) Fail("A function cannot have stitches");
    Passage& stitch = knot.stitches.emplace_back();
    body_ = &stitch;
    stitch.line = line;
    stitch.file = file_;
    stitch.name = TakeName("A stitch needs a name");
    ParseParameters(stitch.parameters);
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
            parameter.reference = true;
        }
        if (Peek().Is("->")) {
            Take();
            parameter.target = true;
        }
        parameter.name = TakeName("A parameter needs a name");
        parameters.push_back(std::move(parameter));
        SkipBlanks();
    }
}

// Reads statements up to a header or the end of the text; in braces also up to a dash or the closing brace.
void Parser::ParseLines(Block& block) {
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

void Parser::ParseStatement(Block& block) {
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
    Declaration& declaration = isConstant ? story_.constants.emplace_back(std::move(named))
                                          : std::get<Declaration>(story_.variables.emplace_back(std::move(named)));
    Expect('=', "A variable needs a value: name = value");
    declaration.value = ParseExpression();
}

void Parser::ParseFamily() {
    Family named{Here(TakeName("A list needs a name")), {}};
    auto& family = std::get<Family>(story_.variables.emplace_back(std::move(named)));
    Expect('=', "A list needs items: LIST name = item, item");
    int64_t number = 0;
    do {
        const Family::Item item = ParseFamilyItem(number + 1);
        number = item.number;
        family.items.push_back(item);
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
        if (token.kind != Token::Kind::Integer || token.text.size() > 10) Fail("An item's number must be an integer");
        number = std::stoll(std::string(token.text)) * (negative ? -1 : 1);
    };
    SkipBlanks();
    Family::Item item;
    item.isIncluded = Skip("(");
    item.name = TakeName("A list item needs a name");
    parseNumber();
    if (item.isIncluded) {
        Expect(')', "A bracket is open: (item)");
        parseNumber();
    }
    item.number = static_cast<int>(number);
    if (item.number != number) Fail("This number is too large for a list item");
    return item;
}

void Parser::ParseExternal() {
    Announcement named{Here(TakeName("An external function needs a name")), {}};
    Announcement& external = story_.externals.emplace_back(std::move(named));
    SkipBlanks();
    if (At() != '(') Fail("An external function needs brackets: EXTERNAL name(a, b)");
    ParseParameters(external.parameters);
}

void Parser::ParseInclude() {
    const size_t end = text_.find('\n', position_);
    std::string_view name = text_.substr(position_, end - position_);
    while (!name.empty() && IsBlank(name.back())) name.remove_suffix(1);
    if (body_ != &story_.text || braces_ > 0) Fail("INCLUDE lines belong at the top of a file");
    if (name.empty()) Fail("INCLUDE needs the name of a file");
    const uint32_t line = Line();
    position_ = end;
    include_(std::string(name), line);
}

void Parser::ParseLogic(Block& block) {
    const size_t start = position_++;
    SkipBlanks();
    const std::string_view name = ReadName(text_.substr(position_));
    const auto add = [&](auto statement) {
        ExpectEnd("This logic cannot be understood");
        Add(block, start, std::move(statement));
    };
    if (name == "temp") {
        Take();
        Assignment assignment{TakeName("A temporary variable needs a name"), {}};
        body_->temporaries.push_back(Here(assignment.name));
        Expect('=', "A temporary variable needs a value: temp name = value");
        assignment.value = ParseExpression();
        add(std::move(assignment));
    } else if (name == "return") {
        Take();
        SkipBlanks();
        Return result;
        if (!AtEndOfStatement()) result.value = ParseExpression();
        add(std::move(result));
    } else if (std::optional<Assignment> assignment = ParseAssignment(name)) {
        add(std::move(*assignment));
    } else {
        add(ParseExpression());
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
    Assignment assignment{std::string(name), {}};
    if (Skip("=")) {
        assignment.value = ParseExpression();
        return assignment;
    }
    Expression& value = assignment.value;
    value.kind = Expression::Kind::Binary;
    value.operation = At() == '+' ? Operator::Add : Operator::Subtract;
    position_ += 2;
    value.operands.resize(2);
    value.operands[0].kind = Expression::Kind::Name;
    value.operands[0].name = name;
    if (steps) {
        value.operands[1].constant = Value(1);
    } else {
        value.operands[1] = ParseExpression();
    }
    value.calls = value.operands[1].calls;
    return assignment;
}

void Parser::ParseChoice(Block& block) {
    const size_t start = position_;
    Choice choice;
    for (; At() == '*' || At() == '+'; SkipBlanks()) {
        choice.sticky = At() == '+';
        ++choice.level;
        ++position_;
    }
    if (choice.level > kDeepestLevel) Fail("There are too many bullets here");
    // Behind a label or a condition the rest may stand on a later line, unless that line is something of its own.
    const auto skipToText = [&] {
        const size_t here = position_;
        SkipSpace();
        const bool other = At() == '*' || At() == '+' || At() == '=' || At() == '~' || At() == '}' || AtDash() ||
                           At() == '\0' || AtText("<-");
        if (other) position_ = here;
    };
    choice.label = ParseLabel();
    if (!choice.label.empty()) skipToText();
    while (At() == '{') {
        ++position_;
        if (BehindExpression() != '}') {
            Fail("Braces at the start of a choice hold a condition; for varying text write \"\\ \" in front of them");
        }
        choice.conditions.push_back(ParseExpression());
        Expect('}', "A condition ends with }");
        skipToText();
    }
    SkipBlanks();

    // A divert at the end of the line is followed after the choice's own text.
    const auto splitDivert = [&](Content& content) {
        const auto divert = std::find_if(content.begin(), content.end(),
                                         [](const Part& part) { return std::holds_alternative<Divert>(part.what); });
        std::move(divert, content.end(), std::back_inserter(choice.divert));
        content.erase(divert, content.end());
    };
    choice.start = ParseContent(kBrackets | kBareArrow);
    splitDivert(choice.start);
    if (At() == '[') {
        if (!choice.divert.empty()) Fail("The divert of a choice stands at the end of its line");
        ++position_;
        choice.only = ParseContent(kBrackets);
        Expect(']', "The [ of this choice is never closed");
        choice.rest = ParseContent(kBareArrow);
        splitDivert(choice.rest);
    }
    std::erase_if(choice.divert, [](const Part& part) {
        const auto* divert = std::get_if<Divert>(&part.what);
        return divert && divert->kind == Divert::Kind::Go && divert->target.empty();
    });
    choice.fallback = std::all_of(choice.start.begin(), choice.start.end(), IsBlankText) &&
                      std::all_of(choice.only.begin(), choice.only.end(), IsBlankText);
    ExpectEnd("This bracket or brace was never opened");
    Add(block, start, std::move(choice));
}

void Parser::ParseGather(Block& block) {
    const size_t start = position_;
    Gather gather{0, {}};
    for (; AtDash(); SkipBlanks()) {
        ++gather.level;
        ++position_;
    }
    if (gather.level > kDeepestLevel) Fail("There are too many dashes here");
    gather.label = ParseLabel();
    Add(block, start, std::move(gather));
    SkipBlanks();
    if (At() != '\n') ParseStatement(block);
}

std::string Parser::ParseLabel() {
    const size_t start = position_;
    if (Skip("(")) {
        SkipBlanks();
        const std::string name(ReadName(text_.substr(position_)));
        position_ += name.size();
        SkipBlanks();
        if (!name.empty() && Skip(")")) {
            CheckName(name);
            body_->labels.push_back(Here(name));
            SkipBlanks();
            return name;
        }
    }
    position_ = start;
    return {};
}

void Parser::ParseContentLine(Block& block) {
    const size_t start = position_;
    syntax::Line line{{}, false, false};
    if (Skip("<-")) {
        line.content.emplace_back().what = ParseTarget(Divert::Kind::Thread);
    } else {
        line.content = ParseContent(0);
        if (line.content.empty()) Fail("This } was never opened");
        if (auto* last = std::get_if<Text>(&line.content.back().what)) {
            while (!last->text.empty() && IsBlank(last->text.back())) last->text.pop_back();
            if (last->text.empty()) line.content.pop_back();
        }
        // Blocks bring their own line ends, and a tunnel alone is no text.
        line.ends = std::any_of(line.content.begin(), line.content.end(), [](const Part& part) {
            const auto* branches = std::get_if<Branches>(&part.what);
            const auto* variation = std::get_if<Variation>(&part.what);
            const bool isBlock = (branches && branches->isBlock) || (variation && variation->isBlock);
            return !isBlock && !std::holds_alternative<Divert>(part.what);
        });
    }
    Add(block, start, std::move(line));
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

std::string Parser::TakeName(const char* problem) {
    const Token token = Take();
    if (token.kind != Token::Kind::Name) Fail(problem);
    CheckName(token.text);
    return std::string(token.text);
}

void Parser::CheckName(std::string_view name) const {
    if (IsReserved(name) || FindBuiltin(name))
        Fail("\"" + std::string(name) + "\" is a word of the language, not a name");
}

Token Parser::Take() {
    Lexer lexer(text_, position_);
    const Token token = lexer.Take();
    position_ = lexer.Position();
    return token;
}

void Parser::Report(const Failure& failure) {
    problems_.Add(Problem::Kind::Error, source_.Name(), source_.LineOf(failure.position), failure.text);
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
