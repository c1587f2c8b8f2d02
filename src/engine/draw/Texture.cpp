#include "engine/draw/Texture.h"

#include <GLES3/gl3.h>

#include <algorithm>
#include <bit>
#include <chrono>

#include "engine/core/Files.h"
#include "engine/core/Loop.h"
#include "engine/core/Time.h"
#include "engine/draw/Display.h"
#include "engine/draw/Renderer.h"

namespace engine {
namespace {

/** Colours with alpha multiplied in blend without dark or bright seams. */
void MultiplyAlpha(std::span<const Color32> from, Color32* into) {
    const auto times = [](uint32_t part, uint32_t alpha) { return uint8_t((part * alpha * 257 + 32896) >> 16); };
    for (const Color32 c : from) *into++ = {times(c.R, c.A), times(c.G, c.A), times(c.B, c.A), c.A};
}

void DivideAlpha(std::span<Color32> pixels) {
    for (Color32& c : pixels) {
        if (c.A == 255 || c.A == 0) continue;
        const auto over = [a = uint32_t(c.A)](uint32_t part) {
            return uint8_t(std::min(255u, (part * 255 + a / 2) / a));
        };
        c = {over(c.R), over(c.G), over(c.B), c.A};
    }
}

/** The time for moving textures to the GPU, which those that are being decoded share. */
class UploadTime {
  public:
    static bool IsLeft() {
        if (frame_ != Time::Frame()) frame_ = Time::Frame(), used_ = {};
        // What begins now may take another one or two.
        return Time::IsStepped() || used_ < std::chrono::milliseconds(3);
    }
    UploadTime() : start_(Clock::now()) {}
    ~UploadTime() { used_ += Clock::now() - start_; }

  private:
    using Clock = std::chrono::steady_clock;
    const Clock::time_point start_;
    static inline int64_t frame_ = -1;
    static inline Clock::duration used_{};
};

}  // namespace

std::unique_ptr<Texture> Texture::Load(const std::string& name) {
    for (const char* extension : {".png", ".jpg", ".webp"}) {
        const auto path = GetDirectories().Assets / "textures" / (name + extension);
        if (const auto file = ReadFile(path)) return std::make_unique<Texture>(Picture::Decode(*file, path.string()));
    }
    return nullptr;
}

Task<Ref<Texture>> Texture::Decode(std::string file, std::string name, TextureOptions options) {
    Task<Picture> decoding = RunOnPool([file = std::move(file), name] {
        Picture picture = Picture::Decode(file, name);
        MultiplyAlpha(picture.Pixels(), picture.Pixels().data());
        return picture;
    });
    Picture picture = co_await std::move(decoding);

    std::unique_ptr<Texture> texture;
    // Pieces of about a quarter of a megabyte.
    const int width = picture.Width(), height = picture.Height(), rows = std::max(1, 65536 / width);
    for (int y = 0; y < height; y += rows) {
        while (!UploadTime::IsLeft()) co_await WaitFrame();
        const UploadTime time;
        if (!texture) texture.reset(new Texture(Unset(), width, height, options));
        texture->Write(0, y, width, std::min(rows, height - y), &picture.At(0, y));
        if (y + rows < height) continue;
        texture->MakeMipmaps();
        picture = {};  // takes its time too
    }
    texture->Name = std::move(name);
    co_return Assets::Add(std::move(texture));
}

Texture::Texture(const Picture& picture, TextureOptions options)
    : Texture(Unset(), picture.Width(), picture.Height(), options) {
    Update(0, 0, picture);
}

Texture::Texture(int width, int height, TextureOptions options, Content content)
    : Texture(Unset(), width, height, options, content) {
    const Renderer::Into into(*this);
    Display::Get()->GetRenderer().Clear({0, 0, 0, 0});
}

Texture::Texture(Unset, int width, int height, TextureOptions options, Content content)
    : width_(width),
      height_(height),
      hasMipmaps_(options.Mipmaps),
      content_(content),
      texture_(GpuName::Kind::Texture) {
    GLint most = 0;
    glGetIntegerv(GL_MAX_TEXTURE_SIZE, &most);
    if (width < 1 || height < 1 || width > most || height > most) {
        throw PictureError("A texture cannot be " + std::to_string(width) + " by " + std::to_string(height) +
                           " pixels large");
    }
    const bool isColor = content == Content::Color;
    const int levels = hasMipmaps_ ? std::bit_width(static_cast<unsigned>(std::max(width, height))) : 1;
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D, texture_);
    glTexStorage2D(GL_TEXTURE_2D, levels, isColor ? GL_RGBA8 : GL_R8, width, height);
    if (!isColor) {
        for (const GLenum part : {GL_TEXTURE_SWIZZLE_G, GL_TEXTURE_SWIZZLE_B, GL_TEXTURE_SWIZZLE_A}) {
            glTexParameteri(GL_TEXTURE_2D, part, GL_RED);
        }
    }
    const bool isSmooth = options.Filter == TextureFilter::Smooth;
    const GLint near = isSmooth ? GL_LINEAR : GL_NEAREST;
    const GLint far = !hasMipmaps_ ? near : isSmooth ? GL_LINEAR_MIPMAP_LINEAR : GL_NEAREST_MIPMAP_NEAREST;
    const GLint wrap = options.Wrap == TextureWrap::Clamp ? GL_CLAMP_TO_EDGE : GL_REPEAT;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, near);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, far);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
}

void Texture::Update(int x, int y, const Picture& picture) {
    if (content_ != Content::Color) throw std::invalid_argument("This texture holds no colours");
    std::vector<Color32> pixels(picture.Pixels().size());
    MultiplyAlpha(picture.Pixels(), pixels.data());
    Write(x, y, picture.Width(), picture.Height(), pixels.data());
    MakeMipmaps();
}

void Texture::Update(int x, int y, int width, int height, std::span<const uint8_t> coverage) {
    if (content_ != Content::Coverage || coverage.size() != size_t(width) * height) {
        throw std::invalid_argument("These are not the bytes for this texture");
    }
    Write(x, y, width, height, coverage.data());
    MakeMipmaps();
}

void Texture::Write(int x, int y, int width, int height, const void* pixels) {
    if (x < 0 || y < 0 || width < 0 || height < 0 || x > width_ - width || y > height_ - height) {
        throw std::invalid_argument("The rectangle reaches beyond the texture");
    }
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D, texture_);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, width, height, content_ == Content::Color ? GL_RGBA : GL_RED,
                    GL_UNSIGNED_BYTE, pixels);
}

void Texture::MakeMipmaps() {
    if (!hasMipmaps_) return;
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D, texture_);
    glGenerateMipmap(GL_TEXTURE_2D);
}

unsigned Texture::Framebuffer() const {
    if (!framebuffer_) {
        framebuffer_ = GpuName(GpuName::Kind::Framebuffer);
        glBindFramebuffer(GL_FRAMEBUFFER, framebuffer_);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture_, 0);
    }
    return framebuffer_;
}

Picture Texture::Read() const {
    Picture picture(width_, height_);
    glBindFramebuffer(GL_FRAMEBUFFER, Framebuffer());
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glReadPixels(0, 0, width_, height_, GL_RGBA, GL_UNSIGNED_BYTE, picture.Pixels().data());
    DivideAlpha(picture.Pixels());
    return picture;
}

}  // namespace engine
