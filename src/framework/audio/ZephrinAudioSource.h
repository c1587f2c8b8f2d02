#pragma once

#include "framework/audio/AudioManager.h"

namespace game {

/** Plays one of the audio manager's files. What stands in the way is logged, and nothing is heard. */
class ZephrinAudioSource : public Component {
  public:
    /** Looked up at the start and, as long as it is not there, with each Play: it may still be on its way. */
    std::string fileId;
    /** The sound belongs to its object, and leaves the scene with it. */
    bool trackObject = false;

    /** Each time that it is done with playing, also when it is switched off without having played. */
    Event<ZephrinAudioSource&> OnAudioFinish;

    /** Says in the log why not. */
    bool CanPlay() const;
    void Play();
    void Stop();

    void OnStart() override;
    void OnEnable() override { PlayOnAwake(); }
    void OnUpdate() override;
    void OnDisable() override { Stop(); }

  private:
    void Initialize();
    void PlayOnAwake();

    std::shared_ptr<IAudioManager> audioManager_;
    std::shared_ptr<AudioFile> audioFile_;
    Ref<AudioSource> audioSource_;
    bool isPlaying_ = false;
    double playTime_ = 0, audioDuration_ = 0;
};
BOOST_DESCRIBE_STRUCT(ZephrinAudioSource, (Component), (fileId, trackObject, Play, Stop))

}  // namespace game
