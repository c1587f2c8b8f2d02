/*
 * Decodes PNG, JPEG and WebP into pixels, halves pictures and writes PNGs. Decode chooses by the
 * first bytes of the file and adds the picture's name to errors. The PNG and WebP decoders create
 * the Picture from the size in the header, so its constructor refuses a bad size before there is
 * any memory for it. WebP is scaled while it is decoded; the others are decoded whole and halved
 * afterwards.
 */
#include "engine/draw/Picture.h"

#include <png.h>
#include <webp/decode.h>

#include <algorithm>
#include <cmath>
#include <new>

#include "engine/draw/Jpeg.h"

namespace engine {
namespace {

/** More than any phone's GPU takes; what claims to be larger is damaged or malicious. */
constexpr int LARGEST_SIDE = 16384;
// That is 128 MiB at 4 bytes a pixel. 8192 by 4096 just fits, while 8192 by 8192 does not, though
// its sides are allowed.
constexpr size_t MOST_PIXELS = size_t(8192) * 4096;

Picture DecodePng(std::string_view file) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_memory(&image, file.data(), file.size())) throw PictureError(image.message);
    image.format = PNG_FORMAT_RGBA;
    try {
        // The header's sizes are unsigned. Cut to 2^30 they stay positive as int, and still fail
        // the constructor's check.
        Picture picture(static_cast<int>(std::min(image.width, 1u << 30)),
                        static_cast<int>(std::min(image.height, 1u << 30)));
        if (!png_image_finish_read(&image, nullptr, picture.Pixels().data(), 0, nullptr)) {
            throw PictureError(image.message);
        }
        return picture;
    } catch (...) {
        // When the constructor of Picture throws, libpng still holds its reading state, which
        // nothing else would release.
        png_image_free(&image);
        throw;
    }
}

Picture DecodeWebp(std::string_view file, const Picture::Needed& needed) {
    const auto* const data = reinterpret_cast<const uint8_t*>(file.data());
    WebPDecoderConfig config;
    if (!WebPInitDecoderConfig(&config) || WebPGetFeatures(data, file.size(), &config.input) != VP8_STATUS_OK) {
        throw PictureError("damaged header");
    }
    int width = config.input.width, height = config.input.height;
    const float part = needed ? needed(width, height) : 1;
    if (part < 1) {
        // Rounded up, and at least 1: 0.3 of 101 gives 31, and a part of 0 gives 1.
        const auto length = [part](int whole) { return std::max(1, static_cast<int>(std::ceil(whole * part))); };
        config.options.use_scaling = true;
        config.options.scaled_width = width = length(width);
        config.options.scaled_height = height = length(height);
    }
    Picture picture(width, height);
    config.output.colorspace = MODE_RGBA;
    // libwebp writes straight into the picture's pixels, so there is no buffer of its own to copy
    // or free.
    config.output.is_external_memory = true;
    config.output.u.RGBA = {reinterpret_cast<uint8_t*>(picture.Pixels().data()), width * 4,
                            picture.Pixels().size_bytes()};
    if (WebPDecode(data, file.size(), &config) != VP8_STATUS_OK) throw PictureError("damaged or cut off");
    return picture;
}

}  // namespace

Picture::Picture(int width, int height) : width_(width), height_(height) {
    // The sides are tested first, so a negative one does not get into the product. There is no
    // memory yet; Pixels() is used for its length alone.
    if (width < 1 || height < 1 || width > LARGEST_SIDE || height > LARGEST_SIDE || Pixels().size() > MOST_PIXELS) {
        throw PictureError(std::to_string(width) + " by " + std::to_string(height) + " pixels is no usable size");
    }
    // Memory that nobody writes to costs nothing, so a file that lies about its size does no harm.
    pixels_.reset(static_cast<Color32*>(std::malloc(Pixels().size_bytes())));
    if (pixels_) return;
    // As `new` does it.
    if (const std::new_handler handler = std::get_new_handler()) handler();
    throw std::bad_alloc();
}

Picture::Picture(int width, int height, Color32 color) : Picture(width, height) {
    std::fill(Pixels().begin(), Pixels().end(), color);
}

Picture Picture::Decode(std::string_view file, std::string_view name, const Needed& needed) {
    // Halves once at most: where a quarter is needed, the picture still comes at a half, and above
    // 0.5 it stays whole.
    const auto reduce = [&](Picture whole) {
        return needed && needed(whole.Width(), whole.Height()) <= 0.5f ? whole.Halved() : std::move(whole);
    };
    try {
        if (file.starts_with("\x89PNG")) return reduce(DecodePng(file));
        if (file.starts_with("\xFF\xD8")) return reduce(DecodeJpeg(file));
        // Other formats begin with RIFF too, so bytes 8 to 11 decide. A shorter file gives a
        // shorter piece and no match.
        if (file.starts_with("RIFF") && file.substr(0, 12).ends_with("WEBP")) return DecodeWebp(file, needed);
        throw PictureError("neither PNG nor JPEG nor WebP");
    } catch (const PictureError& error) {
        throw PictureError("Cannot use the picture " + std::string(name) + ": " + error.what());
    }
}

Picture Picture::Halved() const {
    Picture half((width_ + 1) / 2, (height_ + 1) / 2);
    for (int y = 0; y < half.height_; ++y) {
        // With an odd height the last row is paired with itself: of 5 rows, y = 2 takes row 4
        // twice.
        const Color32* const rows[] = {&pixels_[size_t(2 * y) * width_],
                                       &pixels_[size_t(std::min(2 * y + 1, height_ - 1)) * width_]};
        for (int x = 0; x < half.width_; ++x) {
            const int right = std::min(2 * x + 1, width_ - 1);
            uint32_t r = 0, g = 0, b = 0, a = 0;
            for (const Color32 c : {rows[0][2 * x], rows[0][right], rows[1][2 * x], rows[1][right]}) {
                // Weighted by alpha: one opaque pixel with red 255 and three transparent ones give
                // r = 65025 and a = 255, so red stays 255 and alpha becomes 64.
                r += c.R * c.A, g += c.G * c.A, b += c.B * c.A, a += c.A;
            }
            // What is transparent has no say in the colour.
            const auto mean = [a](uint32_t sum) { return static_cast<uint8_t>(a ? (sum + a / 2) / a : 0); };
            half.At(x, y) = {mean(r), mean(g), mean(b), static_cast<uint8_t>((a + 2) / 4)};
        }
    }
    return half;
}

std::string Picture::ToPng() const {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = static_cast<png_uint_32>(width_);
    image.height = static_cast<png_uint_32>(height_);
    image.format = PNG_FORMAT_RGBA;
    // Before the write this is the room there is; the write sets it to the bytes used.
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
    std::string file(size, '\0');
    if (!png_image_write_to_memory(&image, file.data(), &size, 0, pixels_.get(), 0, nullptr)) {
        throw PictureError(std::string("Cannot write a PNG: ") + image.message);
    }
    file.resize(size);
    file.shrink_to_fit();  // that was room for the worst case
    return file;
}

}  // namespace engine
