#include "content/settings/SettingsServices.h"

#include "engine/device/Device.h"
#include "engine/sound/AudioMixer.h"
#include "engine/ui/Label.h"

namespace game {

REGISTER_COMPONENT(AudioVolumeServiceInitializer)
REGISTER_COMPONENT(VibrationsServiceInitializer)

namespace {

constexpr float MIN_MIXER_VOLUME_VALUE = -80;
constexpr auto MUSIC_VOLUME_PARAMETER = "MusicVolume", SOUNDS_VOLUME_PARAMETER = "SoundsVolume";

}  // namespace

void AudioVolumeService::SetMusicVolume(float volume) {
    AudioMixer::Set(MUSIC_VOLUME_PARAMETER, volume <= MinVolumeValue() ? MIN_MIXER_VOLUME_VALUE : volume);
}
void AudioVolumeService::SetSoundsVolume(float volume) {
    AudioMixer::Set(SOUNDS_VOLUME_PARAMETER, volume <= MinVolumeValue() ? MIN_MIXER_VOLUME_VALUE : volume);
}

void VibrationsService::Vibrate() {
    if (areVibrationsEnabled_) engine::Vibrate();
}

void ApplySettings(SettingsModel& settings, Connections& connections) {
    connections += settings.MusicVolume.SubscribeAndInvoke(
        [](double volume) { Locator::Get<IAudioVolumeService>()->SetMusicVolume(static_cast<float>(volume)); });
    connections += settings.SoundsVolume.SubscribeAndInvoke(
        [](double volume) { Locator::Get<IAudioVolumeService>()->SetSoundsVolume(static_cast<float>(volume)); });
    connections += settings.VibrationsOn.SubscribeAndInvoke(
        [](bool isOn) { Locator::Get<IVibrationsService>()->ToggleVibrations(isOn); });
    connections += settings.TextAnimationOn.SubscribeAndInvoke([](bool isOn) { Label::SetEffects(isOn); });
}

}  // namespace game
