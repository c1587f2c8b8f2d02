#pragma once

#include <string>
#include <vector>

// Keys count half tones; 69 is the a above middle c, "a4".
double Hertz(double key);
int Key(const std::string& note);

struct Chord {
    int root;
    std::vector<int> tones;  // half tones above the root: third, fifth, seventh and so on

    int Degree(int degree) const {
        auto tone = [&](size_t i, int otherwise) { return i < tones.size() ? tones[i] : otherwise; };
        switch (degree) {
            case 3:
                return tone(0, 4);
            case 5:
                return tone(1, 7);
            case 6:
                return 9;
            case 7:
                return tone(2, 10);
            case 8:
                return 12;
            case 9:
                return 14;
            default:
                return 0;
        }
    }
};

// Such as F#m7b5.
Chord ReadChord(const std::string& text);

// The chord's notes in the octave above `low`. So each goes to the nearest note of the next chord.
std::vector<int> Voicing(const Chord& chord, int low);
