#include "ink/FormerPlaces.h"

#include <charconv>

#include "ink/Positions.h"

namespace ink {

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
    FormerBody& body = entry->second.emplace(FormerBody{*now, {}, true});
    if (isGone || (isDigest && outline->second != program_.Bodies[*now].Digest)) {
        body.Statements.emplace("", "");
    } else if (isDigest) {
        body.IsChanged = false;
    } else if (outline != outlines_.end()) {
        body.IsChanged = outline->second != program_.Bodies[*now].Outline;
        body.Statements.emplace(outline->second, program_.Bodies[*now].Outline);
    }
    return &*entry->second;
}

// A body that was given another name.
std::optional<uint32_t> FormerPlaces::FindAlike(std::string_view outline) const {
    std::optional<uint32_t> best;
    float most = 0.5;
    for (uint32_t i = 0; i < program_.Bodies.size(); ++i) {
        const float likeness = Likeness(outline, program_.Bodies[i].Outline);
        if (likeness <= most) continue;
        most = likeness;
        best = i;
    }
    return best;
}

std::optional<FormerPlaces::Place> FormerPlaces::FindPlace(std::string_view text, uint32_t held, bool isAhead,
                                                           std::string_view line) {
    const Path path(text);
    const FormerBody* const body = FindBody(path.Body);
    if (!body) return {};
    Comparison::Place place{path.Statement, true, true};
    if (body->Statements) {
        const Path last(line);
        std::optional<Comparison::Place> behind;
        if (last.Body == path.Body && path.Part == 0) {
            behind = body->Statements->FindBehind(last.Statement, path.Statement);
        }
        place = behind ? *behind : body->Statements->Find(path.Statement, path.Part > 0, isAhead && path.Part == 0);
    }
    Place found{body->Now, 0, place.IsOwn};
    if (place.IsOver && program_.Bodies[body->Now].IsFunction) {
        const bool isLast = body->Now + 1 == program_.Bodies.size();
        found.Code = isLast ? static_cast<uint32_t>(program_.Code.size()) : program_.Bodies[body->Now + 1].Start;
        --found.Code;
        return found;
    }
    if (place.IsOwn && !place.IsUnchanged && path.Part > 0 && (held == 0 || held == NONE)) {
        // A choice that was taken goes on behind what its offer has said.
        const auto choice = choicesByStatement_.find({body->Now, place.Statement});
        if (choice != choicesByStatement_.end()) {
            found.Code = program_.Choices[choice->second].Code;
            return found;
        }
    }
    const Spot* spot =
        FindSpot(program_, body->Now, place.Statement, place.IsOwn ? path.Part : 0, place.IsOwn ? held : 0);
    if (!spot) {
        found.IsOwn = false;
        spot = FindSpot(program_, body->Now, place.Statement, 0);
    }
    if (!spot) spot = FindSpot(program_, body->Now, 0, 0);
    found.Code = spot->Code;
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

void FormerPlaces::Reorient(std::string_view previous, std::string_view at, FlowState& flow) const {
    const Path line(previous), next(at);
    Frame& frame = flow.Stack.Frames.back();
    if (line.Body != next.Body || program_.Bodies[frame.Body].Path != line.Body) return;
    const std::string text = Tidied(flow.Text);
    // Before an answer is given, the story runs through all answers, so the given one lies at or before `previous`.
    const bool isAnswered = next.Part != 0 || next.Statement < line.Statement;
    if (!isAnswered) {
        const auto now = FindLine(program_, frame.Body, text, line.Statement);
        if (!now) return;
        const size_t end = program_.Code.size();
        for (uint32_t code = program_.Bodies[frame.Body].Start; code < end; ++code) {
            if (program_.Code[code].Op != Op::EndLine || SpotAt(program_, code).Statement != *now) continue;
            frame.Code = code + 1;
            return;
        }
        return;
    }
    // An answer was given: finds the question's line, and the answer that is as far from the last one as it was.
    const auto question = FindLine(program_, frame.Body, text, next.Statement);
    if (!question) return;
    uint32_t last = NONE;
    for (uint32_t i = 0; i < program_.Choices.size(); ++i) {
        const ChoicePoint& choice = program_.Choices[i];
        if (program_.Places[choice.Place].Body != frame.Body || choice.Statement <= *question) continue;
        if (last == NONE || choice.Previous == last) last = i;
    }
    for (uint32_t i = last; i != NONE; i = program_.Choices[i].Previous) {
        const ChoicePoint& choice = program_.Choices[i];
        // An answer that says nothing itself has been left already.
        const uint32_t fromLast = program_.Choices[last].Statement - choice.Statement;
        const uint32_t wasFromLast = line.Statement - next.Statement;
        if (next.Part == 0 ? fromLast < wasFromLast : fromLast != wasFromLast) continue;
        frame.Code = choice.Code;
        return;
    }
}

}  // namespace ink
