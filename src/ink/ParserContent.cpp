#include <array>

#include "ink/Parser.h"

// Text with logic in it.

namespace ink {

using namespace syntax;

namespace {

// Characters that may end a stretch of plain text.
constexpr auto SPECIAL = [] {
    std::array<bool, 256> special{};
    for (const uint8_t c : {'\0', '\n', '\\', '{', '}', '|', '[', ']', '"', '#', '-', '<'}) special[c] = true;
    return special;
}();

}  // namespace

Content Parser::ParseContent(unsigned stops) {
    Content content;
    std::string text;
    const auto endText = [&] {
        if (!text.empty()) content.push_back({Text{std::move(text)}});
        text.clear();
    };
    for (;;) {
        const size_t start = position_;
        while (!SPECIAL[static_cast<uint8_t>(At())]) ++position_;
        text.append(text_, start, position_ - start);

        const char c = At();
        const char next = At(1);
        const bool quoted = stops & QUOTE;
        if (c == '\0' || c == '\n' || c == '}' || (c == '|' && (stops & BARS)) ||
            ((c == '[' || c == ']') && (stops & BRACKETS)) || (c == '"' && quoted) ||
            ((c == '#' || (c == '-' && next == '>')) && (stops & TAG))) {
            endText();
            return content;
        }
        if (c == '\\' && next != '\n') {
            text += next;
            position_ += 2;
        } else if (c == '{') {
            endText();
            content.push_back(ParseBraces());
        } else if (c == '#' && !quoted) {
            endText();
            ++position_;
            SkipBlanks();
            content.push_back({Tag{ParseContent((stops & (BARS | BRACKETS)) | TAG)}});
        } else if (c == '-' && next == '>' && !quoted) {
            endText();
            ParseDiverts(content, stops & BARE_ARROW);
        } else if (c == '<' && next == '>' && !quoted) {
            endText();
            position_ += 2;
            content.push_back({Glue{}});
        } else {
            text += c;
            ++position_;
        }
    }
}

// -> a, -> a -> b, -> a ->, ->->, ->-> a
void Parser::ParseDiverts(Content& content, bool mayBeBare) {
    const auto leave = [&] {
        position_ += 4;
        content.emplace_back().What = ParseTarget(Divert::Kind::Leave);
    };
    if (AtText("->->")) return leave();
    bool isFirst = true;
    while (Skip("->")) {
        Divert divert = ParseTarget(Divert::Kind::Go);
        SkipBlanks();
        if (divert.What == Divert::Kind::Go && divert.Target.empty()) {
            if (isFirst && !mayBeBare) Fail("This arrow needs a place to go to");
            return;
        }
        if (AtText("->")) {
            if (divert.What != Divert::Kind::Go) Fail("Nothing comes back from DONE or END");
            divert.What = Divert::Kind::Tunnel;
        }
        content.emplace_back().What = std::move(divert);
        if (AtText("->->")) return leave();
        isFirst = false;
    }
}

Divert Parser::ParseTarget(Divert::Kind kind) {
    Divert divert{kind, {}, {}};
    SkipBlanks();
    const Token token = Peek();
    if (token.What != Token::Kind::Name) {
        if (kind == Divert::Kind::Thread) Fail("A thread needs a place to run: <- place");
        return divert;
    }
    if (token.Text == "DONE" || token.Text == "END") {
        if (kind != Divert::Kind::Go) Fail("Only a plain divert can go to " + std::string(token.Text));
        divert.What = token.Text == "DONE" ? Divert::Kind::Done : Divert::Kind::End;
        Take();
        return divert;
    }
    Expression place = ParseName();
    divert.Target = std::move(place.Name);
    divert.Arguments = std::move(place.Operands);
    return divert;
}

Part Parser::ParseBraces() {
    const Level level(*this);
    const size_t open = position_++;
    SkipBlanks();
    Part part;
    if (At() == '\n') {
        SkipSpace();
        if (!AtDash()) throw Failure{open, "The lines behind this { must start with \"- condition:\""};
        Branches branches{{}, {}, true};
        ParseBranches(branches);
        part.What = std::move(branches);
    } else if (const auto kind = TakeBlockKeyword()) {
        part.What = ParseVariationBlock(*kind);
    } else {
        const bool marked = At() == '&' || At() == '~' || (At() == '!' && BehindExpression() != ':');
        const char behind = marked ? '\0' : BehindExpression();
        if (behind == ':') {
            part.What = ParseConditional();
        } else if (behind == '}') {
            part.What = Print{ParseExpression()};
            SkipBlanks();
        } else {
            part.What = ParseVariation();
        }
    }
    if (At() != '}') throw Failure{open, "This { is never closed"};
    ++position_;
    return part;
}

Branches Parser::ParseConditional() {
    Branches branches{{}, {}, false};
    Expression condition = ParseExpression();
    Expect(':', "");
    const uint32_t line = Line();
    size_t next = position_;
    while (IsBlank(text_[next])) ++next;
    if (text_[next] == '\n') {
        branches.IsBlock = true;
        SkipSpace();
        if (AtDash()) {
            branches.Subject = std::move(condition);
        } else {
            branches.Branches.push_back({line, std::move(condition), ParseBlock()});
        }
        ParseBranches(branches);
        return branches;
    }
    const auto parseBranch = [&](std::optional<Expression> when) {
        if (text_[text_.find_first_not_of(" \t", position_)] == '~') Fail("Logic in braces needs lines of its own");
        branches.Branches.push_back({line, std::move(when), ParseInlineElement()});
    };
    parseBranch(std::move(condition));
    if (Skip("|")) parseBranch({});
    if (At() == '|') Fail("A condition chooses between two texts at most; write \\| for a bar in the text");
    return branches;
}

// - condition: lines
void Parser::ParseBranches(Branches& branches) {
    while (AtDash()) {
        if (!branches.Branches.empty() && !branches.Branches.back().Condition) Fail("\"else\" must come last");
        Branches::Branch branch{Line(), {}, {}};
        ++position_;
        SkipBlanks();
        // Another dash can only be the minus of a value.
        if (AtDash() && BehindExpression() != ':') Fail("There can be no gather inside braces");
        if (Peek().Is("else")) {
            Take();
        } else {
            branch.Condition = ParseExpression();
        }
        Expect(':', "A branch starts with \"- condition:\" or \"- else:\"");
        branch.Body = ParseBlock();
        branches.Branches.push_back(std::move(branch));
    }
}

// a|b, &a|b, !a|b, ~a|b
Variation Parser::ParseVariation() {
    Variation variation{Alternative::Kind::Stopping, {}, false};
    const char mark = At();
    if (mark == '&') variation.What = Alternative::Kind::Cycle;
    if (mark == '!') variation.What = Alternative::Kind::Once;
    if (mark == '~') variation.What = Alternative::Kind::Shuffle;
    const bool marked = variation.What != Alternative::Kind::Stopping;
    if (marked) ++position_;
    do {
        variation.Elements.push_back(ParseInlineElement());
    } while (Skip("|"));
    if (variation.Elements.size() == 1 && !marked && At() == '}') {
        Fail("These braces hold neither logic nor alternatives separated by |");
    }
    return variation;
}

Block Parser::ParseInlineElement() {
    const size_t start = position_;
    syntax::Line line{{}, false, true};
    SkipBlanks();
    if (Skip("<-")) {
        line.Content.emplace_back().What = ParseTarget(Divert::Kind::Thread);
    } else {
        position_ = start;
    }
    Content rest = ParseContent(BARS);
    std::move(rest.begin(), rest.end(), std::back_inserter(line.Content));
    Block block;
    Add(block, start, std::move(line));
    return block;
}

std::optional<Alternative::Kind> Parser::TakeBlockKeyword() {
    using Kind = Alternative::Kind;
    static constexpr std::pair<std::string_view, Kind> KEYWORDS[] = {
        {"stopping", Kind::Stopping}, {"cycle", Kind::Cycle}, {"once", Kind::Once}, {"shuffle", Kind::Shuffle}};

    Lexer lexer(text_, position_);
    const Token word = lexer.Take();
    for (const auto& [keyword, plainKind] : KEYWORDS) {
        if (!word.Is(keyword)) continue;
        Kind kind = plainKind;
        if (kind == Kind::Shuffle && lexer.Peek().Is("once")) kind = Kind::ShuffleOnce;
        if (kind == Kind::Shuffle && lexer.Peek().Is("stopping")) kind = Kind::ShuffleStopping;
        if (kind != plainKind) lexer.Take();
        size_t end = lexer.Position();
        if (text_[end] != ':') return {};
        do ++end;
        while (IsBlank(text_[end]));
        if (text_[end] != '\n') return {};
        position_ = end;
        return kind;
    }
    return {};
}

Variation Parser::ParseVariationBlock(Alternative::Kind kind) {
    Variation variation{kind, {}, true};
    SkipSpace();
    if (!AtDash()) Fail("Each alternative starts with a dash");
    while (AtDash()) {
        TakeDash();
        variation.Elements.push_back(ParseBlock());
    }
    return variation;
}

Block Parser::ParseBlock() {
    Block block;
    ++braces_;
    ParseLines(block);
    --braces_;
    return block;
}

void Parser::TakeDash() {
    ++position_;
    SkipBlanks();
    if (AtDash()) Report({position_, "There can be no gather inside braces"});
    for (; AtDash(); SkipBlanks()) ++position_;
}

}  // namespace ink
