#include "framework/audio/AudioManager.h"

namespace game {

REGISTER_COMPONENT(AudioManagerInitializer)

Ref<AudioSource> CreatorAudioRetriever::GetAudio() { return SceneObject::Create("AudioSource")->Add<AudioSource>(); }
void CreatorAudioRetriever::ReturnAudio(Ref<AudioSource> audioSource) { audioSource->Object().Destroy(); }

std::shared_ptr<AudioFile> AudioManager::GetAudioFile(const std::string& id) const {
    const auto found = audioFiles_.find(id);
    if (found == audioFiles_.end()) throw std::runtime_error("Invalid key " + id);
    return found->second;
}

void AudioManager::ReturnAudioSource(Ref<AudioSource> audioSource) {
    if (!audioSource) throw std::runtime_error("Could not return a null audio source");
    retriever_->ReturnAudio(audioSource);
}

bool AudioManager::TryAddAudioFile(const std::string& id, std::shared_ptr<AudioFile> audioFile) {
    return audioFiles_.emplace(id, std::move(audioFile)).second;
}
void AudioManager::AddAudioFile(const std::string& id, std::shared_ptr<AudioFile> audioFile) {
    if (TryAddAudioFile(id, std::move(audioFile))) return;
    throw std::runtime_error("Database already contains an audio file with id " + id);
}

void AudioManager::RemoveAudioFile(const std::string& id) {
    if (!TryRemoveAudioFile(id)) throw std::runtime_error("Invalid key " + id);
}

void AudioManager::ClenupAudioClips() {
    std::erase_if(audioFiles_, [](const auto& entry) { return !entry.second->Clip; });
}

}  // namespace game
