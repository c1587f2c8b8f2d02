#pragma once

#include <cstdint>
#include <string_view>

namespace ink {

enum class Builtin : uint16_t {
    ChoiceCount,
    Turns,
    TurnsSince,
    ReadCount,
    Random,
    SeedRandom,
    Int,
    Floor,
    Ceiling,
    Float,
    Pow,
    Min,
    Max,
    ListCount,
    ListMin,
    ListMax,
    ListValue,
    ListAll,
    ListInvert,
    ListRange,
    ListRandom,
};

struct BuiltinFunction {
    std::string_view Name;
    Builtin Function;
    uint16_t Parameters;
};

inline constexpr BuiltinFunction BUILTINS[] = {
    {"CHOICE_COUNT", Builtin::ChoiceCount, 0},
    {"TURNS", Builtin::Turns, 0},
    {"TURNS_SINCE", Builtin::TurnsSince, 1},
    {"READ_COUNT", Builtin::ReadCount, 1},
    {"RANDOM", Builtin::Random, 2},
    {"SEED_RANDOM", Builtin::SeedRandom, 1},
    {"INT", Builtin::Int, 1},
    {"FLOOR", Builtin::Floor, 1},
    {"CEILING", Builtin::Ceiling, 1},
    {"FLOAT", Builtin::Float, 1},
    {"POW", Builtin::Pow, 2},
    {"MIN", Builtin::Min, 2},
    {"MAX", Builtin::Max, 2},
    {"LIST_COUNT", Builtin::ListCount, 1},
    {"LIST_MIN", Builtin::ListMin, 1},
    {"LIST_MAX", Builtin::ListMax, 1},
    {"LIST_VALUE", Builtin::ListValue, 1},
    {"LIST_ALL", Builtin::ListAll, 1},
    {"LIST_INVERT", Builtin::ListInvert, 1},
    {"LIST_RANGE", Builtin::ListRange, 3},
    {"LIST_RANDOM", Builtin::ListRandom, 1},
};

constexpr const BuiltinFunction* FindBuiltin(std::string_view name) {
    for (const BuiltinFunction& builtin : BUILTINS) {
        if (builtin.Name == name) return &builtin;
    }
    return nullptr;
}

}  // namespace ink
