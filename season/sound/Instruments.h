#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "Desk.h"

struct Note {
    double start, length, hertz, loudness;
    uint32_t seed;
};

// The samples of one note, asked for one after the other.
using Voice = std::function<std::array<double, 2>(double time)>;

struct Instrument {
    double release;  // how long it sounds on after the note's end
    std::function<Voice(const Note&)> play;
    bool drum = false;  // has one pitch only
};

// Throws Error for a name that no instrument has.
const Instrument& FindInstrument(const std::string& name);
void Play(Desk& desk, const Instrument& instrument, const Note& note, const Place& place);
