#include "ink/Positions.h"

#include <algorithm>
#include <charconv>
#include <tuple>

namespace ink {

uint32_t BodyAt(const Program& program, uint32_t code) {
    const auto next = std::upper_bound(program.Bodies.begin(), program.Bodies.end(), code,
                                       [](uint32_t wanted, const Body& body) { return wanted < body.Start; });
    return static_cast<uint32_t>(next - program.Bodies.begin()) - 1;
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

const Spot* FindSpot(const Program& program, std::string_view path, uint32_t& body, std::optional<size_t> held) {
    // The path of a body has one component for the top-level text and two for all others.
    size_t end = path.find('.');
    if (path.substr(0, end) != "0" && end != path.npos) end = path.find('.', end + 1);
    const auto found = std::find_if(program.Bodies.begin(), program.Bodies.end(),
                                    [&](const Body& candidate) { return candidate.Path == path.substr(0, end); });
    if (found == program.Bodies.end()) return nullptr;
    body = static_cast<uint32_t>(found - program.Bodies.begin());

    std::pair<uint32_t, uint32_t> wanted{0, 0};
    if (end != path.npos) {
        const char* const last = path.data() + path.size();
        const char* const point = std::from_chars(path.data() + end + 1, last, wanted.first).ptr;
        if (point != last) std::from_chars(point + 1, last, wanted.second);
    }
    const uint32_t behind = found + 1 == program.Bodies.end() ? kNone : found[1].Start;
    const Spot* next = nullptr;
    const Spot* latest = nullptr;
    const auto place = [](const Spot& spot) { return std::pair<uint32_t, uint32_t>{spot.Statement, spot.Part}; };
    auto spot = std::lower_bound(program.Spots.begin(), program.Spots.end(), found->Start,
                                 [](const Spot& spot, uint32_t code) { return spot.Code < code; });
    for (; spot != program.Spots.end() && spot->Code < behind; ++spot) {
        if (!spot->Resting || (held && spot->Held != *held)) continue;
        if (place(*spot) >= wanted && (!next || place(*spot) < place(*next))) next = &*spot;
        if (!latest || place(*spot) > place(*latest)) latest = &*spot;
    }
    return next ? next : latest;
}

}  // namespace ink
