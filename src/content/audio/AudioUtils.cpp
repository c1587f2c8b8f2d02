/*
 * Loads sounds by their TRN and plays music, with the audio manager as the store of what was
 * loaded. PlayMusic asks GetAudioFileFromManager, which falls back to LoadAudioFile when the
 * manager has no entry or one without a clip. LoadAudioFile joins the config, its clip and its
 * mixer group into one AudioFile. At the start the initializer loads the sound config, preloads
 * the button sound and registers the config.
 */
#include "content/audio/AudioUtils.h"

#include "content/data/ContentModule.h"
#include "content/data/DataManager.h"
#include "content/records/AudioConfig.h"
#include "engine/core/AtMost.h"

namespace game {

REGISTER_COMPONENT(AudioTRNConfigInitializer)

static constexpr auto CHANNEL = "AudioSystem";

Task<std::shared_ptr<AudioFile>> AudioUtils::LoadAudioFile(std::string audioConfigTRN, CancellationToken token) {
    const auto config = Locator::Get<IDataManager>()->GetByTRN<AudioConfig>(audioConfigTRN);
    if (!config) throw std::runtime_error("There is no sound " + audioConfigTRN);
    const auto assets = Locator::Get<IAssetManager>();
    constexpr auto WITHOUT_FALLBACK = LoadAssetFlags::TryToLoad | LoadAssetFlags::Safe | LoadAssetFlags::LazyLoad;
    const Ref<AudioClip> loaded = co_await assets->GetAsset<AudioClip>(config->ClipTRN, token, WITHOUT_FALLBACK);
    // Null means cancelled, and PlayMusic checks for it. A missing config or mixer group throws
    // instead.
    if (token.IsCancelled()) co_return nullptr;
    // When loading gave nothing, whatever the cache holds for the same TRN is used. That may be
    // nothing as well, so callers have to check the clip.
    const auto clip = loaded ? loaded : assets->GetLoadedAssetFromCache<AudioClip>(config->ClipTRN);
    const auto mixer = Assets::Find<AudioGroup>(config->MixerId);
    if (!mixer) throw std::runtime_error("There is no audio mixer group " + config->MixerId);

    const auto file = std::make_shared<AudioFile>();
    file->Clip = clip;
    file->Mixer = mixer;
    file->Volume = config->Volume;
    file->PlayOnAwake = config->IsPlayOnAwake;
    file->Loop = config->IsLoopEnabled;
    const auto manager = Locator::Get<IAudioManager>();
    // An entry whose clip was unloaded is of no use to anybody.
    manager->ClenupAudioClips();
    // The stand-in for a sound that failed is not kept, so that the sound is tried again.
    if (loaded) manager->TryAddAudioFile(audioConfigTRN, file);
    co_return file;
}

Task<std::shared_ptr<AudioFile>> AudioUtils::GetAudioFileFromManager(std::string audioTRN, CancellationToken token) {
    try {
        const auto file = Locator::Get<IAudioManager>()->GetAudioFile(audioTRN);
        // An entry can outlive its clip. It is then loaded again like a sound that was never
        // there.
        if (file->Clip) co_return file;
        Debug::Log("Audio File was loaded with an empty clip. TRN : " + audioTRN, CHANNEL);
    } catch (const std::runtime_error&) {
        Debug::Log("Could not find audio file from audio manager. TRN: '" + audioTRN + "'", CHANNEL);
    }
    Debug::Log("Start lazy load of audio TRN: '" + audioTRN + "'", CHANNEL);
    // Outside the try block, so that an error from loading reaches the caller and is not taken for
    // a missing entry.
    co_return co_await LoadAudioFile(audioTRN, token);
}

Task<> AudioUtils::PlayMusic(std::string audioTRN, CancellationToken token) {
    const auto file = co_await GetAudioFileFromManager(audioTRN, token);
    // Checked before the audio source is touched, so that music already playing there is not
    // disturbed by a sound that failed or came too late.
    if (!file || !file->Clip || token.IsCancelled()) co_return;
    const Ref<AudioSource> source = Locator::Get<IAudioManager>()->GetAudioSource();
    source->Group = file->Mixer;
    source->Clip = file->Clip;
    source->Loop = file->Loop;
    source->Volume = file->Volume;
    source->Play();
}

// Unlike PlayMusic, this logs errors and does not pass them on, so a missing sound cannot fail the
// start. The loaded file is not returned: LoadAudioFile leaves it with the manager.
Task<> AudioUtils::Preload(std::string audioConfigTRN, CancellationToken token) {
    try {
        co_await LoadAudioFile(audioConfigTRN, token);
    } catch (const std::exception& error) {
        Debug::LogException("The game goes on without the sound " + audioConfigTRN, CHANNEL, error);
    }
}

Task<> AudioTRNConfigInitializer::Init(CancellationToken token) {
    LogLifeCycle(*this, "Init");
    const auto loading = LoadDataFile<AudioTRNConfig, "AudioTrnConfigFilePath">(token);
    // Waits for the end without taking the result, so that a failure can be asked for below and
    // replaced by an empty config.
    co_await loading.End();
    if (token.IsCancelled()) co_return;
    // One can play without sounds.
    const auto config = std::make_shared<AudioTRNConfig>(loading.Failed() ? AudioTRNConfig() : *loading.Result());
    // On a device that has to download it, the first taps may be silent.
    co_await AtMost(1, AudioUtils::Preload(config->GenericButtonTapSfxTRN, token), token);
    // Registered after the wait for the button sound, so whoever finds the config comes after that
    // attempt. A start that was cancelled meanwhile registers nothing.
    if (!token.IsCancelled()) Locator::Register(config);
}

void AudioTRNConfigInitializer::Shutdown() {
    LogLifeCycle(*this, "Shutdown");
    Locator::Unregister<AudioTRNConfig>();
}

}  // namespace game
