#include "ink/Parser.h"

namespace ink {

using namespace syntax;

namespace {

struct BinaryOperator {
    std::string_view Sign;
    Operator Operation;
    int Tightness;
};

constexpr BinaryOperator OPERATORS[] = {
    {"or", Operator::Or, 1},         {"||", Operator::Or, 1},
    {"and", Operator::And, 2},       {"&&", Operator::And, 2},
    {"==", Operator::Equal, 3},      {"!=", Operator::NotEqual, 3},
    {"<", Operator::Less, 3},        {"<=", Operator::LessOrEqual, 3},
    {">", Operator::Greater, 3},     {">=", Operator::GreaterOrEqual, 3},
    {"?", Operator::Contains, 4},    {"has", Operator::Contains, 4},
    {"!?", Operator::Lacks, 4},      {"hasnt", Operator::Lacks, 4},
    {"^", Operator::Intersect, 4},   {"+", Operator::Add, 5},
    {"-", Operator::Subtract, 5},    {"*", Operator::Multiply, 6},
    {"/", Operator::Divide, 6},      {"%", Operator::Remainder, 6},
    {"mod", Operator::Remainder, 6},
};

const BinaryOperator* FindOperator(const Token& token) {
    if (token.What != Token::Kind::Symbol && token.What != Token::Kind::Name) return nullptr;
    for (const BinaryOperator& candidate : OPERATORS) {
        if (token.Is(candidate.Sign)) return &candidate;
    }
    return nullptr;
}

Expression Constant(Literal value) {
    Expression expression;
    expression.Constant = value;
    return expression;
}

}  // namespace

Expression Parser::ParseExpression(int loosest) {
    constexpr int LONGEST = 200;
    Expression left = ParseOperand();
    for (int length = 0;; ++length) {
        const BinaryOperator* found = FindOperator(Peek());
        if (!found || found->Tightness <= loosest) return left;
        if (length == LONGEST) Fail("This expression is too long; use several lines");
        Take();
        left = Binary(found->Operation, left, ParseExpression(found->Tightness));
    }
}

Expression Parser::Binary(Operator operation, const Expression& left, const Expression& right) {
    Expression whole;
    whole.What = Expression::Kind::Binary;
    whole.Operation = operation;
    whole.Calls = left.Calls || right.Calls;
    whole.Operands = memory_.Keep({left, right});
    return whole;
}

Expression Parser::ParseOperand() {
    const Level level(*this);
    SkipBlanks();
    const Token token = Peek();
    if (token.What == Token::Kind::Integer) {
        Take();
        // One more than the largest is allowed, for the smallest number with its minus.
        const bool fits = token.Text.size() <= 10 && std::stoll(std::string(token.Text)) <= 2147483648;
        if (!fits) Fail("This number is too large");
        return Constant(static_cast<int32_t>(static_cast<uint32_t>(std::stoll(std::string(token.Text)))));
    }
    if (token.What == Token::Kind::Float) {
        Take();
        const std::optional<float> number = ParseFloat(token.Text);
        if (!number) Fail("This number is too large");
        return Constant(*number);
    }
    if (token.What == Token::Kind::String) return ParseString();
    if (token.Is("-") || token.Is("!") || token.Is("not")) {
        Take();
        const Expression operand = ParseOperand();
        if (token.Is("-") && operand.What == Expression::Kind::Constant &&
            !std::holds_alternative<std::string_view>(operand.Constant)) {
            const Value negated = Negated(ValueOf(operand.Constant));
            return negated.Is(Value::Type::Float) ? Constant(negated.AsFloat()) : Constant(negated.AsInteger());
        }
        Expression whole;
        whole.What = token.Is("-") ? Expression::Kind::Negate : Expression::Kind::Not;
        whole.Calls = operand.Calls;
        whole.Operands = memory_.Keep({operand});
        return whole;
    }
    if (token.Is("(")) return ParseBrackets();
    if (token.Is("->")) {
        Take();
        Expression target = ParseName();
        if (target.What != Expression::Kind::Name) Fail("A divert target in logic takes no arguments");
        target.What = Expression::Kind::Target;
        return target;
    }
    if (token.Is("true") || token.Is("false")) {
        Take();
        return Constant(token.Text == "true");
    }
    if (token.What != Token::Kind::Name) {
        if (AtText("“") || AtText("”") || AtText("„")) Fail(STRAIGHT_QUOTES);
        Fail(At() == '"' ? "The quotes of this string are never closed" : "A value is missing here");
    }
    return ParseName();
}

// name, name.name, name(arguments)
Expression Parser::ParseName() {
    Expression expression;
    expression.What = Expression::Kind::Name;
    const size_t start = position_;
    for (;;) {
        const std::string_view name = ReadName(text_.substr(position_));
        if (name.empty()) Fail("A name is missing here");
        if (IsReserved(name) && name != "DONE" && name != "END") {
            Fail("\"" + std::string(name) + "\" cannot stand here");
        }
        position_ += name.size();
        if (At() != '.' || ReadName(text_.substr(position_ + 1)).empty()) break;
        ++position_;
    }
    expression.Name = text_.substr(start, position_ - start);
    if (!Peek().Is("(")) return expression;
    Take();
    expression.What = Expression::Kind::Call;
    expression.Calls = true;
    expression.Operands = ParseArguments();
    return expression;
}

Row<Expression> Parser::ParseArguments() {
    NewRow<Expression> arguments(memory_);
    while (!Peek().Is(")")) {
        if (!arguments.IsEmpty()) Expect(',', "A comma or a closing bracket is missing here");
        arguments.Add(ParseExpression());
    }
    position_ = static_cast<size_t>(Take().Text.data() + 1 - text_.data());
    return arguments.Finish();
}

Expression Parser::ParseString() {
    SkipBlanks();
    ++position_;
    const Content content = ParseContent(QUOTE);
    if (At() != '"') Fail("The quotes of this string are never closed");
    ++position_;
    if (content.empty()) return Constant(std::string_view());
    if (const auto* text = std::get_if<Text>(&content[0].What); text && content.size() == 1) {
        return Constant(text->Text);
    }
    Expression expression;
    expression.What = Expression::Kind::Text;
    expression.Text = content;
    expression.Calls = true;
    return expression;
}

// (), (expression), (item, item)
Expression Parser::ParseBrackets() {
    Take();
    const Row<Expression> values = ParseArguments();
    if (values.size() == 1) return values[0];
    Expression list;
    list.What = Expression::Kind::List;
    for (const Expression& value : values) list.Calls = list.Calls || value.Calls;
    list.Operands = values;
    return list;
}

char Parser::BehindExpression() const {
    Lexer lexer(text_, position_);
    int brackets = 0;
    bool valueNext = true;
    bool afterName = false;
    for (;;) {
        const size_t start = lexer.Position();
        const Token token = lexer.Take();
        const bool isWord = token.What == Token::Kind::Name;
        if (valueNext) {
            if (token.What == Token::Kind::End ||
                (token.What == Token::Kind::Symbol && token.Text != "(" && token.Text != "-" && token.Text != "!" &&
                 token.Text != "->" && token.Text != ")")) {
                return '\0';
            }
            if (token.Is("(")) {
                ++brackets;
            } else if (token.Is(")")) {
                if (brackets-- == 0) return '\0';
                valueNext = false;
            } else if (!token.Is("-") && !token.Is("!") && !token.Is("not") && !token.Is("->")) {
                valueNext = false;
            }
            afterName = isWord && !valueNext;
            continue;
        }
        if (FindOperator(token) || (token.Is(",") && brackets > 0) || (token.Is(".") && afterName)) {
            valueNext = true;
        } else if (token.Is("(") && afterName) {
            ++brackets;
            valueNext = true;
        } else if (token.Is(")") && brackets > 0) {
            --brackets;
        } else {
            return brackets == 0 ? text_[start] : '\0';
        }
        afterName = false;
    }
}

}  // namespace ink
