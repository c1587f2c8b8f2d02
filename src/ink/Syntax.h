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

    Kind kind = Kind::Constant;
    Operator operation = Operator::Add;
    bool calls = false;  // holds a call, so its order of evaluation matters
    Value constant;
    std::string name;  // of a name, target or call; parts joined with points
    std::vector<Expression> operands;
    Content text;  // of a string with logic inside
};

struct Text {
    std::string text;
};
struct Glue {};
struct Tag {
    Content content;
};
struct Print {
    Expression value;
};
struct Divert {
    enum class Kind : uint8_t { Go, Tunnel, Thread, Leave, Done, End };

    Kind kind;
    std::string target;  // may be empty behind ->->
    std::vector<Expression> arguments;
};
// If, switch or a row of conditions.
struct Branches {
    struct Branch {
        uint32_t line;
        std::optional<Expression> condition;  // none for `else`
        Block body;
    };
    std::optional<Expression> subject;  // of a switch; the conditions are then values to compare it with
    std::vector<Branch> branches;
    bool isBlock;  // over several lines, which bring their own line ends
};
struct Variation {
    Alternative::Kind kind;
    std::vector<Block> elements;
    bool isBlock;
};
struct Part {
    std::variant<Text, Glue, Tag, Print, Divert, Branches, Variation> what;
};

inline bool IsBlankText(const Part& part) {
    const auto* text = std::get_if<Text>(&part.what);
    return text && text->text.find_first_not_of(" \t") == std::string::npos;
}

struct Line {
    Content content;
    bool ends;      // with a line end
    bool isInline;  // a piece of another statement's line
};
struct Assignment {
    std::string name;
    Expression value;
};
struct Return {
    std::optional<Expression> value;
};
struct Choice {
    uint32_t level = 0;
    bool sticky = false;
    bool fallback = false;
    std::string label;
    std::vector<Expression> conditions;
    Content start, only, rest;  // before, inside and behind the brackets
    Content divert;             // at the end of the line
};
struct Gather {
    uint32_t level;
    std::string label;
};
struct Statement {
    uint32_t line;
    uint16_t file;
    std::variant<Line, Expression, Assignment, Return, Choice, Gather> what;
};

struct Named {
    std::string name;
    uint32_t line = 1;
    uint16_t file = 0;
};
struct Passage : Named {
    std::vector<Parameter> parameters;
    std::vector<Named> temporaries;
    std::vector<Named> labels;
    Block block;
};
struct Knot : Passage {
    bool isFunction = false;
    std::vector<Passage> stitches;
};

struct Declaration : Named {
    Expression value;
};
struct Family : Named {
    struct Item {
        std::string name;
        int number;
        bool isIncluded;  // in the first value of the variable
    };
    std::vector<Item> items;
};
struct Announcement : Named {
    std::vector<Parameter> parameters;
};

struct Story {
    std::vector<std::string> files;
    Passage text;  // before the first knot
    std::vector<Knot> knots;
    std::vector<std::variant<Declaration, Family>> variables;  // in source order
    std::vector<Declaration> constants;
    std::vector<Announcement> externals;
};

}  // namespace ink::syntax
