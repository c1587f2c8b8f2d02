#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "ink/Output.h"
#include "ink/Program.h"
#include "ink/Story.h"
#include "ink/Value.h"

// Everything that changes while a story is played. A saved game is this and nothing else.

namespace ink {

// Chance that can be saved: each number follows from the seed and its position in the row.
struct Random {
    uint32_t seed = 0;
    uint32_t position = 0;

    uint32_t Next();
    // Both ends included.
    int Between(int least, int most);
};

// How often something was reached. What else is kept depends on the thing: the turn of the last visit to a place, the
// seed of a shuffle's running round.
struct Tally {
    uint32_t count = 0;
    uint32_t detail = 0;
    uint32_t epoch = 0;  // when its value was last remembered, see Machine

    bool operator==(const Tally& other) const { return count == other.count && detail == other.detail; }
};

struct Frame {
    enum class Kind : uint8_t {
        Main,
        Function,
        LineFunction,  // called on a logic line
        Tunnel,
        Thread,        // gives way to the frame below when it ends
        FormerThread,  // one of its choices was taken, so nothing goes on below
    };

    Kind kind = Kind::Main;
    uint32_t body = 0;
    uint32_t code = 0;       // the next instruction; in all but the innermost frame, where to return to
    uint32_t base = 0;       // its first register
    uint32_t printed = 0;    // Output::Printed when it started
    uint32_t standsFor = 0;  // the frame in whose place a thread runs

    bool IsFunction() const { return kind == Kind::Function || kind == Kind::LineFunction; }
};

struct CallStack {
    std::vector<Frame> frames;
    std::vector<Value> registers;
};

struct ChoiceMemory {
    uint32_t choice;   // of the program
    std::string text;  // that is printed again when the choice is taken
    std::vector<std::string> tags;
    CallStack stack;  // as it was when the choice was offered
};

struct FlowState {
    CallStack stack;
    bool isRunning = false;     // the innermost frame has something left to run
    uint32_t previous = kNone;  // the instruction that ran last
    Output output;              // not returned yet
    std::string text;
    std::vector<std::string> tags;
    std::vector<Choice> choices;
};

struct State {
    std::vector<Value> globals;
    std::vector<Tally> tallies;  // places, then alternatives
    uint32_t turn = 0;
    Random random;
    std::map<std::string, FlowState> flows;  // the default one has no name
    std::string flow;                        // the current one
};

// As the story begins.
State FirstState(const Program& program, uint32_t seed);

std::string SaveState(const Program& program, const State& state);
// Throws Error when the text is no state or does not fit the program.
State LoadState(const Program& program, std::string_view text);

}  // namespace ink
