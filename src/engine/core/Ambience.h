#pragma once

namespace engine {

/**
 * The clock of what moves by itself and without end: breathing, rays, lamps. All of it takes new values in the same
 * frames, and the picture stands still between them. There are fewer of those while nobody touches anything, fewest
 * where the processor draws. When nothing has happened for a while, such things come to rest where they begin anew.
 * With a stepped clock, every frame counts.
 */
class Ambience {
  public:
    /** Seconds, for what has no beginning. They pass slower and slower before the rest. */
    static double Now();
    /** Seconds that pass in this frame, often none, for a loop of `length` that is at `at`. */
    static double Pass(double at, double length);
    /** Real seconds, for what shows that the game is at work: always as if somebody were there. */
    static double PassAtWork();
    /** Nothing has happened for a while: what is born again and again is not any more. */
    static bool Rests();

    /** Whether this frame's picture is new anyway: what is finished now and then is best shown in it. */
    static bool IsStep();

    /** Somebody is there. */
    static void Touch();
    /** Something happens by itself: a window opens, somebody speaks. */
    static void Stir();

    /** The engine's side. */
    enum class Cost { None, Picture, PictureByProcessor };
    static void SetCost(Cost cost);
    static void Advance();
};

}  // namespace engine
