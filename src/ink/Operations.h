#pragma once

#include <cstdint>

#include "ink/Value.h"

namespace ink {

enum class Operator : uint8_t {
    Add,
    Subtract,
    Multiply,
    Divide,
    Remainder,
    Equal,
    NotEqual,
    Less,
    LessOrEqual,
    Greater,
    GreaterOrEqual,
    Contains,
    Lacks,
    Intersect,
    And,
    Or,
};

constexpr bool IsComparison(Operator operation) {
    return operation >= Operator::Equal && operation <= Operator::GreaterOrEqual;
}

// The meaning of every operator for every pair of types. Throws Error for types that do not fit.
Value Apply(Operator operation, const Value& left, const Value& right);
Value Negated(const Value& value);
bool IsTrue(const Value& value);

// The number that a value stands for: booleans count as 1 and 0, a float is cut off towards zero.
int ToInteger(const Value& value);
float ToFloat(const Value& value);

// Integer arithmetic wraps at 32 bits.
inline int32_t WrappedSum(int32_t a, int32_t b) {
    return static_cast<int32_t>(static_cast<uint32_t>(a) + static_cast<uint32_t>(b));
}
inline int32_t WrappedDifference(int32_t a, int32_t b) {
    return static_cast<int32_t>(static_cast<uint32_t>(a) - static_cast<uint32_t>(b));
}
inline int32_t WrappedProduct(int32_t a, int32_t b) {
    return static_cast<int32_t>(static_cast<uint32_t>(a) * static_cast<uint32_t>(b));
}

}  // namespace ink
