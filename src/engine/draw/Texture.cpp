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
#include "engine/draw/TextureChanges.h"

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
    struct Decoded {
        engine::Picture Picture;
        InkMap Ink;
    };
    Task<Decoded> decoding = RunOnPool([file = std::move(file), name] {
        Picture picture = Picture::Decode(file, name);
        MultiplyAlpha(picture.Pixels(), picture.Pixels().data());
        InkMap ink(picture);
        return Decoded{std::move(picture), std::move(ink)};
    });
    auto [picture, ink] = co_await std::move(decoding);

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
    texture->ink_ = std::move(ink);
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
    ++textureChanges;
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

void Texture::AddDepth() {
    glBindFramebuffer(GL_FRAMEBUFFER, Framebuffer());
    if (depth_) return;
    depth_ = GpuName(GpuName::Kind::Renderbuffer);
    glBindRenderbuffer(GL_RENDERBUFFER, depth_);
    glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH_COMPONENT16, width_, height_);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, depth_);
}

void Texture::DropDepth() {
    if (!depth_) return;
    glBindFramebuffer(GL_FRAMEBUFFER, Framebuffer());
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, 0);
    depth_ = {};
}

Picture Texture::Read() const {
    Picture picture(width_, height_);
    glBindFramebuffer(GL_FRAMEBUFFER, Framebuffer());
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glReadPixels(0, 0, width_, height_, GL_RGBA, GL_UNSIGNED_BYTE, picture.Pixels().data());
    DivideAlpha(picture.Pixels());
    return picture;
}

Texture::InkMap::InkMap(const Picture& picture)
    : Columns((picture.Width() + Square - 1) / Square),
      Rows((picture.Height() + Square - 1) / Square),
      Squares(size_t(Columns) * Rows),
      Solid(Squares.size()) {
    for (int y = 0; y < picture.Height(); ++y) {
        const std::span<const Color32> line = picture.Pixels().subspan(size_t(y) * picture.Width(), picture.Width());
        const size_t first = size_t(y / Square) * Columns;
        for (int column = 0; column < Columns; ++column) {
            if (Squares[first + column]) continue;
            const int start = column * Square, count = std::min(Square, picture.Width() - start);
            uint8_t most = 0;
            for (const Color32 pixel : line.subspan(start, count)) most |= pixel.A;
            if (most) Squares[first + column] = true;
        }
    }
    // Smooth filtering and smaller copies mix in what lies around.
    constexpr int reach = 2;
    const auto isSolid = [&](int left, int top) {
        if (left < reach || top < reach) return false;
        if (left + Square + reach > picture.Width() || top + Square + reach > picture.Height()) return false;
        for (int y = top - reach; y < top + Square + reach; ++y) {
            const auto line = picture.Pixels().subspan(size_t(y) * picture.Width() + left - reach, Square + 2 * reach);
            if (std::any_of(line.begin(), line.end(), [](Color32 pixel) { return pixel.A < 255; })) return false;
        }
        return true;
    };
    for (size_t i = 0; i < Squares.size(); ++i) {
        const int column = static_cast<int>(i) % Columns, row = static_cast<int>(i) / Columns;
        Solid[i] = Squares[i] && isSolid(column * Square, row * Square);
    }
}

bool Texture::IsSolidIn(const Rect& part) const {
    if (ink_.Solid.empty()) return false;
    const Vec2 squares = Vec2(width_, height_) / InkMap::Square;
    // What is cut along the squares' edges belongs to one side, however it was rounded.
    constexpr float rounding = 0.01f;
    const auto first = [](float least) { return std::max(0, static_cast<int>(std::floor(least + rounding))); };
    const auto end = [](float most) { return static_cast<int>(std::ceil(most - rounding)); };
    const int right = end(part.Max.X * squares.X), bottom = end(part.Max.Y * squares.Y);
    if (right > ink_.Columns || bottom > ink_.Rows) return false;
    for (int y = first(part.Min.Y * squares.Y); y < bottom; ++y) {
        for (int x = first(part.Min.X * squares.X); x < right; ++x) {
            if (!ink_.Solid[size_t(y) * ink_.Columns + x]) return false;
        }
    }
    return true;
}

Rect Texture::SeenIn(const Rect& part) const {
    if (ink_.Squares.empty()) return part;
    const Vec2 squares = Vec2(width_, height_) / InkMap::Square;
    // Smooth filtering reaches a pixel farther.
    constexpr float reach = 1.0f / InkMap::Square;
    const auto first = [&](float least) { return std::max(0, static_cast<int>(std::floor(least - reach))); };
    const auto end = [&](float most, int count) { return std::min(count, static_cast<int>(std::ceil(most + reach))); };
    const int left = first(part.Min.X * squares.X), right = end(part.Max.X * squares.X, ink_.Columns);
    const int top = first(part.Min.Y * squares.Y), bottom = end(part.Max.Y * squares.Y, ink_.Rows);
    int least = right, most = left, highest = bottom, lowest = top;
    for (int y = top; y < bottom; ++y) {
        const auto row = ink_.Squares.begin() + size_t(y) * ink_.Columns;
        for (int x = left; x < right; ++x) {
            if (!row[x]) continue;
            least = std::min(least, x), most = std::max(most, x + 1);
            highest = std::min(highest, y), lowest = y + 1;
        }
    }
    if (least >= most) return {part.Min, part.Min};
    const auto place = [&](int x, int y, float farther) {
        return Vec2(static_cast<float>(x) + farther, static_cast<float>(y) + farther) / squares;
    };
    return part.Intersection({place(least, highest, -reach), place(most, lowest, reach)});
}

}  // namespace engine
