#pragma once

#include <mpg123.h>

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>

namespace engine {

/** Decodes an MP3 from memory, which must outlive this. AudioError with the name, here and below, for what is none. */
class Mp3 {
  public:
    Mp3(std::string_view bytes, std::string name);

    int Channels() const { return channels_; }
    int Rate() const { return rate_; }
    /** Goes through all of the file to count what it holds; each frame is one sample of every channel. */
    size_t CountFrames();

    /** Answers how many samples there were for `into`: fewer only at the end. */
    size_t Read(std::span<int16_t> into);
    void Rewind();

  private:
    [[noreturn]] void Fail() const;

    struct Input {
        std::string_view Bytes;
        size_t Position = 0;
    };
    const std::string name_;
    const std::unique_ptr<Input> input_;
    std::unique_ptr<mpg123_handle, void (*)(mpg123_handle*)> decoder_;
    int channels_ = 0, rate_ = 0;
};

}  // namespace engine
