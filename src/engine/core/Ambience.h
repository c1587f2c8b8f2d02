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
    /** This clock's seconds, for motions without a beginning. They pass slower and slower before the rest. */
    static double Now();
    /** Seconds that pass in this frame, often none, for a loop of `length` that is at `at`. */
    static double Pass(double at, double length);
    /** Real seconds that pass in this frame, for signs that the game is at work: as if somebody were always there. */
    static double PassAtWork();
    /** Whether nothing has happened for a while: then no new particles and the like are made. */
    static bool Rests();

    /** Whether moving things get new values in this frame. What is finished now and then is best shown with them. */
    static bool IsStep();

    /** To be called when the player touches anything. */
    static void Touch();
    /** To be called when something happens by itself: a window opens, somebody speaks. */
    static void Stir();

    /** The engine's side. */
    enum class Cost { None, Picture, PictureByProcessor };
    static void SetCost(Cost cost);
    static void Advance();
};

}  // namespace engine
