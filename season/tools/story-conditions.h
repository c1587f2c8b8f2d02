#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "story-values.h"

/** An expression as one way through the story has made it. What has the same name has the same value. */
struct Term {
    std::string Name;  // none when others make it up, and for a value that stands there by itself
    Values Holds;
    std::optional<ink::Operator> Operation;
    bool IsNot = false;
    std::shared_ptr<const Term> Left, Right;

    bool IsFixed() const { return Name.empty() && !Operation && !IsNot; }
};
using TermPtr = std::shared_ptr<const Term>;

std::string NameOf(const Term& term);

/** What one way asks of a term. */
struct Knowledge {
    struct Comparison {
        std::optional<ink::Operator> Operation;  // none when the term itself is the condition
        ink::Value With;
        bool Result;
    };
    Values Holds;
    std::vector<Comparison> Comparisons;

    bool Allows(const ink::Value& value) const;
    bool IsPossible() const;
};
using Facts = std::map<std::string, Knowledge>;  // by the names of the terms

/** The ways in which the condition can be true, or false, beside what is known; none when it cannot. */
std::vector<Facts> Assume(const Facts& known, const TermPtr& condition, bool isTrue);

/** How the machine answers a comparison. */
bool Compare(ink::Operator operation, const ink::Value& left, const ink::Value& right);
