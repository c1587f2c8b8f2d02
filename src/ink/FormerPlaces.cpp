#include "ink/FormerPlaces.h"

#include <charconv>

#include "ink/Positions.h"

namespace ink {
namespace {

bool IsCall(Op op) { return (op >= Op::Call && op <= Op::CallHostOnLine) || op == Op::Tunnel || op == Op::Thread; }

}  // namespace

FormerPlaces::FormerPlaces(const Program& program, bool isOfAnotherStory)
    : program_(program), isOfAnotherStory_(isOfAnotherStory) {
    for (uint32_t i = 0; i < program.PlaceNames.Count(); ++i) tallies_.emplace(program.PlaceNames[i], i);
    for (uint32_t i = 0; i < program.AlternativeNames.Count(); ++i) {
        tallies_.emplace(program.AlternativeNames[i], i + program.PlaceNames.Count());
    }
    for (uint32_t i = 0; i < program.Choices.size(); ++i) {
        const ChoicePoint& choice = program.Choices[i];
        choices_.emplace(choice.Place, i);
        choicesByStatement_.emplace(std::pair(program.Places[choice.Place].Body, choice.Statement), i);
    }
}

const FormerPlaces::FormerBody* FormerPlaces::FindBody(std::string_view path) {
    const auto [entry, isNew] = formerBodies_.try_emplace(std::string(path));
    if (!isNew) return entry->second ? &*entry->second : nullptr;
    const auto outline = outlines_.find(entry->first);
    auto now = ink::FindBody(program_, path);
    const bool isDigest = outline != outlines_.end() && IsDigest(outline->second);
    if (!now && outline != outlines_.end() && !isDigest && !isOfAnotherStory_) now = FindAlike(outline->second);
    const bool isGone = !now;
    // When the body is gone, the start of its knot is the nearest that is left.
    if (isGone) now = ink::FindBody(program_, std::string(path.substr(0, path.find('.'))) + ".0");
    if (!now) return nullptr;
    const std::string_view former = outline == outlines_.end() ? "" : std::string_view(outline->second);
    const Body& today = program_.Bodies[*now];
    const bool isSame = !isGone && former == (isDigest ? today.Digest : today.Outline);
    FormerBody& body = entry->second.emplace(FormerBody{*now, {}});
    if (isSame) return &body;
    const bool isKnown = !isGone && !isDigest;
    body.Statements.emplace(isKnown ? former : "", isKnown ? today.Outline : "", IsTranslated());
    return &body;
}

// Another language has next to no line in common, though answers may be names.
bool FormerPlaces::IsTranslated() {
    if (isTranslated_) return *isTranslated_;
    std::string before, after;
    for (const auto& [path, outline] : outlines_) {
        const auto now = IsDigest(outline) ? std::nullopt : ink::FindBody(program_, path);
        if (!now) continue;
        before += outline;
        after += program_.Bodies[*now].Outline;
    }
    constexpr size_t FEWEST = 8;  // fewer statements tell nothing
    isTranslated_ = ReadOutline(before).size() >= FEWEST && Likeness(before, after) < 0.1f;
    return *isTranslated_;
}

// A body that was given another name.
std::optional<uint32_t> FormerPlaces::FindAlike(std::string_view outline) const {
    std::optional<uint32_t> best;
    float most = 0.4;
    for (uint32_t i = 0; i < program_.Bodies.size(); ++i) {
        const float likeness = Likeness(outline, program_.Bodies[i].Outline);
        if (likeness < most) continue;
        // Of two that are as much alike, nobody knows.
        best = likeness == most ? std::nullopt : std::optional(i);
        most = likeness;
    }
    return best;
}

std::optional<FormerPlaces::Place> FormerPlaces::FindPlace(std::string_view text, uint32_t held, bool isCalling,
                                                           std::span<const uint32_t> steps) {
    const Path path(text);
    const FormerBody* const body = FindBody(path.Body);
    if (!body) return {};
    const Comparison* const changed = body->Statements ? &*body->Statements : nullptr;
    if (!changed && !isCalling) {
        const Spot* const spot = FindSpot(program_, body->Now, path.Statement, path.Part, held);
        if (!spot) return Place{body->Now, StartOf(body->Now, 0), {}, false};
        return Place{body->Now, spot->Code, {steps.begin(), steps.end()}, true};
    }
    Comparison::Place place;
    if (changed) {
        // A story that is over has no statement.
        const bool isOver = path.Body.size() == text.size();
        place = changed->Behind(steps, isOver ? NONE : path.Statement, isCalling);
    } else if (!steps.empty()) {
        place = {steps.back(), steps.size(), true};
    }
    const auto left = steps.first(place.Steps);
    const bool isInCall = isCalling && !left.empty() && left.size() == steps.size();
    isBack_ |= changed && !steps.empty() && changed->RepeatsCalls(steps.back(), place.Statement);
    Place found{body->Now, StartOf(body->Now, place.Statement), {}, true};
    if (isInCall && path.Statement == left.back()) {
        // The statement goes on behind the call.
        const Spot* const spot = FindSpot(program_, body->Now, place.Statement, path.Part, held);
        if (spot) found.Code = spot->Code;
    } else if (place.IsOver && held == 0) {
        // An answer can have a line of its own, which was read then.
        const bool isSaid = left.size() > 1 && left[left.size() - 2] == left.back();
        const auto answer = choicesByStatement_.find({body->Now, place.Statement});
        const bool isReply = answer != choicesByStatement_.end() && !isSaid;
        found.Code = isReply ? program_.Choices[answer->second].Code : EndOf(body->Now, place.Statement, isInCall);
    }
    const bool isBehindCall = found.Code > 0 && IsCall(program_.Code[found.Code - 1].Op);
    found.IsOwn = SpotAt(program_, found.Code).Held == held && (!isCalling || (isInCall && isBehindCall));
    for (const uint32_t step : left) {
        if (const auto own = changed ? changed->Own(step) : step) found.Steps.push_back(*own);
    }
    return found;
}

uint32_t FormerPlaces::StartOf(uint32_t body, uint32_t statement) const {
    const Spot* const spot = FindSpot(program_, body, statement, 0);
    return (spot ? spot : FindSpot(program_, body, 0, 0))->Code;
}

uint32_t FormerPlaces::EndOf(uint32_t body, uint32_t statement, bool isCall) const {
    const size_t end = body + 1 == program_.Bodies.size() ? program_.Code.size() : program_.Bodies[body + 1].Start;
    uint32_t found = StartOf(body, statement);
    for (uint32_t code = program_.Bodies[body].Start; code < end; ++code) {
        const Op op = program_.Code[code].Op;
        if (!(isCall ? IsCall(op) : op == Op::EndLine) || SpotAt(program_, code).Statement != statement) continue;
        // Elsewhere the line holds half-finished values.
        if (SpotAt(program_, code + 1).Held == 0) found = code + 1;
    }
    return found;
}

std::optional<uint32_t> FormerPlaces::FindChoice(std::string_view name) {
    if (const size_t number = name.rfind(".*"); number != name.npos) {
        const FormerBody* const body = FindBody(name.substr(0, number));
        if (body && body->Statements) {
            uint32_t index = 0;
            std::from_chars(name.data() + number + 2, name.data() + name.size(), index);
            const auto statement = body->Statements->OwnOfChoice(index);
            if (!statement) return {};
            const auto choice = choicesByStatement_.find({body->Now, *statement});
            return choice == choicesByStatement_.end() ? std::nullopt : std::optional(choice->second);
        }
    }
    const auto place = tallies_.find(name);
    const auto choice = place == tallies_.end() ? choices_.end() : choices_.find(place->second);
    return choice == choices_.end() ? std::nullopt : std::optional(choice->second);
}

std::optional<uint32_t> FormerPlaces::FindTally(std::string_view name) {
    if (name.find(".*") != name.npos) {
        const auto choice = FindChoice(name);
        return choice ? std::optional(program_.Choices[*choice].Place) : std::nullopt;
    }
    std::string now(name);
    if (const size_t number = name.rfind(".~"); number != name.npos) {
        const Path path(name);
        const FormerBody* const body = FindBody(path.Body);
        if (body && body->Statements) {
            const auto statement = body->Statements->Own(path.Statement);
            if (!statement) return {};
            now = program_.Bodies[body->Now].Path + "." + std::to_string(*statement) + std::string(name.substr(number));
        }
    }
    const auto tally = tallies_.find(now);
    return tally == tallies_.end() ? std::nullopt : std::optional(tally->second);
}

std::optional<uint32_t> FormerPlaces::FindTarget(std::string_view name) const {
    const auto place = tallies_.find(name);
    if (place == tallies_.end() || place->second >= program_.Places.size()) return {};
    return place->second;
}

}  // namespace ink
