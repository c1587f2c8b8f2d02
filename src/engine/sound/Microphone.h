#pragma once

#include "engine/sound/AudioClip.h"

namespace engine {

/** Records the system's default microphone: one channel, 44100 samples a second. */
class Microphone {
  public:
    /** Keeps the last ten seconds. False, with an error in the log, when there is no microphone or it is refused. */
    static bool Start();
    static bool IsRecording();
    /** Ten seconds, what came first at the beginning, silence where nothing was recorded. None without a Start. */
    static Ref<AudioClip> Stop();
};

}  // namespace engine
