#include "ink/Positions.h"

#include <algorithm>
#include <charconv>
#include <tuple>
#include <unordered_set>

namespace ink {

uint32_t BodyAt(const Program& program, uint32_t code) {
    const auto next = std::upper_bound(program.Bodies.begin(), program.Bodies.end(), code,
                                       [](uint32_t wanted, const Body& body) { return wanted < body.Start; });
    return static_cast<uint32_t>(next - program.Bodies.begin()) - 1;
}

uint32_t EndOf(const Program& program, uint32_t body) {
    return body + 1 == program.Bodies.size() ? static_cast<uint32_t>(program.Code.size())
                                             : program.Bodies[body + 1].Start;
}

const Spot& SpotAt(const Program& program, uint32_t code) {
    const auto next = std::upper_bound(program.Spots.begin(), program.Spots.end(), code,
                                       [](uint32_t wanted, const Spot& spot) { return wanted < spot.Code; });
    return next[-1];
}

uint32_t BehindJumps(const Program& program, uint32_t code) {
    while (program.Code[code].Op == Op::Jump || program.Code[code].Op == Op::JumpBack) {
        code = program.Code[code].Wide();
    }
    return code;
}

std::string PathAt(const Program& program, uint32_t code) {
    const Spot* spot = &SpotAt(program, code);
    while (!spot->Resting) --spot;
    std::string path = program.Bodies[BodyAt(program, code)].Path + "." + std::to_string(spot->Statement);
    if (spot->Part > 0) path += "." + std::to_string(spot->Part);
    return path;
}

Path::Path(std::string_view text) {
    // The path of a body has one component for the top-level text and two for all others.
    size_t end = text.find('.');
    if (text.substr(0, end) != "0" && end != text.npos) end = text.find('.', end + 1);
    Body = text.substr(0, end);
    if (end == text.npos) return;
    const char* const last = text.data() + text.size();
    const char* const point = std::from_chars(text.data() + end + 1, last, Statement).ptr;
    if (point != last) std::from_chars(point + 1, last, Part);
}

std::optional<uint32_t> FindBody(const Program& program, std::string_view path) {
    for (uint32_t i = 0; i < program.Bodies.size(); ++i) {
        if (program.Bodies[i].Path == path) return i;
    }
    return {};
}

const Spot* FindSpot(const Program& program, uint32_t body, uint32_t statement, uint32_t part, uint32_t held) {
    const uint32_t behind = body + 1 == program.Bodies.size() ? NONE : program.Bodies[body + 1].Start;
    const Spot* best = nullptr;
    // Parts from the wanted one on come first, then those before it, then the next statements.
    const auto rank = [&](const Spot& spot) {
        const bool isWanted = spot.Statement == statement && spot.Part >= part;
        if (isWanted) return std::tuple(0u, 0u, uint32_t{spot.Part});
        if (spot.Statement == statement) return std::tuple(1u, 0u, ~uint32_t{spot.Part});
        return std::tuple(2u, spot.Statement, uint32_t{spot.Part});
    };
    auto spot = std::lower_bound(program.Spots.begin(), program.Spots.end(), program.Bodies[body].Start,
                                 [](const Spot& candidate, uint32_t code) { return candidate.Code < code; });
    for (; spot != program.Spots.end() && spot->Code < behind; ++spot) {
        if (!spot->Resting || spot->Statement < statement || (held != NONE && spot->Held != held)) continue;
        if (held > 0 && spot->Statement != statement) continue;
        if (!best || rank(*spot) < rank(*best)) best = &*spot;
    }
    return best;
}

uint32_t StartOf(const Program& program, uint32_t body, uint32_t statement) {
    const Spot* const spot = FindSpot(program, body, statement, 0);
    return (spot ? spot : FindSpot(program, body, 0, 0))->Code;
}

uint32_t BehindStatement(const Program& program, uint32_t body, uint32_t statement, bool isCall) {
    const uint32_t end = EndOf(program, body);
    uint32_t found = StartOf(program, body, statement);
    for (uint32_t code = found; code < end; ++code) {
        const Op op = program.Code[code].Op;
        const bool isLogic = op == Op::SetGlobal || op == Op::CallOnLine || op == Op::CallHostOnLine;
        const bool isEnd = isCall ? IsCall(op) : isLogic || op == Op::EndLine || op == Op::Tunnel;
        // Elsewhere the line holds half-finished values.
        const bool isWhole = (isLogic && !isCall) || SpotAt(program, code + 1).Held == 0;
        if (isEnd && isWhole && SpotAt(program, code).Statement == statement) found = code + 1;
    }
    return found;
}

bool IsCall(Op op) { return (op >= Op::Call && op <= Op::CallHostOnLine) || op == Op::Tunnel || op == Op::Thread; }

bool EndsTunnel(const Program& program, uint32_t body) {
    const auto start = program.Code.begin();
    return std::any_of(start + program.Bodies[body].Start, start + EndOf(program, body),
                       [](const Instruction& one) { return one.Op == Op::LeaveTunnel || one.Op == Op::LeaveTunnelTo; });
}

uint32_t OnlyCall(const Program& program, uint32_t tunnel) {
    uint32_t call = NONE;
    for (uint32_t code = 0; code + 1 < program.Code.size(); ++code) {
        if (program.Code[code].Op != Op::Constant) continue;
        const Value& value = program.Constants[program.Code[code].Wide()];
        if (!value.Is(Value::Type::Target) || program.Places[value.AsTarget()].Body != tunnel) continue;
        if (program.Code[code + 1].Op != Op::Tunnel) return NONE;
        call = code;
    }
    return call;
}

bool IsSaid(const Instruction& next) {
    return (next.Op == Op::Text && next.A) || next.Op == Op::Print || next.Op >= Op::SkipChoice;
}

std::vector<uint32_t> WhatFollows(const Program& program, uint32_t start) {
    struct Branch {
        uint32_t Code, Place = NONE;  // with the place that was named last
        bool IsSure = true;
    };
    std::vector<Branch> branches{{start}};
    std::vector<uint32_t> codes;
    std::unordered_set<uint32_t> seen;
    while (!branches.empty()) {
        const auto [code, place, isSure] = branches.back();
        branches.pop_back();
        if (code >= program.Code.size() || !seen.insert(code).second) continue;
        codes.push_back(code);
        const Instruction& next = program.Code[code];
        const auto go = [&](uint32_t to, bool isCertain) { branches.push_back({to, NONE, isSure && isCertain}); };
        const bool isComparison = next.Op >= Op::UnlessEqual && next.Op <= Op::UnlessGreaterOrEqual;
        if (next.Op == Op::Jump || next.Op == Op::JumpBack) {
            go(next.Wide(), true);
        } else if (isComparison || next.Op == Op::JumpUnless) {
            go(program.Code[code + isComparison].Wide(), false);
            go(code + 1 + isComparison, false);
        } else if (next.Op == Op::Pick) {
            // There is a jump for each alternative.
            for (uint32_t i = code + 1; program.Code[i].Op == Op::Jump; ++i) go(i, false);
        } else if (next.Op == Op::Divert || next.Op == Op::Tunnel) {
            if (isSure && place != NONE) go(program.Places[place].Code, true);
            if (next.Op == Op::Tunnel) go(code + 1, true);
        } else if (!IsSaid(next) && (next.Op < Op::Return || next.Op > Op::AwaitChoice)) {
            if (next.Op == Op::Call || next.Op == Op::CallOnLine) go(program.Bodies[next.Wide()].Start, true);
            const bool isPlace = next.Op == Op::Constant && program.Constants[next.Wide()].Is(Value::Type::Target);
            const uint32_t named = isPlace ? program.Constants[next.Wide()].AsTarget() : place;
            branches.push_back({code + 1, named, isSure});
        }
    }
    return codes;
}

}  // namespace ink
