#pragma once

#include <atomic>
#include <memory>

namespace engine {

struct AudioData;

/** A sound that is being heard, until its end or until nobody holds it any more. Changes take effect within a moment.
 */
struct Voice {
    const std::shared_ptr<const AudioData> Data;
    std::atomic<float> Gain = 1;
    std::atomic<bool> Loop = false;
    std::atomic<bool> Paused = false;
};

/**
 * The speakers. A thread of its own does all that has to do with them, from the first sound on, so that nobody ever
 * waits. Without speakers everything else works as well, in silence. Main thread.
 */
class AudioOutput {
  public:
    static void Play(std::shared_ptr<Voice> voice);
    /** For the time that the application spends in the background. */
    static void SetPaused(bool paused);
    /** Off ends all that is heard and gives the speakers back; for runs that nobody listens to. */
    static void SetOn(bool on);
};

}  // namespace engine
