#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <variant>
#include <vector>

#include "ink/Operations.h"
#include "ink/Program.h"
#include "ink/Value.h"

// A parsed story, as the writer arranged it.

namespace ink::syntax {

struct Part;
struct Statement;
using Content = std::vector<Part>;  // what may stand on one line
using Block = std::vector<Statement>;

struct Expression {
    enum class Kind : uint8_t { Constant, Text, Name, Target, List, Call, Negate, Not, Binary };

    Kind What = Kind::Constant;
    Operator Operation = Operator::Add;
    bool Calls = false;  // holds a call, so its order of evaluation matters
    Value Constant;
    std::string Name;  // of a name, target or call; parts joined with points
    std::vector<Expression> Operands;
    Content Text;  // of a string with logic inside
};

struct Text {
    std::string Text;
};
struct Glue {};
struct Tag {
    Content Content;
};
struct Print {
    Expression Value;
};
struct Divert {
    enum class Kind : uint8_t { Go, Tunnel, Thread, Leave, Done, End };

    Kind What;
    std::string Target;  // may be empty behind ->->
    std::vector<Expression> Arguments;
};
// If, switch or a row of conditions.
struct Branches {
    struct Branch {
        uint32_t Line;
        std::optional<Expression> Condition;  // none for `else`
        Block Body;
    };
    std::optional<Expression> Subject;  // of a switch; the conditions are then values to compare it with
    std::vector<Branch> Branches;
    bool IsBlock;  // over several lines, which bring their own line ends
};
struct Variation {
    Alternative::Kind What;
    std::vector<Block> Elements;
    bool IsBlock;
};
struct Part {
    std::variant<Text, Glue, Tag, Print, Divert, Branches, Variation> What;
};

inline bool IsBlankText(const Part& part) {
    const auto* text = std::get_if<Text>(&part.What);
    return text && text->Text.find_first_not_of(" \t") == std::string::npos;
}

struct Line {
    Content Content;
    bool Ends;      // with a line end
    bool IsInline;  // a piece of another statement's line
};
struct Assignment {
    std::string Name;
    Expression Value;
};
struct Return {
    std::optional<Expression> Value;
};
struct Choice {
    uint32_t Level = 0;
    bool Sticky = false;
    bool Fallback = false;
    std::string Label;
    std::vector<Expression> Conditions;
    Content Start, Only, Rest;  // before, inside and behind the brackets
    Content Divert;             // at the end of the line
};
struct Gather {
    uint32_t Level;
    std::string Label;
};
struct Statement {
    uint32_t Line;
    uint16_t File;
    std::variant<syntax::Line, Expression, Assignment, Return, Choice, Gather> What;
};

struct Named {
    std::string Name;
    uint32_t Line = 1;
    uint16_t File = 0;
};
struct Passage : Named {
    std::vector<Parameter> Parameters;
    std::vector<Named> Temporaries;
    std::vector<Named> Labels;
    Block Block;
};
struct Knot : Passage {
    bool IsFunction = false;
    std::vector<Passage> Stitches;
};

struct Declaration : Named {
    Expression Value;
};
struct Family : Named {
    struct Item {
        std::string Name;
        int Number;
        bool IsIncluded;  // in the first value of the variable
    };
    std::vector<Item> Items;
};
struct Announcement : Named {
    std::vector<Parameter> Parameters;
};

struct Story {
    std::vector<std::string> Files;
    Passage Text;  // before the first knot
    std::vector<Knot> Knots;
    std::vector<std::variant<Declaration, Family>> Variables;  // in source order
    std::vector<Declaration> Constants;
    std::vector<Announcement> Externals;
};

}  // namespace ink::syntax
