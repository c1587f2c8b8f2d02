#pragma once

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>
#include <stdexcept>
#include <vector>

#include "Signal.h"

struct Error : std::runtime_error {
    using runtime_error::runtime_error;
};

using Sound = std::vector<std::array<double, 2>>;  // left and right

// Where something sounds: how loud, from -1 left to 1 right, and how much of it the room throws back.
struct Place {
    double volume = 0.7, pan = 0, room = 0.2;
};

// Everything that sounds, and what of it goes into the room.
class Desk {
  public:
    // Adds `count` samples from a time on. `next` is asked for each, with the seconds since the first.
    template <class Next>
    void Add(double time, int count, const Place& place, Next next) {
        size_t start = std::max(0.0, time) * Rate;
        if (start + count > dry.size()) dry.resize(start + count), wet.resize(start + count);
        double angle = (place.pan + 1) * std::numbers::pi / 4;
        double left = place.volume * std::cos(angle) * std::numbers::sqrt2;
        double right = place.volume * std::sin(angle) * std::numbers::sqrt2;
        for (int i = 0; i < count; ++i) {
            std::array<double, 2> both = next(double(i) / Rate);
            both[0] *= left, both[1] *= right;
            dry[start + i][0] += both[0], dry[start + i][1] += both[1];
            wet[start + i] += (both[0] + both[1]) * place.room;
        }
    }

    Sound dry;
    std::vector<double> wet;
};
