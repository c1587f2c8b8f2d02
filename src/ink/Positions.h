#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "ink/Program.h"

// Places in the code as a writer, a host and a saved state know them: by body, statement, and part of the statement.

namespace ink {

// The body that holds the instruction.
uint32_t BodyAt(const Program& program, uint32_t code);
// The code behind its last instruction.
uint32_t EndOf(const Program& program, uint32_t body);
// The last spot up to the instruction.
const Spot& SpotAt(const Program& program, uint32_t code);
// Where the flow really goes on from here.
uint32_t BehindJumps(const Program& program, uint32_t code);
std::string PathAt(const Program& program, uint32_t code);

// A path that PathAt wrote, taken apart.
struct Path {
    std::string_view Body;
    uint32_t Statement = 0, Part = 0;

    explicit Path(std::string_view text);
};
std::optional<uint32_t> FindBody(const Program& program, std::string_view path);
// The spot at that part of the statement where a line that was left half-way holds so many values, else the nearest one
// in the statement. When nothing is held, it may also be the next statement's; null when there is none. NONE stands for
// any number.
const Spot* FindSpot(const Program& program, uint32_t body, uint32_t statement, uint32_t part, uint32_t held = 0);
// The code at which a statement begins, or the body when it has no such statement.
uint32_t StartOf(const Program& program, uint32_t body, uint32_t statement);
// The code right behind what a statement says, or with `isCall`, behind its call.
uint32_t BehindStatement(const Program& program, uint32_t body, uint32_t statement, bool isCall);
bool IsCall(Op op);
// Whether a tunnel ends in this body.
bool EndsTunnel(const Program& program, uint32_t body);
// Where a tunnel is called; NONE when nothing calls it, or something else leads there, too.
uint32_t OnlyCall(const Program& program, uint32_t tunnel);
// Whether a player gets to see something of it.
bool IsSaid(const Instruction& instruction);
// The code from here up to the next line or question, on both sides of a condition, but from there in no other scene:
// that may be for others.
std::vector<uint32_t> WhatFollows(const Program& program, uint32_t start);

}  // namespace ink
