#pragma once

#include <ctime>

namespace game {

inline double Clock(clockid_t id) {
    timespec time{};
    clock_gettime(id, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

/** A moment by the clock, and in seconds of the processor: this thread's and those of all. */
struct Moment {
    double Passed = Clock(CLOCK_MONOTONIC), Main = Clock(CLOCK_THREAD_CPUTIME_ID),
           All = Clock(CLOCK_PROCESS_CPUTIME_ID);
};

}  // namespace game
