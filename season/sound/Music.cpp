/*
 * Reads a score's lines of music and plays them on the Desk. Read only gathers parts, sections and
 * the order; Play then walks the order and counts in steps, four to a beat, which Time turns into
 * seconds. PlayNotes and PlaySteps turn a line into strikes, and Strike makes each a Note. at_ is
 * the caller's number and is set before each section and line, so that an error while playing is
 * reported at the right line. Tempo, beats and swing count only in Play, so their last values hold
 * for the whole piece.
 */
#include "Music.h"

#include <algorithm>

namespace {

// The first key of this pitch from `low` upwards.
int From(int low, int pitch) { return low + ((pitch - low) % 12 + 12) % 12; }

}  // namespace

bool Music::Read(const Words& words, const std::string& line) {
    const std::string& first = words[0];
    if (first == "tempo") {
        beat_ = 60 / std::stod(words.at(1));
    } else if (first == "beats") {
        beats_ = std::stoi(words.at(1));
    } else if (first == "swing") {
        swing_ = std::stod(words.at(1)) / 100;
    } else if (first == "part") {
        Settings settings(words, 3);
        // Get has to come first: were it skipped for the instrument bass, End would throw at a
        // bass= that is given.
        bool bass = settings.Get("bass", 0) != 0 || words.at(2) == "bass";
        players_[words[1]] = {&FindInstrument(words[2]), bass, settings.At(), int(settings.Get("low", 55))};
        settings.End();
    } else if (first == "order") {
        order_.assign(words.begin() + 1, words.end());
        orderAt_ = at_;
    } else if (first == "section") {
        // A map does not move its entries, so the pointer stays good when more sections come.
        // Naming a section again adds to it.
        section_ = &sections_[words.at(1)];
    } else if (first == "chords" && section_) {
        for (size_t i = 1; i < words.size(); ++i) {
            section_->bars.emplace_back();
            for (const std::string& chord : Split(words[i], ',')) section_->bars.back().push_back(ReadChord(chord));
        }
    } else if (players_.contains(first) && section_) {
        section_->lines.push_back({first, line.substr(line.find(first) + first.size()), at_});
    } else {
        return false;
    }
    return true;
}

const Music::Section& Music::Find(const std::string& name) const {
    auto section = sections_.find(name);
    if (section == sections_.end()) throw Error("there is no section " + name);
    if (section->second.bars.empty()) throw Error("the section " + name + " has no chords");
    return section->second;
}

double Music::Play(Desk& desk) {
    int step = 0;
    for (size_t i = 0; i < order_.size(); ++i) {
        at_ = orderAt_;
        const Section& section = Find(order_[i]);
        // After the last section comes the first again, since the piece loops.
        const Section& next = Find(order_[(i + 1) % order_.size()]);
        for (const auto& [name, line, at] : section.lines) {
            at_ = at;
            const Player& player = players_.at(name);
            if (line.find('/') != std::string::npos)
                PlayNotes(desk, player, line, step);
            else
                PlaySteps(desk, player, line, step, section, next);
        }
        step += int(section.bars.size()) * beats_ * 4;
    }
    return Time(step);
}

double Music::Time(int step) const {
    double part = (step % 4) / 4.0;
    // swing_ is where the second half of the beat begins: at 0.58, steps 0 to 3 fall on 0, 0.29,
    // 0.58 and 0.79 of it.
    double swung = part < 0.5 ? part * 2 * swing_ : swing_ + (part - 0.5) * 2 * (1 - swing_);
    return (step / 4 + swung) * beat_;
}

void Music::PlayNotes(Desk& desk, const Player& player, const std::string& line, int step) {
    for (const std::string& word : Split(line)) {
        if (word == "|") continue;
        size_t slash = word.find('/');
        if (slash == std::string::npos) throw Error("a note without a length: " + word);
        int steps = std::stoi(word.substr(slash + 1));
        if (word[0] != '-') Strike(desk, player, step, steps, Key(word.substr(0, slash)), step % 8 ? 0.62 : 0.75);
        step += steps;
    }
}

void Music::PlaySteps(Desk& desk, const Player& player, const std::string& line, int step, const Section& section,
                      const Section& next) {
    std::vector<std::string> patterns;
    for (std::string pattern : Split(line, '|')) {
        std::erase(pattern, ' ');
        if (int(pattern.size()) != beats_ * 4)
            throw Error("a bar has " + std::to_string(beats_ * 4) + " steps: " + pattern);
        patterns.push_back(pattern);
    }
    for (size_t bar = 0; bar < section.bars.size(); ++bar) {
        const std::string& pattern = patterns[bar % patterns.size()];
        const std::vector<Chord>& chords = section.bars[bar];
        const Chord& after = bar + 1 < section.bars.size() ? section.bars[bar + 1][0] : next.bars[0][0];
        for (size_t i = 0; i < pattern.size(); ++i, ++step) {
            if (pattern[i] == '.' || pattern[i] == '-') continue;
            // A hold ends with its bar at the latest; a - at the start of the next bar is passed
            // over like silence. In x--. the end is 3, so the chord lasts 3 steps.
            size_t end = std::min(pattern.find_first_not_of('-', i + 1), pattern.size());
            double loudness = pattern[i] == 'o' ? 0.35 : i % 8 == 0 ? 0.78 : 0.62;
            // Several chords share a bar evenly: with 16 steps and two chords, steps 0 to 7 take
            // the first.
            for (int key : Keys(player, pattern[i], chords[i * chords.size() / pattern.size()], after))
                Strike(desk, player, step, int(end - i), key, loudness);
        }
    }
}

std::vector<int> Music::Keys(const Player& player, char sign, const Chord& chord, const Chord& after) const {
    std::vector<int> keys = Voicing(chord, player.low);
    if (sign == 'x' || sign == 'o') {
        if (player.instrument->drum) keys.resize(1);
        return keys;
    }
    if (sign == '<') return {From(player.low, after.root) - 1};
    int index = sign - '1', count = int(keys.size());
    if (index < 0 || index > 8) throw Error(std::string("not a step: ") + sign);
    if (player.bass) return {From(player.low, chord.root) + chord.Degree(index + 1)};
    // Past the last note it goes on an octave higher: with four notes, 6 is index 5, the second
    // note plus 12.
    return {keys[index % count] + 12 * (index / count)};
}

// Nobody plays like a clock: a little late, a little louder or softer.
void Music::Strike(Desk& desk, const Player& player, int from, int steps, int key, double loudness) {
    // From 0 to 8 milliseconds late, never early.
    double start = Time(from) + 0.004 * (1 + chance_.Next());
    loudness = std::clamp(loudness * (1 + 0.1 * chance_.Next()), 0.0, 1.0);
    // The end is taken from the grid, so a late start shortens the note and does not push its end
    // back. A new seed for each note keeps their noise from being alike.
    Note note{start, Time(from + steps) - start - 0.01, Hertz(key), loudness, ++seed_};
    ::Play(desk, *player.instrument, note, player.place);
}
