/*
 * Carries out the built-in functions and picks the elements of alternatives. CallBuiltin first
 * handles tallies, numbers and chance; what remains needs a list as its first argument. Chance
 * comes from State.Random, whose results follow from a seed and a position alone, so the same seed
 * and the same order of draws give the same story. Work that grows with the number of elements is
 * announced to Charge before it is done.
 */
#include "ink/Builtins.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "ink/Machine.h"
#include "ink/Operations.h"

// The functions of the language, and everything that is left to chance.

namespace ink {
namespace {

const List& ListOf(const Value& value) {
    if (!value.Is(Value::Type::List)) {
        throw Error("A list is needed here, not " + std::string(NameOf(value.GetType())));
    }
    return value.AsList();
}

// A bound of LIST_RANGE is a number or an item.
int Bound(const Value& value, bool isUpper) {
    if (!value.Is(Value::Type::List)) return ToInteger(value);
    const List& list = value.AsList();
    if (list.IsEmpty()) return 0;
    // A list of several items widens the range: its smallest number serves as the lower bound, its
    // largest as the upper.
    return isUpper ? list.LargestNumber() : list.SmallestNumber();
}

Value Rounded(const Value& value, float (*round)(float)) {
    return value.Is(Value::Type::Float) ? ToInteger(Value(round(value.AsFloat()))) : ToInteger(value);
}

// Element `position` of the row from 0 to `count` in the order that belongs to a seed.
uint32_t Shuffled(uint32_t seed, uint32_t count, uint32_t position) {
    // A Fisher-Yates shuffle that stops at `position`, because later swaps no longer touch that
    // place. `position` must be less than `count`. Asking with one seed for each position in turn
    // gives every element once, without the order being stored.
    std::vector<uint32_t> order(count);
    std::iota(order.begin(), order.end(), 0);
    Random random{seed, 0};
    for (uint32_t i = 0; i <= position; ++i) {
        std::swap(order[i],
                  order[static_cast<size_t>(random.Between(static_cast<int>(i), static_cast<int>(count) - 1))]);
    }
    return order[position];
}

}  // namespace

uint32_t Random::Next() {
    // Seed and position form one 64-bit number, which is mixed as in SplitMix64. Nothing else is
    // kept between calls, so restoring the two fields restores the series.
    uint64_t bits = (uint64_t{Seed} << 32 | Position++) + 0x9E3779B97F4A7C15;
    bits = (bits ^ bits >> 30) * 0xBF58476D1CE4E5B9;
    bits = (bits ^ bits >> 27) * 0x94D049BB133111EB;
    return static_cast<uint32_t>((bits ^ bits >> 31) >> 32);
}

int Random::Between(int least, int most) {
    if (most < least) std::swap(least, most);
    // Both ends can be drawn. The count needs 64 bits, as the full range of int has 2^32 values.
    // For 1 to 6 the count is 6, and a draw of 2^31 gives 2^31 * 6 / 2^32 = 3, thus 4.
    const uint64_t count = static_cast<uint64_t>(int64_t{most} - least + 1);
    return static_cast<int>(least + static_cast<int64_t>(Next() * count >> 32));
}

uint32_t Machine::PickElement(uint32_t alternative) {
    using Kind = Alternative::Kind;
    const auto [kind, count] =
        std::pair(program_->Alternatives[alternative].What, program_->Alternatives[alternative].Elements);
    // The tallies of the alternatives lie behind those of the places.
    Tally& tally = State.Tallies[program_->Places.size() + alternative];
    // Has to happen before the count goes up, so that Remember gets the tally unchanged.
    if (tally.Epoch != epoch_) Remember(tally);
    const uint32_t reached = tally.Count++;
    const auto shuffled = [&](uint32_t elements) {
        Charge(1 + elements / 32);
        // Each round draws a new seed and keeps it in the tally for its later picks. With three
        // elements, visits 0 to 2 share one order and visit 3 begins another.
        if (reached % elements == 0) tally.Detail = State.Random.Next();
        return Shuffled(tally.Detail, elements, reached % elements);
    };
    switch (kind) {
        case Kind::Stopping:
            return std::min(reached, count - 1);
        case Kind::Cycle:
            return reached % count;
        case Kind::Once:
            // With three elements this gives 0, 1, 2 and from then on 3, an index behind the last
            // element.
            return std::min(reached, count);
        case Kind::Shuffle:
            return shuffled(count);
        case Kind::ShuffleOnce:
            return reached < count ? shuffled(count) : count;
        case Kind::ShuffleStopping:
            // The last element stays out of the shuffle and is what remains after it. With a
            // single element the condition is false at once, so `shuffled` is not called with 0.
            return reached < count - 1 ? shuffled(count - 1) : count - 1;
    }
    return 0;
}

// The result takes the place of the first argument.
void Machine::CallBuiltin(Builtin function, Value* r) {
    // A function, because r[0] is a target only in the cases that call it.
    const auto tally = [&]() -> const Tally& { return State.Tallies[TargetOf(r[0])]; };
    switch (function) {
        case Builtin::ChoiceCount:
            r[0] = ShownChoices();
            return;
        case Builtin::Turns:
            r[0] = static_cast<int>(State.Turn);
            return;
        case Builtin::TurnsSince:
            // Detail is read as a turn here, while for shuffled alternatives the same field holds
            // a seed.
            r[0] = tally().Count == 0 ? -1 : static_cast<int>(State.Turn - tally().Detail);
            return;
        case Builtin::ReadCount:
            r[0] = static_cast<int>(tally().Count);
            return;
        case Builtin::Random:
            r[0] = State.Random.Between(ToInteger(r[0]), ToInteger(r[1]));
            return;
        case Builtin::SeedRandom:
            // Position 0 starts the series anew, so the same seed repeats the same draws.
            State.Random = {static_cast<uint32_t>(ToInteger(r[0])), 0};
            r[0].Clear();
            return;
        case Builtin::Int:
            r[0] = ToInteger(r[0]);
            return;
        case Builtin::Floor:
            r[0] = Rounded(r[0], std::floor);
            return;
        case Builtin::Ceiling:
            r[0] = Rounded(r[0], std::ceil);
            return;
        case Builtin::Float:
            r[0] = ToFloat(r[0]);
            return;
        case Builtin::Pow:
            r[0] = std::pow(ToFloat(r[0]), ToFloat(r[1]));
            return;
        case Builtin::Min:
            // Of two equal values the first stays, and with it its type.
            if (Apply(Operator::Less, r[1], r[0]).AsBoolean()) r[0] = r[1];
            return;
        case Builtin::Max:
            if (Apply(Operator::Greater, r[1], r[0]).AsBoolean()) r[0] = r[1];
            return;
        default:
            break;
    }
    // `list` comes out of r[0], so a case has to finish reading it before it assigns the result.
    const List& list = ListOf(r[0]);
    Charge(1 + list.Count());
    switch (function) {
        case Builtin::ListCount:
            r[0] = static_cast<int>(list.Count());
            return;
        case Builtin::ListMin:
            r[0] = list.Smallest();
            return;
        case Builtin::ListMax:
            r[0] = list.Largest();
            return;
        case Builtin::ListValue:
            r[0] = list.IsEmpty() ? 0 : list.LargestNumber();
            return;
        case Builtin::ListAll:
            r[0] = list.All();
            return;
        case Builtin::ListInvert:
            r[0] = list.All() - list;
            return;
        case Builtin::ListRange:
            r[0] = list.Range(Bound(r[1], false), Bound(r[2], true));
            return;
        case Builtin::ListRandom:
            // An empty list is its own result, and no draw is used up; Between would otherwise get
            // the bounds 0 and -1.
            if (list.IsEmpty()) return;
            r[0] = list.Only(static_cast<size_t>(State.Random.Between(0, static_cast<int>(list.Count()) - 1)));
            return;
        default:
            return;
    }
}

}  // namespace ink
