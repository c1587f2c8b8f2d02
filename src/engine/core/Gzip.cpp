#include "engine/core/Gzip.h"

#include <zlib.h>

#include "engine/core/Files.h"

namespace engine {
namespace {

/** zlib's "windowBits": the largest window, and a header for files. */
constexpr int FORM = 15 + 16;
/** A small file can hold gigabytes of nothing. What the game packs never comes near this. */
constexpr size_t MOST_BYTES = 1 << 24;

/** Moves all bytes through the stream. False when it stops before their end. */
bool Run(z_stream& stream, int (*step)(z_stream*, int), std::string_view from, std::string& into) {
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(from.data()));
    stream.avail_in = static_cast<uInt>(from.size());
    int state = Z_OK;
    while (state == Z_OK && into.size() <= MOST_BYTES) {
        const size_t size = into.size();
        into.resize(size + std::max<size_t>(from.size(), 16384));
        stream.next_out = reinterpret_cast<Bytef*>(into.data() + size);
        stream.avail_out = static_cast<uInt>(into.size() - size);
        state = step(&stream, Z_FINISH);
        into.resize(into.size() - stream.avail_out);
        // All output was used: there is more.
        if (state == Z_BUF_ERROR && stream.avail_out == 0) state = Z_OK;
    }
    return state == Z_STREAM_END && stream.avail_in == 0;
}

}  // namespace

std::string Gzip(std::string_view bytes) {
    if (bytes.size() > MOST_BYTES) throw FileError("This is too large to be unpacked again");
    z_stream stream{};
    std::string packed;
    if (deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, FORM, 8, Z_DEFAULT_STRATEGY) != Z_OK)
        throw std::bad_alloc();
    Run(stream, deflate, bytes, packed);
    deflateEnd(&stream);
    return packed;
}

std::string Gunzip(std::string_view packed) {
    z_stream stream{};
    std::string bytes;
    if (inflateInit2(&stream, FORM) != Z_OK) throw std::bad_alloc();
    const bool isWhole = Run(stream, inflate, packed, bytes);
    inflateEnd(&stream);
    if (!isWhole) throw FileError("The packed file is damaged");
    return bytes;
}

}  // namespace engine
