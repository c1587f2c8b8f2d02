/*
 * Converts between WAV files and interleaved samples of 16 bits. ReadWav walks through the chunks,
 * remembers the format and stops at the first "data" chunk, so the format has to come before it.
 * WriteWav puts out a header with just these two chunks. Both copy the structs below byte for
 * byte, which is why their layout must stay that of the file and the machine must be
 * little-endian.
 */
#include "engine/sound/Wav.h"

#include <bit>
#include <cstring>

namespace engine {
namespace {

static_assert(std::endian::native == std::endian::little);

struct Format {
    uint16_t Kind, Channels;
    uint32_t Rate, BytesPerSecond;
    uint16_t BytesPerFrame, Bits;
};
constexpr uint16_t WHOLE_NUMBERS = 1, extensible = 0xFFFE;

struct Chunk {
    char Name[4];
    uint32_t Size;
};

// Bytes that are missing at the end stay zero in the value. As it shortens any text that is not
// empty, the loop in ReadWav comes to an end.
template <class T>
T Take(std::string_view& bytes) {
    T value{};
    std::memcpy(&value, bytes.data(), std::min(bytes.size(), sizeof value));
    bytes.remove_prefix(std::min(bytes.size(), sizeof value));
    return value;
}

template <class T>
void Add(std::string& to, const T& value) {
    to.append(reinterpret_cast<const char*>(&value), sizeof value);
}

}  // namespace

void ReadWav(std::string_view bytes, AudioData& into) {
    bytes.remove_prefix(std::min<size_t>(bytes.size(), 12));
    Format format{};
    while (!bytes.empty()) {
        const auto chunk = Take<Chunk>(bytes);
        const std::string_view name(chunk.Name, 4);
        std::string_view content = bytes.substr(0, chunk.Size);
        // Chunks are padded to an even size: one of 5 bytes takes up 6. The minimum covers a size
        // that reaches past the end of the file.
        bytes.remove_prefix(std::min(bytes.size(), size_t{chunk.Size} + chunk.Size % 2));
        if (name == "fmt ") format = Take<Format>(content);
        if (name != "data") continue;

        // Without a "fmt " chunk before it the format is still all zero, and the check refuses it.
        const size_t sampleSize = format.Bits / 8;
        if ((format.Kind != WHOLE_NUMBERS && format.Kind != extensible) || format.Channels < 1 || format.Channels > 2 ||
            format.Rate < 1000 || format.Rate > 400'000 || sampleSize < 2 || sampleSize > 4) {
            throw AudioError("Cannot read the sound " + into.Name + ": its format is not supported");
        }
        into.Channels = format.Channels;
        into.Rate = static_cast<int>(format.Rate);
        // The divisions drop a frame that is cut off: 10 bytes of 16-bit stereo give 10 / 2 / 2 =
        // 2 frames.
        into.Frames = content.size() / sampleSize / format.Channels;
        into.Samples.resize(into.Frames * format.Channels);
        // Little-endian numbers have their upper 16 bits last. With 24 bits the copy starts at
        // byte 1 and steps by 3, so 01 02 03 becomes 0x0302.
        const char* upperHalf = content.data() + sampleSize - sizeof(int16_t);
        for (auto& sample : into.Samples) {
            std::memcpy(&sample, upperHalf, sizeof sample);
            upperHalf += sampleSize;
        }
        return;
    }
    throw AudioError("Cannot read the sound " + into.Name + ": it has no samples");
}

std::string WriteWav(std::span<const int16_t> samples, int channels, int rate) {
    const uint32_t size = samples.size_bytes();
    const Format format{.Kind = WHOLE_NUMBERS,
                        .Channels = static_cast<uint16_t>(channels),
                        .Rate = static_cast<uint32_t>(rate),
                        .BytesPerSecond = static_cast<uint32_t>(rate * channels * sizeof(int16_t)),
                        .BytesPerFrame = static_cast<uint16_t>(channels * sizeof(int16_t)),
                        .Bits = 16};
    std::string wav;
    // The size counts all that follows it: 4 for "WAVE", two chunk headers of 8, the format's 16
    // and the samples, so 36 + size.
    Add(wav, Chunk{{'R', 'I', 'F', 'F'}, static_cast<uint32_t>(4 + 2 * sizeof(Chunk) + sizeof format + size)});
    wav += "WAVE";
    Add(wav, Chunk{{'f', 'm', 't', ' '}, sizeof format});
    Add(wav, format);
    Add(wav, Chunk{{'d', 'a', 't', 'a'}, size});
    wav.append(reinterpret_cast<const char*>(samples.data()), size);
    return wav;
}

}  // namespace engine
