#include "engine/draw/Picture.h"

#include <png.h>
#include <webp/decode.h>

#include <algorithm>
#include <new>

#include "engine/draw/Jpeg.h"

namespace engine {
namespace {

/** More than any phone's GPU takes; what claims to be larger is damaged or malicious. */
constexpr int LARGEST_SIDE = 16384;
constexpr size_t MOST_PIXELS = size_t(8192) * 4096;

Picture DecodePng(std::string_view file) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_memory(&image, file.data(), file.size())) throw PictureError(image.message);
    image.format = PNG_FORMAT_RGBA;
    try {
        Picture picture(static_cast<int>(std::min(image.width, 1u << 30)),
                        static_cast<int>(std::min(image.height, 1u << 30)));
        if (!png_image_finish_read(&image, nullptr, picture.Pixels().data(), 0, nullptr)) {
            throw PictureError(image.message);
        }
        return picture;
    } catch (...) {
        png_image_free(&image);
        throw;
    }
}

Picture DecodeWebp(std::string_view file) {
    const auto* const data = reinterpret_cast<const uint8_t*>(file.data());
    int width = 0, height = 0;
    if (!WebPGetInfo(data, file.size(), &width, &height)) throw PictureError("damaged header");
    Picture picture(width, height);
    auto* const pixels = reinterpret_cast<uint8_t*>(picture.Pixels().data());
    if (!WebPDecodeRGBAInto(data, file.size(), pixels, picture.Pixels().size_bytes(), width * 4)) {
        throw PictureError("damaged or cut off");
    }
    return picture;
}

}  // namespace

Picture::Picture(int width, int height) : width_(width), height_(height) {
    if (width < 1 || height < 1 || width > LARGEST_SIDE || height > LARGEST_SIDE || Pixels().size() > MOST_PIXELS) {
        throw PictureError(std::to_string(width) + " by " + std::to_string(height) + " pixels is no usable size");
    }
    // Memory that nobody writes to costs nothing, so a file that lies about its size does no harm.
    pixels_.reset(static_cast<Color32*>(std::malloc(Pixels().size_bytes())));
    if (!pixels_) throw std::bad_alloc();
}

Picture::Picture(int width, int height, Color32 color) : Picture(width, height) {
    std::fill(Pixels().begin(), Pixels().end(), color);
}

Picture Picture::Decode(std::string_view file, std::string_view name) {
    try {
        if (file.starts_with("\x89PNG")) return DecodePng(file);
        if (file.starts_with("\xFF\xD8")) return DecodeJpeg(file);
        if (file.starts_with("RIFF") && file.substr(0, 12).ends_with("WEBP")) return DecodeWebp(file);
        throw PictureError("neither PNG nor JPEG nor WebP");
    } catch (const PictureError& error) {
        throw PictureError("Cannot use the picture " + std::string(name) + ": " + error.what());
    }
}

std::string Picture::ToPng() const {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = static_cast<png_uint_32>(width_);
    image.height = static_cast<png_uint_32>(height_);
    image.format = PNG_FORMAT_RGBA;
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
