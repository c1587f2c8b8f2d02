#pragma once

#include <cstdint>
#include <cstdlib>
#include <functional>
#include <memory>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>

#include "engine/draw/Color32.h"

namespace engine {

/** Names the picture and says what is wrong with it. */
class PictureError : public std::runtime_error {
  public:
    using std::runtime_error::runtime_error;
};

/** Pixels in memory: the top row first, alpha not multiplied in. On any thread. */
class Picture {
  public:
    /** Says which part of its width and height a picture needs in memory, from 0 to 1, when it was drawn in this size.
     */
    using Needed = std::function<float(int width, int height)>;

    Picture() = default;
    /** The pixels are not set. PictureError when it is too large to be a picture. */
    Picture(int width, int height);
    Picture(int width, int height, Color32 color);

    /**
     * A PNG, JPEG or WebP file, told apart by its content. PictureError when it is none of them, damaged, cut off or
     * too large; `name` is for the message. With `needed`, it comes as small as that, but none except WebP by other
     * parts than a half.
     */
    static Picture Decode(std::string_view file, std::string_view name, const Needed& needed = {});
    /** Half as wide and high, rounded up. */
    Picture Halved() const;
    std::string ToPng() const;

    int Width() const { return width_; }
    int Height() const { return height_; }
    std::span<Color32> Pixels() { return {pixels_.get(), size_t(width_) * height_}; }
    std::span<const Color32> Pixels() const { return {pixels_.get(), size_t(width_) * height_}; }
    /** `y` counts from the top. */
    Color32& At(int x, int y) { return pixels_[size_t(y) * width_ + x]; }
    Color32 At(int x, int y) const { return pixels_[size_t(y) * width_ + x]; }

  private:
    struct Free {
        void operator()(Color32* pixels) const { std::free(pixels); }
    };
    int width_ = 0, height_ = 0;
    std::unique_ptr<Color32[], Free> pixels_;
};

}  // namespace engine
