#include "framework/audio/ZephrinAudioSource.h"

#include "engine/core/Time.h"
#include "framework/Debug.h"

namespace game {

REGISTER_COMPONENT(ZephrinAudioSource)

static constexpr auto AUDIO_LOG_CHANNEL = "ZephrinAudio";

void ZephrinAudioSource::Initialize() {
    if (audioFile_) return;
    audioManager_ = Locator::Get<IAudioManager>();
    try {
        audioFile_ = audioManager_->GetAudioFile(fileId);
    } catch (const std::exception& e) {
        Debug::LogException("Failed to initialize Audio File", AUDIO_LOG_CHANNEL, e, &Object());
    }
}

void ZephrinAudioSource::OnStart() {
    Initialize();
    PlayOnAwake();
}

void ZephrinAudioSource::PlayOnAwake() {
    if (audioFile_ && audioFile_->PlayOnAwake) Play();
}

bool ZephrinAudioSource::CanPlay() const {
    if (!audioFile_) {
        Debug::LogError("Null audio file", AUDIO_LOG_CHANNEL, &Object());
        return false;
    }
    const char* const problem = !audioFile_->Clip      ? "Null audio clip"
                                : isPlaying_           ? "Audio is already playing"
                                : audioFile_->Disabled ? "You are trying to play a disabled audio"
                                                       : nullptr;
    if (problem) Debug::LogWarning(problem, AUDIO_LOG_CHANNEL, &Object());
    return !problem;
}

void ZephrinAudioSource::Play() {
    Initialize();
    if (!CanPlay()) return;
    try {
        audioSource_ = audioManager_->GetAudioSource();
    } catch (const std::exception& e) {
        Debug::LogException("Failed to initialize audio source", AUDIO_LOG_CHANNEL, e, &Object());
    }
    if (!audioSource_) {
        Debug::LogError("Audio manager failed to return an audio source", AUDIO_LOG_CHANNEL, &Object());
        return;
    }
    isPlaying_ = true;
    audioSource_->Group = audioFile_->Mixer;
    audioSource_->Clip = audioFile_->Clip;
    audioSource_->Volume = audioFile_->Volume;
    audioSource_->Loop = audioFile_->Loop;
    if (trackObject) audioSource_->Object().SetParent(&Object());
    playTime_ = Time::Now();
    audioDuration_ = audioFile_->Clip->Length();
    audioSource_->Play();
}

void ZephrinAudioSource::OnUpdate() {
    if (isPlaying_ && !audioFile_->Loop && Time::Now() - playTime_ >= audioDuration_) Stop();
}

void ZephrinAudioSource::Stop() {
    isPlaying_ = false;
    if (const Ref<AudioSource> source = std::exchange(audioSource_, {})) {
        source->Stop();
        try {
            audioManager_->ReturnAudioSource(source);
        } catch (const std::exception& e) {
            Debug::LogException("Failed to return audio source", AUDIO_LOG_CHANNEL, e, &Object());
        }
    }
    OnAudioFinish.Notify(*this);
}

}  // namespace game
