#pragma once

#include <map>

#include "engine/sound/AudioSource.h"
#include "framework/Game.h"
#include "framework/services/ServiceModule.h"

namespace game {

/** A sound, and how it is to be played. */
struct AudioFile {
    /** None once it was unloaded. */
    Ref<AudioClip> Clip;
    Ref<AudioGroup> Mixer;
    float Volume = 1;
    /** As soon as a ZephrinAudioSource that holds it starts or is switched on again. */
    bool PlayOnAwake = false;
    bool Loop = false;
    /** Nobody may play it. */
    bool Disabled = false;
};

/** Where audio sources come from, and go when they are no longer needed. */
class IAudioSourceRetriever {
  public:
    virtual ~IAudioSourceRetriever() = default;
    virtual Ref<AudioSource> GetAudio() = 0;
    virtual void ReturnAudio(Ref<AudioSource> audioSource) = 0;
};

/** Each source is a new object of the active scene. */
class CreatorAudioRetriever : public IAudioSourceRetriever {
  public:
    Ref<AudioSource> GetAudio() override;
    void ReturnAudio(Ref<AudioSource> audioSource) override;
};

/** The loaded sounds by id, and sources to play them on. What cannot be done throws std::runtime_error. */
class IAudioManager {
  public:
    virtual ~IAudioManager() = default;
    virtual std::shared_ptr<AudioFile> GetAudioFile(const std::string& id) const = 0;
    virtual Ref<AudioSource> GetAudioSource() = 0;
    virtual void ReturnAudioSource(Ref<AudioSource> audioSource) = 0;
    virtual void AddAudioFile(const std::string& id, std::shared_ptr<AudioFile> audioFile) = 0;
    /** False when the id is taken; then the old file stays. */
    virtual bool TryAddAudioFile(const std::string& id, std::shared_ptr<AudioFile> audioFile) = 0;
    /** Forgets the files whose clips were unloaded. */
    virtual void ClenupAudioClips() = 0;
    virtual void RemoveAudioFile(const std::string& id) = 0;
    virtual bool TryRemoveAudioFile(const std::string& id) = 0;
};

class AudioManager : public IAudioManager {
  public:
    explicit AudioManager(std::shared_ptr<IAudioSourceRetriever> retriever = std::make_shared<CreatorAudioRetriever>())
        : retriever_(std::move(retriever)) {}

    std::shared_ptr<AudioFile> GetAudioFile(const std::string& id) const override;
    Ref<AudioSource> GetAudioSource() override { return retriever_->GetAudio(); }
    void ReturnAudioSource(Ref<AudioSource> audioSource) override;
    void AddAudioFile(const std::string& id, std::shared_ptr<AudioFile> audioFile) override;
    bool TryAddAudioFile(const std::string& id, std::shared_ptr<AudioFile> audioFile) override;
    void ClenupAudioClips() override;
    void RemoveAudioFile(const std::string& id) override;
    bool TryRemoveAudioFile(const std::string& id) override { return audioFiles_.erase(id) > 0; }

  private:
    std::map<std::string, std::shared_ptr<AudioFile>> audioFiles_;
    const std::shared_ptr<IAudioSourceRetriever> retriever_;
};

using AudioManagerInitializer = ServiceModule<IAudioManager, AudioManager>;

}  // namespace game
