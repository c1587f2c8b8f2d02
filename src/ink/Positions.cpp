#include "ink/Positions.h"

#include <algorithm>
#include <charconv>
#include <tuple>

namespace ink {

uint32_t BodyAt(const Program& program, uint32_t code) {
    const auto next = std::upper_bound(program.bodies.begin(), program.bodies.end(), code,
                                       [](uint32_t wanted, const Body& body) { return wanted < body.start; });
    return static_cast<uint32_t>(next - program.bodies.begin()) - 1;
}

const Spot& SpotAt(const Program& program, uint32_t code) {
    const auto next = std::upper_bound(program.spots.begin(), program.spots.end(), code,
                                       [](uint32_t wanted, const Spot& spot) { return wanted < spot.code; });
    return next[-1];
}

uint32_t BehindJumps(const Program& program, uint32_t code) {
    while (program.code[code].op == Op::Jump || program.code[code].op == Op::JumpBack) {
        code = program.code[code].Wide();
    }
    return code;
}

std::string PathAt(const Program& program, uint32_t code) {
    const Spot* spot = &SpotAt(program, code);
    while (!spot->resting) --spot;
    std::string path = program.bodies[BodyAt(program, code)].path + "." + std::to_string(spot->statement);
    if (spot->part > 0) path += "." + std::to_string(spot->part);
    return path;
}

const Spot* FindSpot(const Program& program, std::string_view path, uint32_t& body, std::optional<size_t> held) {
    // The path of a body has one component for the top-level text and two for all others.
    size_t end = path.find('.');
    if (path.substr(0, end) != "0" && end != path.npos) end = path.find('.', end + 1);
    const auto found = std::find_if(program.bodies.begin(), program.bodies.end(),
                                    [&](const Body& candidate) { return candidate.path == path.substr(0, end); });
    if (found == program.bodies.end()) return nullptr;
    body = static_cast<uint32_t>(found - program.bodies.begin());

    std::pair<uint32_t, uint32_t> wanted{0, 0};
    if (end != path.npos) {
        const char* const last = path.data() + path.size();
        const char* const point = std::from_chars(path.data() + end + 1, last, wanted.first).ptr;
        if (point != last) std::from_chars(point + 1, last, wanted.second);
    }
    const uint32_t behind = found + 1 == program.bodies.end() ? kNone : found[1].start;
    const Spot* next = nullptr;
    const Spot* latest = nullptr;
    const auto place = [](const Spot& spot) { return std::pair<uint32_t, uint32_t>{spot.statement, spot.part}; };
    auto spot = std::lower_bound(program.spots.begin(), program.spots.end(), found->start,
                                 [](const Spot& spot, uint32_t code) { return spot.code < code; });
    for (; spot != program.spots.end() && spot->code < behind; ++spot) {
        if (!spot->resting || (held && spot->held != *held)) continue;
        if (place(*spot) >= wanted && (!next || place(*spot) < place(*next))) next = &*spot;
        if (!latest || place(*spot) > place(*latest)) latest = &*spot;
    }
    return next ? next : latest;
}

}  // namespace ink
