#pragma once

#include "framework/audio/AudioManager.h"
#include "framework/services/ServiceModule.h"

namespace game {

/** Sounds by the TRN of their AudioConfig. */
struct AudioUtils {
    /** Loads it and hands it to the audio manager. None when it was cancelled. Fails for an unknown mixer id. */
    static Task<std::shared_ptr<AudioFile>> LoadAudioFile(std::string audioConfigTRN, CancellationToken token = {});
    /** Loads it only when it is not there, or was unloaded meanwhile. */
    static Task<std::shared_ptr<AudioFile>> GetAudioFileFromManager(std::string audioTRN, CancellationToken token = {});
    /** Loads the sound ahead of time. One that cannot be had is logged, and not heard. */
    static Task<> Preload(std::string audioConfigTRN, CancellationToken token);
    /** Plays as long as the scene is there. The task ends when the music has begun. */
    static Task<> PlayMusic(std::string audioTRN, CancellationToken token);
};

/** Which sounds serve which purpose; the one that answers every tap is ready before anything can be tapped. */
class AudioTRNConfigInitializer : public Component, public IInitializableAsync, public IShutdowneable {
  public:
    Task<> Init(CancellationToken token) override;
    void Shutdown() override;
};

}  // namespace game
