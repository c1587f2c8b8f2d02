#include "ui/game/common/ScreenSound.h"

#include "content/audio/AudioUtils.h"
#include "content/records/AudioConfig.h"
#include "engine/scene/SceneObject.h"

namespace game {

REGISTER_COMPONENT(ScreenSound)

namespace {

Task<> PlayOnce(std::string audioTRN) {
    const auto file = co_await AudioUtils::GetAudioFileFromManager(audioTRN);
    if (!file || !file->Clip) co_return;
    const auto manager = Locator::Get<IAudioManager>();
    const Ref<AudioSource> source = manager->GetAudioSource();
    if (!source) co_return;
    source->Group = file->Mixer;
    source->Clip = file->Clip;
    source->Volume = file->Volume;
    source->Loop = false;
    source->Play();
    co_await WaitUntil([source] { return !source || !source->IsPlaying(); });
    if (source) manager->ReturnAudioSource(source);
}

}  // namespace

void ScreenSound::Play() {
    if (!audio.empty()) return Play(audio);
    // Buttons are also pressed before there are sounds.
    if (const auto sounds = Locator::Find<AudioTRNConfig>()) Play(sounds->GenericButtonTapSfxTRN);
}

void ScreenSound::Play(const std::string& audioTRN) {
    if (!audioTRN.empty()) PlayOnce(audioTRN).Forget();
}

}  // namespace game
