#pragma once

#include <cstdint>
#include <deque>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "ink/Arena.h"
#include "ink/Operations.h"
#include "ink/Program.h"
#include "ink/Value.h"

// A parsed story, as the writer arranged it. Its names and texts are pieces of the sources, or lie in the story's
// memory like its rows, so that the whole tree is dropped at once.

namespace ink::syntax {

struct Part;
struct Statement;
using Content = Row<Part>;  // what may stand on one line
using Block = Row<Statement>;

// Nothing where a faulty declaration has no value.
using Literal = std::variant<std::monostate, int32_t, float, bool, std::string_view>;

inline Value ValueOf(const Literal& literal) {
    const auto make = [](const auto& value) -> Value {
        if constexpr (std::is_same_v<decltype(value), const std::monostate&>) {
            return {};
        } else {
            return value;
        }
    };
    return std::visit(make, literal);
}

struct Expression {
    enum class Kind : uint8_t { Constant, Text, Name, Target, List, Call, Negate, Not, Binary };

    Kind What = Kind::Constant;
    Operator Operation = Operator::Add;
    bool Calls = false;  // holds a call, so its order of evaluation matters
    Literal Constant;
    std::string_view Name;  // of a name, target or call; parts joined with points
    Row<Expression> Operands;
    Content Text;  // of a string with logic inside
};

struct Text {
    std::string_view Text;
};
struct Glue {};
struct Tag {
    Content Content;
};
struct Print {
    const Expression* Value;
};
struct Divert {
    enum class Kind : uint8_t { Go, Tunnel, Thread, Leave, Done, End };

    Kind What;
    std::string_view Target;  // may be empty behind ->->
    Row<Expression> Arguments;
};
// If, switch or a row of conditions.
struct Branches {
    struct Branch {
        uint32_t Line;
        const Expression* Condition;  // null for `else`
        Block Body;
    };
    const Expression* Subject;  // of a switch; the conditions are then values to compare it with
    Row<Branch> Branches;
    bool IsBlock;  // over several lines, which bring their own line ends
};
struct Variation {
    Alternative::Kind What;
    Row<Block> Elements;
    bool IsBlock;
};
struct Part {
    std::variant<Text, Glue, Tag, Print, Divert, Branches, Variation> What;
};

inline bool IsComparison(const Expression& expression) {
    return expression.What == Expression::Kind::Binary && ink::IsComparison(expression.Operation);
}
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
    std::string_view Name;
    const Expression* Value;
};
struct Return {
    const Expression* Value;  // may be null
};
struct Choice {
    uint32_t Level = 0;
    bool Sticky = false;
    bool Fallback = false;
    std::string_view Label;
    Row<Expression> Conditions;
    Content Start, Only, Rest;  // before, inside and behind the brackets
    Content Divert;             // at the end of the line
};
struct Gather {
    uint32_t Level;
    std::string_view Label;
};
struct Statement {
    uint32_t Line;
    uint16_t File;
    std::variant<syntax::Line, const Expression*, Assignment, Return, const Choice*, Gather> What;
};

struct Named {
    std::string_view Name;
    uint32_t Line = 1;
    uint16_t File = 0;
};
struct Passage : Named {
    std::vector<Parameter> Parameters;
    std::vector<Named> Temporaries;
    std::vector<Named> Labels;
    std::vector<Statement> Block;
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
        std::string_view Name;
        int Number;
        bool IsIncluded;  // in the first value of the variable
    };
    std::vector<Item> Items;
};
struct Announcement : Named {
    std::vector<Parameter> Parameters;
};

struct Story {
    std::deque<Arena> Memory;  // of each file, for all but names
    size_t Length = 0;         // of all sources
    std::vector<std::string> Files;
    Passage Text;  // before the first knot
    std::vector<Knot> Knots;
    std::vector<std::variant<Declaration, Family>> Variables;  // in source order
    std::vector<Declaration> Constants;
    std::vector<Announcement> Externals;
};

}  // namespace ink::syntax
