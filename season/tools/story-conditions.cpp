#include "story-conditions.h"

#include <algorithm>

#include "ink/Error.h"

using namespace ink;
using Type = Value::Type;

namespace {

bool Counts(const Value& condition) { return !condition.Is(Type::Target) && IsTrue(condition); }

/** All values that matter: those that are known, or else what lies around those that it is compared with. */
std::vector<Value> Candidates(const Knowledge& knowledge) {
    const Values& holds = knowledge.Holds;
    std::vector<Value> values = holds.Known;
    if (!holds.HasOthers && holds.Types != 0) return values;
    values.insert(values.end(), {true, false, 0, 1, "something else"});
    for (const Knowledge::Comparison& one : knowledge.Comparisons) {
        values.push_back(one.With);
        if (one.With.Is(Type::List)) {
            const List all = one.With.AsList().All();
            for (size_t i = 0; i < all.Count(); ++i) values.emplace_back(all.Only(i));
        } else if (one.With.Is(Type::Integer)) {
            // Points and counts are not below zero.
            if (one.With.AsInteger() != 0) values.emplace_back(one.With.AsInteger() - 1);
            values.emplace_back(one.With.AsInteger() + 1);
        }
    }
    std::erase_if(values, [&](const Value& value) { return holds.Types != 0 && !holds.CanBe(value.GetType()); });
    return values;
}

std::vector<Facts> With(Facts facts, const Term& term, Knowledge::Comparison comparison) {
    Knowledge& knowledge = facts[NameOf(term)];
    knowledge.Holds = term.Holds;
    knowledge.Comparisons.push_back(std::move(comparison));
    return knowledge.IsPossible() ? std::vector{std::move(facts)} : std::vector<Facts>();
}

Operator Mirrored(Operator operation) {
    switch (operation) {
        case Operator::Less:
            return Operator::Greater;
        case Operator::LessOrEqual:
            return Operator::GreaterOrEqual;
        case Operator::Greater:
            return Operator::Less;
        case Operator::GreaterOrEqual:
            return Operator::LessOrEqual;
        default:
            return operation;
    }
}

}  // namespace

std::string NameOf(const Term& term) {
    if (!term.Name.empty()) return term.Name;
    if (term.IsNot) return "!" + NameOf(*term.Left);
    if (!term.Operation) return "'" + term.Holds.Known[0].ToText() + "'";
    return "(" + NameOf(*term.Left) + " " + std::to_string(static_cast<int>(*term.Operation)) + " " +
           NameOf(*term.Right) + ")";
}

bool Compare(Operator operation, const Value& left, const Value& right) {
    try {
        return Apply(operation, left, right).AsBoolean();
    } catch (const Error&) {
        return operation == Operator::NotEqual || operation == Operator::Lacks;
    }
}

bool Knowledge::Allows(const Value& value) const {
    return std::all_of(Comparisons.begin(), Comparisons.end(), [&](const Comparison& one) {
        return (one.Operation ? Compare(*one.Operation, value, one.With) : Counts(value)) == one.Result;
    });
}

bool Knowledge::IsPossible() const {
    const std::vector<Value> values = Candidates(*this);
    return std::any_of(values.begin(), values.end(), [this](const Value& value) { return Allows(value); });
}

std::vector<Facts> Assume(const Facts& known, const TermPtr& condition, bool isTrue) {
    const auto onlyIf = [&](bool holds) { return holds ? std::vector{known} : std::vector<Facts>(); };
    if (condition->IsNot) return Assume(known, condition->Left, !isTrue);
    if (condition->IsFixed()) return onlyIf(Counts(condition->Holds.Known[0]) == isTrue);
    if (!condition->Operation) return With(known, *condition, {{}, {}, isTrue});

    Operator operation = *condition->Operation;
    if (operation == Operator::And || operation == Operator::Or) {
        // One side can decide it, else the other one has to.
        const bool decides = operation == Operator::Or;
        std::vector<Facts> ways;
        if (isTrue == decides) ways = Assume(known, condition->Left, decides);
        for (const Facts& facts : Assume(known, condition->Left, !decides)) {
            for (Facts& way : Assume(facts, condition->Right, isTrue)) ways.push_back(std::move(way));
        }
        return ways;
    }

    const Term *left = condition->Left.get(), *right = condition->Right.get();
    const bool canTurn = IsComparison(operation);
    if (canTurn && left->IsFixed()) {
        std::swap(left, right);
        operation = Mirrored(operation);
    }
    if (right->IsFixed()) {
        const Value& value = right->Holds.Known[0];
        if (left->IsFixed()) return onlyIf(Compare(operation, left->Holds.Known[0], value) == isTrue);
        return With(known, *left, {operation, value, isTrue});
    }
    // Of two variables, only the same comparison says something about this one.
    if (canTurn && (operation == Operator::Greater || operation == Operator::LessOrEqual)) {
        std::swap(left, right);
        operation = Mirrored(operation);
    }
    const bool isOpposite =
        operation == Operator::NotEqual || operation == Operator::Lacks || operation == Operator::GreaterOrEqual;
    const char* const sign = operation <= Operator::NotEqual ? " == " : operation >= Operator::Contains ? " ? " : " < ";
    const Term plain{"(" + NameOf(*left) + sign + NameOf(*right) + ")", Values::Any({Type::Boolean})};
    return With(known, plain, {{}, {}, isTrue != isOpposite});
}
