#pragma once

#include "engine/core/Event.h"
#include "engine/scene/Template.h"
#include "engine/sound/AudioClip.h"
#include "engine/sound/AudioMixer.h"

namespace engine {

struct Voice;

/**
 * Plays one clip at a time. Volume, group and loop may change while it plays; a new clip is heard from the next Play.
 *
 * Whether it plays and when it ends follows game time and the clip's length, also where nothing can be heard. It stops
 * when it is switched off.
 */
class AudioSource : public Component {
  public:
    Ref<AudioClip> Clip;
    /** None is full volume. */
    Ref<AudioGroup> Group;
    /** From 0 to 1. */
    float Volume = 1;
    bool Loop = false;
    /** Each time that it is switched on. */
    bool PlayOnEnable = false;

    /** From the beginning, also when it plays already. */
    void Play();
    void Stop();
    void Pause();
    /** Goes on where Pause stopped it. */
    void Resume();
    bool IsPlaying() const { return isPlaying_ && !pausedAt_; }
    /** Seconds since the clip's beginning. */
    double Position() const;

    /** The clip came to its end. Not after Stop, and never while it loops. */
    Event<AudioSource&> Ended;

    void OnEnable() override;
    void OnLateUpdate() override;
    void OnDisable() override;
    void OnPause(bool paused) override;

  private:
    void UpdateVoice();

    std::shared_ptr<Voice> voice_;
    bool isPlaying_ = false;
    double length_ = 0;
    /** Game time at which this round of the clip began. */
    double startedAt_ = 0;
    std::optional<double> pausedAt_;
};
BOOST_DESCRIBE_STRUCT(AudioSource, (Component), (Clip, Group, Volume, Loop, PlayOnEnable, Play, Stop, Pause, Resume))

}  // namespace engine
