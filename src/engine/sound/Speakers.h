#pragma once

#include <AL/alc.h>

#include <memory>
#include <vector>

namespace engine {

struct Voice;
class Playback;

/** The sound device. Made, used and destroyed on one thread. */
class Speakers {
  public:
    /** std::runtime_error when there is none. */
    Speakers();
    ~Speakers();
    Speakers(const Speakers&) = delete;

    void Add(std::shared_ptr<Voice> voice);
    /** Several times a second: takes over what the voices say, and reads on. */
    void Update();
    bool AreSilent() const { return playing_.empty(); }
    void SetPaused(bool paused);

  private:
    ALCdevice* device_;
    ALCcontext* context_;
    std::vector<std::unique_ptr<Playback>> playing_;
    bool paused_ = false;
};

}  // namespace engine
