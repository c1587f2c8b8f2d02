#pragma once

#include <optional>
#include <span>
#include <vector>

#include "engine/sound/AudioClip.h"
#include "engine/sound/Mp3.h"

namespace engine {

/** What a sound consists of. Never changes, so that any thread may read it. */
struct AudioData {
    std::string Name;
    int Channels = 1, Rate = 44100;
    /** One sample of every channel each. */
    size_t Frames = 0;
    /** Either of these. */
    std::vector<int16_t> Samples;
    std::string Packed;

    /** From a file's bytes. AudioError when they are neither MP3 nor WAV. */
    static std::shared_ptr<const AudioData> Read(std::string bytes, std::string name, AudioStorage storage);
};

/** Goes through a sound's samples. */
class AudioReader {
  public:
    explicit AudioReader(std::shared_ptr<const AudioData> data);

    /** Answers how many samples there were for `into`: fewer only at the end. AudioError when they are damaged. */
    size_t Read(std::span<int16_t> into);
    void Rewind();

  private:
    const std::shared_ptr<const AudioData> data_;
    size_t position_ = 0;
    std::optional<Mp3> mp3_;
};

}  // namespace engine
