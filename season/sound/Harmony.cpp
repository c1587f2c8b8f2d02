/*
 * Turns the names of notes and chords into keys, and keys into hertz. PitchClass reads the letter
 * with its sharps and flats and moves `at` past them; Key takes the rest of the text as the
 * octave, ReadChord as the kind of chord. Voicing lays a chord out within one octave.
 */
#include "Harmony.h"

#include <algorithm>
#include <cctype>
#include <cmath>
#include <map>

#include "Desk.h"

double Hertz(double key) { return 440 * std::exp2((key - 69) / 12); }

namespace {

int PitchClass(const std::string& text, size_t& at) {
    // A letter's place in this string is its half tones above c: d is at 2, b at 11.
    static const std::string Names = "c d ef g a b";
    size_t found = Names.find(char(std::tolower(text.at(at))));
    if (text[at] == ' ' || found == std::string::npos) throw Error("not a note: " + text);
    int key = found;
    for (++at; at < text.size() && (text[at] == '#' || text[at] == 'b'); ++at) key += text[at] == '#' ? 1 : -1;
    return (key + 12) % 12;
}

}  // namespace

int Key(const std::string& text) {
    size_t at = 0;
    int key = PitchClass(text, at);
    // For a4 this is 9 + 12 * 5 = 69.
    return key + 12 * (std::stoi(text.substr(at)) + 1);
}

Chord ReadChord(const std::string& text) {
    static const std::map<std::string, std::vector<int>> Kinds{
        {"", {4, 7}},
        {"m", {3, 7}},
        {"6", {4, 7, 9}},
        {"69", {4, 7, 9, 14}},
        {"m6", {3, 7, 9}},
        {"m69", {3, 7, 9, 14}},
        {"maj7", {4, 7, 11}},
        {"maj9", {4, 7, 11, 14}},
        {"m7", {3, 7, 10}},
        {"m9", {3, 7, 10, 14}},
        {"m11", {3, 7, 10, 17}},
        {"7", {4, 7, 10}},
        {"9", {4, 7, 10, 14}},
        {"13", {4, 9, 10, 14}},
        {"7b9", {4, 7, 10, 13}},
        {"7b13", {4, 8, 10, 14}},
        {"9sus", {5, 7, 10, 14}},
        {"m7b5", {3, 6, 10}},
        {"dim7", {3, 6, 9}},
        {"mmaj9", {3, 7, 11, 14}},
        {"add9", {4, 7, 14}},
    };
    size_t at = 0;
    int root = PitchClass(text, at);
    auto kind = Kinds.find(text.substr(at));
    if (kind == Kinds.end()) throw Error("not a chord: " + text);
    return {root, kind->second};
}

std::vector<int> Voicing(const Chord& chord, int low) {
    std::vector<int> keys;
    // With four tones the root is left out, so a chord has three keys or four.
    if (chord.tones.size() < 4) keys.push_back(chord.root);
    for (int tone : chord.tones) keys.push_back(chord.root + tone);
    // The + 12 mends the negative remainder of keys below `low`: with 55, key 9 gives -46 % 12 =
    // -10, then 2, so 57.
    for (int& key : keys) key = low + ((key - low) % 12 + 12) % 12;
    std::sort(keys.begin(), keys.end());
    return keys;
}
