#include "content/SettingsServices.h"

#include "engine/device/Device.h"
#include "engine/sound/AudioMixer.h"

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

}  // namespace game
