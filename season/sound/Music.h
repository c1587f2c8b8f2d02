#pragma once

#include <map>
#include <string>
#include <utility>
#include <vector>

#include "Harmony.h"
#include "Instruments.h"
#include "Score.h"

// A piece of music. synth.cpp tells how it is written.
class Music {
  public:
    // `at` is the line of the score that is being read, and later the one that is being played.
    explicit Music(int& at) : at_(at) {}

    // Takes one line of the score. False when it is none of music's.
    bool Read(const Words& words, const std::string& line);
    bool IsEmpty() const { return order_.empty(); }
    // Plays everything and returns how long it is, without what still rings at the end.
    double Play(Desk& desk);

  private:
    struct Player {
        const Instrument* instrument;
        bool bass;  // plays single notes below the chord
        Place place;
        int low;  // the lowest key of its chords
    };
    struct Line {
        std::string player, notes;
        int at;
    };
    struct Section {
        std::vector<std::vector<Chord>> bars;
        std::vector<Line> lines;
    };

    const Section& Find(const std::string& name) const;
    double Time(int step) const;
    void PlayNotes(Desk& desk, const Player& player, const std::string& line, int step);
    void PlaySteps(Desk& desk, const Player& player, const std::string& line, int step, const Section& section,
                   const Section& next);
    std::vector<int> Keys(const Player& player, char sign, const Chord& chord, const Chord& after) const;
    void Strike(Desk& desk, const Player& player, int from, int steps, int key, double loudness);

    int& at_;
    int orderAt_ = 0;
    double beat_ = 0.75, swing_ = 0.5;
    int beats_ = 4;
    std::map<std::string, Player> players_;
    std::map<std::string, Section> sections_;
    Section* section_ = nullptr;  // the one that is being read
    Words order_;
    Chance chance_{17};
    uint32_t seed_ = 0;
};
