/*
 * Holds the sample rate, repeatable noise and a filter that gives low, band and high at once. A
 * Filter is tuned first and then fed once per sample; tuning it again keeps its state, so its
 * pitch can glide.
 */
#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <numbers>

constexpr int Rate = 44100;
constexpr double Turn = 2 * std::numbers::pi;

// The same numbers on every machine.
class Chance {
  public:
    // Zero would stay zero in Next for ever; the + 1 keeps seed 0 away from it.
    explicit Chance(uint32_t seed) : state_(seed * 2654435761u + 1) {}
    double Next() {  // from -1 to 1
        state_ ^= state_ << 13;
        state_ ^= state_ >> 17;
        state_ ^= state_ << 5;
        return state_ / 2147483648.0 - 1;
    }

  private:
    uint32_t state_;
};

// A filter with two poles whose pitch may move.
class Filter {
  public:
    void Tune(double hertz, double width) {
        // tan runs to infinity at half of Rate, so the pitch stops at 0.45 of it.
        double g = std::tan(std::numbers::pi * std::min(hertz, Rate * 0.45) / Rate);
        k_ = width;
        a1_ = 1 / (1 + g * (g + k_));
        a2_ = g * a1_;
        a3_ = g * a2_;
    }
    void Feed(double in) {
        double v3 = in - s2_, v1 = a1_ * s1_ + a2_ * v3, v2 = s2_ + a2_ * s1_ + a3_ * v3;
        s1_ = 2 * v1 - s1_;
        s2_ = 2 * v2 - s2_;
        // k_ * v1 keeps the peak of the band at 1 whatever the width.
        low = v2, band = k_ * v1, high = in - k_ * v1 - v2;
    }
    double low = 0, band = 0, high = 0;

  private:
    double k_ = 1, a1_ = 0, a2_ = 0, a3_ = 0, s1_ = 0, s2_ = 0;
};
