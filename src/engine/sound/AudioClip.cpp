/*
 * Makes clips from asset files, from bytes in memory or from finished samples, and exports them as
 * WAV. Decoding is left to AudioData and AudioReader; a clip itself holds only a shared pointer to
 * the data, which can therefore outlive it.
 */
#include "engine/sound/AudioClip.h"

#include "engine/core/Files.h"
#include "engine/core/Loop.h"
#include "engine/sound/AudioData.h"
#include "engine/sound/Wav.h"

namespace engine {

std::unique_ptr<AudioClip> AudioClip::Load(const std::string& name) {
    // The order matters: when both files exist, the MP3 is taken.
    for (const char* ending : {".mp3", ".wav"}) {
        const auto path = GetDirectories().Assets / "sounds" / (name + ending);
        if (auto bytes = ReadFile(path)) {
            return std::make_unique<AudioClip>(AudioData::Read(std::move(*bytes), path.string(), AudioStorage::Packed));
        }
    }
    return nullptr;
}

Task<Ref<AudioClip>> AudioClip::Read(std::shared_ptr<const std::string> bytes, std::string name, AudioStorage storage) {
    const auto reading = RunOnPool([bytes, name, storage] { return AudioData::Read(*bytes, name, storage); });
    auto clip = std::make_unique<AudioClip>(co_await reading);
    clip->Name = name;
    co_return Assets::Add(std::move(clip));
}

AudioClip::AudioClip(std::vector<int16_t> samples, int channels, int rate) {
    // 88200 samples in 2 channels are 44100 frames, one second at a rate of 44100. `channels` must
    // not be 0.
    const size_t frames = samples.size() / channels;
    data_ = std::make_shared<AudioData>(
        AudioData{.Channels = channels, .Rate = rate, .Frames = frames, .Samples = std::move(samples)});
}

double AudioClip::Length() const { return static_cast<double>(data_->Frames) / data_->Rate; }

std::string AudioClip::ToWav() const {
    std::vector<int16_t> samples(data_->Frames * data_->Channels);
    // Read fills the buffer before it is cut to the number of samples that really came.
    samples.resize(AudioReader(data_).Read(samples));
    return WriteWav(samples, data_->Channels, data_->Rate);
}

}  // namespace engine
