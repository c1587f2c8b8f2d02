#pragma once

#include <chrono>
#include <cstdint>

namespace engine {

/**
 * The one clock. It is real, or stepped: then every frame lasts exactly the same time, however long it takes, so that a
 * run is as fast as the processor allows and always gives the same result.
 */
class Time {
  public:
    /** Counts frames since the start. */
    static int64_t Frame();
    /** Seconds since the last frame: game time, which can be slowed down and stopped, and real time. */
    static double Delta();
    static double UnscaledDelta();
    /** Seconds since the start, as of this frame. */
    static double Now();
    static double Real();
    /** Real seconds since this frame began, right now. */
    static double SinceFrame();
    /** The calendar, by the same clock. */
    static std::chrono::system_clock::time_point Date();
    /** For tests: sets the calendar on by so much, or back, until the next Start. */
    static void MoveDate(std::chrono::system_clock::duration by);

    static double Scale();
    static void SetScale(double scale);

    /** Game time between two fixed steps. */
    static constexpr double FixedDelta = 0.02;

    /** Whether the clock is stepped. Then work on the pool takes exactly a frame. */
    static bool IsStepped();

    /** The engine's side. `step` in seconds; 0 is the real clock. */
    static void Start(double step = 0);
    static void Advance();
};

}  // namespace engine
