#pragma once

#include <chrono>
#include <memory>

namespace engine {

/**
 * What other parts of the engine do in a frame. The whole of it: Input; Interaction; what other threads posted; start
 * hooks; fixed steps; update hooks; Motion; waits; late update hooks; Layout; Drawing; destruction; a scene that was
 * asked for. In a scene's first frame there is also Layout before the waits.
 */
enum class FramePhase { Input, Interaction, Motion, Layout, Drawing, Count };

/** A static object in the part's .cpp registers `step` for every frame. */
struct FrameStep {
    FrameStep(FramePhase phase, void (*step)());
};

/** The running engine; there is one at a time, on the main thread. */
class Engine {
  public:
    /** `clockStep` in seconds; 0 for the real clock. */
    explicit Engine(double clockStep = 0);
    /** Raises the quit hooks and destroys everything. */
    ~Engine();
    Engine(const Engine&) = delete;

    void RunFrame();
    /** Until the next frame is due: goes on with what other threads have ready, so that nothing waits for a frame. */
    void RestUntil(std::chrono::steady_clock::time_point nextFrame);

    static void Quit();
    static bool IsQuitting();
    /** The application goes to the background or comes back. Before it goes, everything is done that must finish. */
    static void SetPaused(bool paused);

  private:
    struct Parts;
    std::unique_ptr<Parts> parts_;
};

}  // namespace engine
