/*
 * Decodes MP3 bytes in memory to samples of 16 bits by giving mpg123 a reader of its own. The
 * constructor opens the stream, learns its rate and channels and then fixes them; Read goes on
 * from wherever the last call ended, and Rewind starts again. The decoder holds a pointer to the
 * Input, which is declared first and therefore outlives it. Each failed step ends in Fail, which
 * throws.
 */
#include "engine/sound/Mp3.h"

#include <algorithm>

#include "engine/sound/AudioClip.h"

namespace engine {

Mp3::Mp3(std::string_view bytes, std::string name)
    : name_(std::move(name)), input_(new Input{bytes}), decoder_(mpg123_new(nullptr, nullptr), &mpg123_delete) {
    if (!decoder_) throw std::bad_alloc();
    const auto read = [](void* handle, void* into, size_t size) -> ssize_t {
        auto& input = *static_cast<Input*>(handle);
        // At the end of the bytes this copies 0, which mpg123 takes as the end. A position beyond
        // the end would make copy throw, so the seek below refuses it.
        const size_t count = input.Bytes.copy(static_cast<char*>(into), size, input.Position);
        input.Position += count;
        return count;
    };
    const auto seek = [](void* handle, off_t offset, int origin) -> off_t {
        auto& input = *static_cast<Input*>(handle);
        const size_t base = origin == SEEK_SET ? 0 : origin == SEEK_CUR ? input.Position : input.Bytes.size();
        const off_t position = static_cast<off_t>(base) + offset;
        if (position < 0 || position > static_cast<off_t>(input.Bytes.size())) return -1;
        return input.Position = position;
    };
    mpg123_handle* const decoder = decoder_.get();
    long rate = 0;
    int encoding = 0;
    // All formats are cleared first and then only 16 bits allowed, at any rate (0) and with one or
    // two channels, as the callers read int16_t.
    if (mpg123_param(decoder, MPG123_ADD_FLAGS, MPG123_QUIET, 0) != MPG123_OK ||
        mpg123_format_none(decoder) != MPG123_OK ||
        mpg123_format2(decoder, 0, MPG123_MONO | MPG123_STEREO, MPG123_ENC_SIGNED_16) != MPG123_OK ||
        mpg123_replace_reader_handle(decoder, read, seek, nullptr) != MPG123_OK ||
        mpg123_open_handle(decoder, input_.get()) != MPG123_OK ||
        mpg123_getformat(decoder, &rate, &channels_, &encoding) != MPG123_OK) {
        Fail();
    }
    rate_ = static_cast<int>(rate);
    // Refuses a change of the format later in the file, which the buffers would play at the wrong speed.
    mpg123_format_none(decoder);
    if (mpg123_format2(decoder, rate, channels_, encoding) != MPG123_OK) Fail();
}

size_t Mp3::CountFrames() {
    if (mpg123_scan(decoder_.get()) != MPG123_OK) Fail();
    const off_t count = mpg123_length(decoder_.get());
    if (count <= 0) Fail();
    return count;
}

size_t Mp3::Read(std::span<int16_t> into) {
    size_t done = 0;
    const int result = mpg123_read(decoder_.get(), into.data(), into.size_bytes(), &done);
    // The last read may bring samples together with MPG123_DONE, so that is no failure.
    if (result != MPG123_OK && result != MPG123_DONE) Fail();
    return done / sizeof(int16_t);
}

void Mp3::Rewind() {
    if (mpg123_seek(decoder_.get(), 0, SEEK_SET) < 0) Fail();
}

void Mp3::Fail() const { throw AudioError("Cannot read the sound " + name_ + ": " + mpg123_strerror(decoder_.get())); }

}  // namespace engine
