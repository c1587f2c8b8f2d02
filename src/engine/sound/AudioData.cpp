/*
 * Decides how a sound is kept and hides the difference from those who read it. Bytes become either
 * decoded samples or a packed MP3, and AudioReader then copies the former or decodes the latter as
 * it goes. Each reader has its own position, so several can go through one sound at once.
 */
#include "engine/sound/AudioData.h"

#include <algorithm>

#include "engine/sound/Wav.h"

namespace engine {
namespace {

// A few seconds are always decoded; what would fill the memory never is.
constexpr size_t SHORT_SAMPLES = 500'000, mostSamples = 50'000'000;

void ReadMp3(std::string bytes, AudioData& into, AudioStorage storage) {
    Mp3 mp3(bytes, into.Name);
    into.Channels = mp3.Channels();
    into.Rate = mp3.Rate();
    into.Frames = mp3.CountFrames();
    const size_t count = into.Frames * into.Channels;
    // In stereo at 44100, 5 seconds are 441,000 samples and get decoded, while 6 seconds are
    // 529,200 and stay packed unless Decoded is asked for.
    if (count > (storage == AudioStorage::Decoded ? mostSamples : SHORT_SAMPLES)) {
        into.Packed = std::move(bytes);
        return;
    }
    into.Samples.resize(count);
    // The count was only a forecast; samples and frames are both corrected to what was decoded.
    into.Samples.resize(mp3.Read(into.Samples));
    into.Frames = into.Samples.size() / into.Channels;
}

}  // namespace

std::shared_ptr<const AudioData> AudioData::Read(std::string bytes, std::string name, AudioStorage storage) {
    const auto data = std::make_shared<AudioData>();
    data->Name = std::move(name);
    // Whatever does not start with RIFF is tried as MP3.
    bytes.starts_with("RIFF") ? ReadWav(bytes, *data) : ReadMp3(std::move(bytes), *data, storage);
    if (data->Frames == 0) throw AudioError("Cannot read the sound " + data->Name + ": it is empty");
    return data;
}

AudioReader::AudioReader(std::shared_ptr<const AudioData> data) : data_(std::move(data)) {
    if (!data_->Packed.empty()) mp3_.emplace(data_->Packed, data_->Name);
}

size_t AudioReader::Read(std::span<int16_t> into) {
    if (mp3_) return mp3_->Read(into);
    const size_t count = std::min(into.size(), data_->Samples.size() - position_);
    std::copy_n(data_->Samples.begin() + position_, count, into.begin());
    position_ += count;
    return count;
}

void AudioReader::Rewind() {
    if (mp3_) mp3_->Rewind();
    position_ = 0;
}

}  // namespace engine
