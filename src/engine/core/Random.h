#pragma once

#include <cstdint>
#include <random>

namespace engine {

/** The game's one source of chance. Main thread. */
class Random {
  public:
    /** The same seed gives the same game. Without one, each start is different. */
    static void Seed(uint64_t seed) { Source().seed(seed); }
    /** Both ends included. */
    static int Between(int least, int most) {
        return std::uniform_int_distribution(least, std::max(least, most))(Source());
    }
    /** From 0 up to, but not including, 1. */
    static double Part() { return std::uniform_real_distribution(0.0, 1.0)(Source()); }

  private:
    static std::mt19937_64& Source() {
        static std::mt19937_64 source{std::random_device()()};
        return source;
    }
};

}  // namespace engine
