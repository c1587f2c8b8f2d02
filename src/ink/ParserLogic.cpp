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
        if (token.Text == candidate.Sign) return &candidate;
    }
    return nullptr;
}

Expression Constant(Value value) {
    Expression expression;
    expression.Constant = std::move(value);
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
        Expression whole;
        whole.What = Expression::Kind::Binary;
        whole.Operation = found->Operation;
        Expression right = ParseExpression(found->Tightness);
        whole.Calls = left.Calls || right.Calls;
        whole.Operands.reserve(2);
        whole.Operands.push_back(std::move(left));
        whole.Operands.push_back(std::move(right));
        left = std::move(whole);
    }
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
        Expression operand = ParseOperand();
        if (token.Is("-") && operand.What == Expression::Kind::Constant && !operand.Constant.Is(Value::Type::String)) {
            return Constant(Negated(operand.Constant));
        }
        Expression whole;
        whole.What = token.Is("-") ? Expression::Kind::Negate : Expression::Kind::Not;
        whole.Calls = operand.Calls;
        whole.Operands.push_back(std::move(operand));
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
        Fail(At() == '"' ? "The quotes of this string are never closed" : "A value is missing here");
    }
    return ParseName();
}

// name, name.name, name(arguments)
Expression Parser::ParseName() {
    Expression expression;
    expression.What = Expression::Kind::Name;
    for (;;) {
        const std::string_view name = ReadName(text_.substr(position_));
        if (name.empty()) Fail("A name is missing here");
        if (IsReserved(name) && name != "DONE" && name != "END") {
            Fail("\"" + std::string(name) + "\" cannot stand here");
        }
        expression.Name += name;
        position_ += name.size();
        if (At() != '.' || ReadName(text_.substr(position_ + 1)).empty()) break;
        expression.Name += '.';
        ++position_;
    }
    if (!Peek().Is("(")) return expression;
    Take();
    expression.What = Expression::Kind::Call;
    expression.Calls = true;
    expression.Operands = ParseArguments();
    return expression;
}

std::vector<Expression> Parser::ParseArguments() {
    std::vector<Expression> arguments;
    while (!Peek().Is(")")) {
        if (!arguments.empty()) Expect(',', "A comma or a closing bracket is missing here");
        arguments.push_back(ParseExpression());
    }
    position_ = static_cast<size_t>(Take().Text.data() + 1 - text_.data());
    return arguments;
}

Expression Parser::ParseString() {
    SkipBlanks();
    ++position_;
    Content content = ParseContent(QUOTE);
    if (At() != '"') Fail("The quotes of this string are never closed");
    ++position_;
    if (content.empty()) return Constant("");
    if (auto* text = std::get_if<Text>(&content[0].What); text && content.size() == 1) {
        return Constant(std::move(text->Text));
    }
    Expression expression;
    expression.What = Expression::Kind::Text;
    expression.Text = std::move(content);
    expression.Calls = true;
    return expression;
}

// (), (expression), (item, item)
Expression Parser::ParseBrackets() {
    Take();
    std::vector<Expression> values = ParseArguments();
    if (values.size() == 1) return std::move(values[0]);
    Expression list;
    list.What = Expression::Kind::List;
    for (const Expression& value : values) list.Calls = list.Calls || value.Calls;
    list.Operands = std::move(values);
    return list;
}

char Parser::BehindExpression() const {
    Lexer lexer(text_, position_);
    int brackets = 0;
    bool valueNext = true;
    bool afterName = false;
    for (;;) {
        const Token token = lexer.Peek();
        const bool isWord = token.What == Token::Kind::Name;
        if (valueNext) {
            if (token.What == Token::Kind::End ||
                (token.What == Token::Kind::Symbol && token.Text != "(" && token.Text != "-" && token.Text != "!" &&
                 token.Text != "->" && token.Text != ")")) {
                return '\0';
            }
            lexer.Take();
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
            return brackets == 0 ? text_[lexer.Position()] : '\0';
        }
        lexer.Take();
        afterName = false;
    }
}

}  // namespace ink
