#pragma once

#include <cstdint>
#include <memory>
#include <stdexcept>
#include <string>
#include <vector>

#include "engine/core/Assets.h"
#include "engine/core/Task.h"

namespace engine {

struct AudioData;

/** The sound cannot be read. The text names it. */
class AudioError : public std::runtime_error {
  public:
    using std::runtime_error::runtime_error;
};

/** Packed keeps long sounds as they are in the file and decodes them while they play; short ones are always decoded. */
enum class AudioStorage { Packed, Decoded };

/** A sound that sources can play: MP3 or WAV. One that is destroyed while it plays is heard to its end. */
class AudioClip : public Asset {
  public:
    /** assets/sounds/NAME.mp3 or .wav. */
    static std::unique_ptr<AudioClip> Load(const std::string& name);
    /** Reads a file's bytes off the main thread. `name` is for errors. */
    static Task<Ref<AudioClip>> Read(std::shared_ptr<const std::string> bytes, std::string name,
                                     AudioStorage storage = AudioStorage::Packed);
    static Task<Ref<AudioClip>> Read(std::string bytes, std::string name, AudioStorage storage = AudioStorage::Packed) {
        return Read(std::make_shared<const std::string>(std::move(bytes)), std::move(name), storage);
    }
    /** From samples in which the channels take turns. */
    AudioClip(std::vector<int16_t> samples, int channels, int rate);
    explicit AudioClip(std::shared_ptr<const AudioData> data) : data_(std::move(data)) {}

    /** In seconds. */
    double Length() const;
    /** The whole of it as a WAV file with 16 bits a sample. */
    std::string ToWav() const;
    const std::shared_ptr<const AudioData>& Data() const { return data_; }

  private:
    std::shared_ptr<const AudioData> data_;
};

}  // namespace engine
