/*
 * Brings pictures into GPU memory, as colours with multiplied alpha, as compressed blocks or as
 * the coverage of letters. A picture is decoded no larger than its use and the screen call for,
 * its alpha is multiplied, and then it is uploaded, on a pool thread where the GPU can be reached
 * from there. A texture kept smaller than it was drawn remembers its source, and Complete replaces
 * its memory when the screen outgrows it. The private constructor only reserves memory, so whoever
 * calls it must fill it before use.
 */
#include "engine/draw/Texture.h"

#include <GLES3/gl3.h>

#include <algorithm>
#include <bit>

#include "engine/core/Loop.h"
#include "engine/core/Screen.h"
#include "engine/draw/Display.h"
#include "engine/draw/Etc2.h"
#include "engine/draw/GpuAccess.h"
#include "engine/draw/HeadStart.h"
#include "engine/draw/Material.h"
#include "engine/draw/Renderer.h"

namespace engine {
namespace {

/** Browsers cannot give one byte to all four parts of a colour: there, two are kept for each pixel of a letter. */
constexpr bool HAS_SWIZZLE =
#ifdef __EMSCRIPTEN__
    false;
#else
    true;
#endif
// Both formats read as the same value in all four parts: one byte spread by the swizzle, or a pair
// of equal bytes.
constexpr GLenum COVERAGE_FORMAT = HAS_SWIZZLE ? GL_RED : GL_LUMINANCE_ALPHA;
constexpr GLenum BLUE_RED_FORMAT = 0x80E1;  // of GL_EXT_texture_format_BGRA8888

/** Where the processor draws, pixels that begin with blue are copied and mixed several times as fast. */
bool HasBlueFirst() { return Display::DrawsOnProcessor(); }

/** Colours with alpha multiplied in blend without dark or bright seams. */
void MultiplyAlpha(std::span<const Color32> from, Color32* into, bool blueFirst) {
    // Divides by 255 with rounding, but without a division: 128 times 128 gives 64, and 255 times
    // 255 stays 255.
    const auto times = [](uint32_t part, uint32_t alpha) { return uint8_t((part * alpha * 257 + 32896) >> 16); };
    // Each pixel is copied before it is written, so `from` and `into` may be the same memory.
    for (const Color32 c : from) {
        Color32 pixel{times(c.R, c.A), times(c.G, c.A), times(c.B, c.A), c.A};
        if (blueFirst) std::swap(pixel.R, pixel.B);
        *into++ = pixel;
    }
}

bool AreOpaque(std::span<const Color32> pixels) {
    return std::all_of(pixels.begin(), pixels.end(), [](Color32 pixel) { return pixel.A == 255; });
}

}  // namespace

float Texture::PartSeen(TextureUse use, Vec2 size, Vec2 screen) {
    const float across = std::min(screen.X, screen.Y), along = std::max(screen.X, screen.Y);
    if (use == TextureUse::OnScreen) {
        // The picture must still fill the screen after the device is turned, so the largest ratio
        // of both positions counts. For 4000 by 2000 pixels on a screen of 1280 by 720 that is
        // 1280 / 2000 = 0.64.
        const Vec2 upright = Vec2(across, along) / size, sideways = Vec2(along, across) / size;
        return std::min(1.0f, std::max({upright.X, upright.Y, sideways.X, sideways.Y}));
    }
    constexpr float large = 1 << 20;
    const bool isDense = across > 720 || along > 1280;
    // A picture of 1024 by 1024 is just large enough to be halved on a screen of 1280 by 720, but
    // stays whole at 1920 by 1080.
    return use == TextureUse::Interface && !isDense && size.X * size.Y >= large ? 0.5f : 1.0f;
}

std::unique_ptr<Texture> Texture::Load(const std::string& name) {
    const TextureOptions options{.Use = TextureUse::Interface};
    int width = 0, height = 0;
    // The callback learns the full size before the pixels are unpacked and answers which part of
    // it is needed. The picture that comes back can therefore be smaller than `width` by `height`.
    std::optional<Picture> picture = ReadTextureFile(name, [&](int drawnWidth, int drawnHeight) {
        width = drawnWidth, height = drawnHeight;
        return PartSeen(options.Use, Vec2(width, height), Screen::Size());
    });
    if (!picture) return nullptr;
    MultiplyAlpha(picture->Pixels(), picture->Pixels().data(), HasBlueFirst());
    std::unique_ptr<Texture> texture(new Texture(Unset(), picture->Width(), picture->Height(), options));
    // SetSource compares the drawn width with the one in memory, so this has to be set before it.
    texture->drawnWidth_ = width, texture->drawnHeight_ = height;
    texture->Write(0, 0, picture->Width(), picture->Height(), picture->Pixels().data());
    texture->isOpaque_ = AreOpaque(picture->Pixels());
    texture->SetSource([name](const Picture::Needed& needed) { return DecodeTextureFile(name, needed).value(); });
    return texture;
}

// Carries the results of decoding from the pool to the upload. `Width` and `Height` are the size
// as drawn, while `Pixels` may be smaller. Make can run on either side.
struct Texture::Decoded {
    Picture Pixels;
    int Width = 0, Height = 0;
    std::vector<uint8_t> Blocks;
    std::shared_ptr<const InkMap> Ink;
    bool IsOpaque = false;
    std::unique_ptr<Texture> Made;

    void Make(const TextureOptions& options) {
        const int width = Pixels.Width(), height = Pixels.Height();
        Made.reset(new Texture(Unset(), width, height, options));
        Made->drawnWidth_ = Width, Made->drawnHeight_ = Height;
        // Drivers let nobody draw while pixels are being copied, so they go piece by piece.
        const int rows = std::max(4, 65536 / width / 4 * 4);
        // The number of rows is a multiple of four, so that each piece starts at a new row of
        // compressed blocks. A width of 1000 gives pieces of 64 rows; very wide textures still get
        // 4.
        for (int y = 0; y < height; y += rows) {
            const int count = std::min(rows, height - y);
            if (options.Compressed) {
                // A block takes 16 bytes for 4 by 4 pixels, and a started block counts as a whole
                // one: 1000 pixels need 250 blocks, or 4000 bytes.
                const size_t rowSize = size_t(width + 3) / 4 * 16;
                Made->WriteBlocks(y, std::span(Blocks).subspan(y / 4 * rowSize, (count + 3) / 4 * rowSize));
            } else {
                Made->Write(0, y, width, count, &Pixels.At(0, y));
            }
        }
        // The smaller levels are computed from the largest, so all pieces must be there first.
        Made->MakeMipmaps();
        Made->isOpaque_ = IsOpaque;
        Made->ink_ = std::move(Ink);
    }
};

Task<std::unique_ptr<Texture>> Texture::Decode(Source source, TextureOptions options) {
    // Where the processor draws, pictures that are unpacked all at once hold up the frames.
    static PoolLane lane(std::min(2, CountProcessors()));
    // The screen's size is taken here, before the work moves to the pool, so the job uses one
    // fixed value.
    const auto decode = [source = std::move(source), options, screen = Screen::Size()] {
        Decoded decoded;
        Picture& picture = decoded.Pixels;
        picture = source([&](int width, int height) {
            decoded.Width = width, decoded.Height = height;
            return PartSeen(options.Use, Vec2(width, height), screen);
        });
        // The ink map is made from the colours as they were decoded, before alpha is multiplied in
        // and red and blue may change places.
        decoded.Ink = std::make_shared<const InkMap>(picture, Vec2(decoded.Width, decoded.Height));
        decoded.IsOpaque = AreOpaque(picture.Pixels());
        // Compressed blocks have a fixed order of colours, so nothing is swapped for them; the
        // compression then works on multiplied colours.
        MultiplyAlpha(picture.Pixels(), picture.Pixels().data(), HasBlueFirst() && !options.Compressed);
        if (options.Compressed) decoded.Blocks = CompressEtc2(picture.Pixels(), picture.Width(), picture.Height());
        if (GpuAccess::IsPossible()) {
            const GpuAccess gpu;
            decoded.Make(options);
            // The pixels are on their way to the GPU, so their memory is given back before the
            // result travels on.
            picture = Picture();
        }
        return decoded;
    };
    Decoded decoded = co_await RunOnPool(decode, Display::DrawsOnProcessor() ? &lane : nullptr);
    // The pool made no texture when it could not reach the GPU; then the upload happens here,
    // after the wait.
    if (!decoded.Made) decoded.Make(options);
    co_return std::move(decoded.Made);
}

Task<Ref<Texture>> Texture::Decode(std::string file, std::string name, TextureOptions options) {
    // The file's bytes are shared, so copies of the source do not copy them. They live on only as
    // long as some source is kept.
    const Source source = [file = std::make_shared<const std::string>(std::move(file)), name](const auto& needed) {
        return Picture::Decode(*file, name, needed);
    };
    std::unique_ptr<Texture> texture = co_await Decode(source, options);
    texture->Name = std::move(name);
    texture->SetSource(source);
    co_return Assets::Add(std::move(texture));
}

// Decides whether the source is still needed. A whole texture drops it unless the display can lose
// its memory; a smaller one keeps it and watches the screen.
void Texture::SetSource(Source source) {
    const bool isWhole = memory_.Width == drawnWidth_;
    if (isWhole && !Display::LosesMemory) return;
    source_ = std::move(source);
    if (isWhole) return;
    const auto grow = [this] {
        const Vec2 drawn(drawnWidth_, drawnHeight_);
        const auto needed = PartSeen(options_.Use, drawn, Screen::Size()) * drawn.X;
        // The margin of two percent keeps rounding from causing another decoding. With 2560 of
        // 4000 pixels in memory, a need for 2600 changes nothing, but 2800 loads the whole
        // picture.
        if (needed > static_cast<float>(memory_.Width) * 1.02f) Complete().Forget();
    };
    growing_ = Screen::Changed().Subscribe(grow);
    // The screen may have changed while this texture was being decoded.
    grow();
}

Task<> Texture::Complete() {
    // From here on a further change of the screen must not start a second decoding.
    growing_.Disconnect();
    const Ref<Texture> self = this;
    TextureOptions options = options_;
    options.Use = TextureUse::Whole;
    const auto whole = co_await Decode(source_, options);
    // The texture may have been destroyed during the wait; the reference is empty then, and no
    // member may be touched.
    if (!self) co_return;
    memory_ = std::move(whole->memory_);
    options_ = options;
    ink_ = whole->ink_;
    // With the whole picture in memory, SetSource now lets go of the source or keeps it without
    // watching the screen again.
    SetSource(std::exchange(source_, {}));
    // The object stays the same while its pixels change, so the new stamp is what tells others,
    // such as a painting in progress.
    Restamp();
}

Task<std::unique_ptr<Texture>> Texture::Make(int width, int height, TextureOptions options) {
    if (!GpuAccess::IsPossible()) co_return std::make_unique<Texture>(width, height, options);
    co_return co_await RunOnPool([width, height, options] {
        const GpuAccess gpu;
        std::unique_ptr<Texture> texture(new Texture(Unset(), width, height, options));
        // The renderer is not used on the pool; the texture is cleared through a framebuffer made
        // just for this.
        const GpuName framebuffer = FramebufferFor(texture->memory_.Name);
        glClear(GL_COLOR_BUFFER_BIT);
        texture->MakeMipmaps();
        return texture;
    });
}

Texture::Texture(const Picture& picture, TextureOptions options)
    : Texture(Unset(), picture.Width(), picture.Height(), options) {
    Update(0, 0, picture);
}

Texture::Texture(int width, int height, TextureOptions options, Content content)
    : Texture(Unset(), width, height, options, content) {
    // Coverage without a swizzle was already created empty, and it cannot be drawn into. Storage
    // reserved in the other ways has undefined content and needs the clearing.
    if (content != Content::Color && !HAS_SWIZZLE) return;
    const Renderer::Into into(*this);
    Display::Get()->GetRenderer().Clear({0, 0, 0, 0});
}

Texture::Texture(Unset, int width, int height, TextureOptions options, Content content)
    : memory_{.Width = width,
              .Height = height,
              .HasMipmaps = options.Mipmaps && !options.Compressed,
              .IsCompressed = options.Compressed,
              .Name = GpuName(GpuName::Kind::Texture)},
      drawnWidth_(width),
      drawnHeight_(height),
      options_(options),
      content_(content),
      stamp_(++lastStamp_) {
    GLint most = 0;  // and stays so while the GPU loses its memory
    glGetIntegerv(GL_MAX_TEXTURE_SIZE, &most);
    if (width < 1 || height < 1 || (most > 0 && std::max(width, height) > most)) {
        throw PictureError("A texture cannot be " + std::to_string(width) + " by " + std::to_string(height) +
                           " pixels large");
    }
    const bool isColor = content == Content::Color;
    // Each level halves the longer side down to 1, so 1024 pixels make 11 levels.
    const int levels = memory_.HasMipmaps ? std::bit_width(static_cast<unsigned>(std::max(width, height))) : 1;
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D, OnGpu());
    if (memory_.IsCompressed) {
        glTexStorage2D(GL_TEXTURE_2D, 1, GL_COMPRESSED_RGBA8_ETC2_EAC, width, height);
    } else if (isColor && HasBlueFirst()) {
        for (int level = 0; level < levels; ++level) {
            // The shorter side reaches 1 first and must stay there: at 300 by 100, level 7 is 2 by
            // 1 and not 2 by 0.
            glTexImage2D(GL_TEXTURE_2D, level, BLUE_RED_FORMAT, std::max(1, width >> level),
                         std::max(1, height >> level), 0, BLUE_RED_FORMAT, GL_UNSIGNED_BYTE, nullptr);
        }
    } else if (!isColor && !HAS_SWIZZLE) {
        // A browser's texture comes empty. This format could not be cleared by drawing into it.
        glTexImage2D(GL_TEXTURE_2D, 0, COVERAGE_FORMAT, width, height, 0, COVERAGE_FORMAT, GL_UNSIGNED_BYTE, nullptr);
    } else {
        glTexStorage2D(GL_TEXTURE_2D, levels, isColor ? GL_RGBA8 : GL_R8, width, height);
    }
    // Green, blue and alpha read the red byte, so a letter's coverage acts like white with its
    // alpha multiplied in.
    if (!isColor && HAS_SWIZZLE) {
        for (const GLenum part : {GL_TEXTURE_SWIZZLE_G, GL_TEXTURE_SWIZZLE_B, GL_TEXTURE_SWIZZLE_A}) {
            glTexParameteri(GL_TEXTURE_2D, part, GL_RED);
        }
    }
    const bool isSmooth = options.Filter == TextureFilter::Smooth;
    const GLint near = isSmooth ? GL_LINEAR : GL_NEAREST;
    // Filters that read smaller levels are chosen only where such levels exist.
    const GLint far = !memory_.HasMipmaps ? near : isSmooth ? GL_LINEAR_MIPMAP_LINEAR : GL_NEAREST_MIPMAP_NEAREST;
    const GLint wrap = options.Wrap == TextureWrap::Clamp ? GL_CLAMP_TO_EDGE : GL_REPEAT;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, near);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, far);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
}

void Texture::Update(int x, int y, const Picture& picture) {
    if (content_ != Content::Color || memory_.IsCompressed)
        throw std::invalid_argument("This texture takes no colours");
    // The caller's picture is constant, so the multiplied colours go into a copy.
    std::vector<Color32> pixels(picture.Pixels().size());
    MultiplyAlpha(picture.Pixels(), pixels.data(), HasBlueFirst());
    Write(x, y, picture.Width(), picture.Height(), pixels.data());
    // A part can take opacity away but not give it back, as the rest may still be transparent.
    // Only an update as large as the texture, which Write has confirmed to lie inside, can make it
    // opaque again.
    isOpaque_ = (isOpaque_ || pixels.size() == size_t(memory_.Width) * memory_.Height) && AreOpaque(pixels);
    OnDrawn();
}

void Texture::Update(int x, int y, int width, int height, std::span<const uint8_t> coverage) {
    if (content_ != Content::Coverage || coverage.size() != size_t(width) * height) {
        throw std::invalid_argument("These are not the bytes for this texture");
    }
    if (HAS_SWIZZLE) {
        Write(x, y, width, height, coverage.data());
    } else {
        std::vector<uint8_t> pairs;
        pairs.reserve(2 * coverage.size());
        // Each byte is doubled, once for luminance and once for alpha.
        for (const uint8_t byte : coverage) pairs.insert(pairs.end(), 2, byte);
        Write(x, y, width, height, pairs.data());
    }
    MakeMipmaps();
}

unsigned Texture::RawFormat() { return HasBlueFirst() ? BLUE_RED_FORMAT : GL_RGBA; }

// Fills a rectangle of the largest level only; the smaller levels stay old until MakeMipmaps runs.
// The pixels must already be in the texture's own format and order.
void Texture::Write(int x, int y, int width, int height, const void* pixels) {
    Restamp();
    // Subtracting from the texture's size, rather than adding to x or y, keeps large values from
    // overflowing.
    if (x < 0 || y < 0 || width < 0 || height < 0 || x > memory_.Width - width || y > memory_.Height - height) {
        throw std::invalid_argument("The rectangle reaches beyond the texture");
    }
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D, OnGpu());
    // Rows follow each other without gaps. The default alignment of four would skew coverage whose
    // width is not a multiple of four.
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    const GLenum format = content_ == Content::Color ? RawFormat() : COVERAGE_FORMAT;
    glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, width, height, format, GL_UNSIGNED_BYTE, pixels);
}

// Takes whole rows of blocks, as wide as the texture; `y` must be a multiple of four.
void Texture::WriteBlocks(int y, std::span<const uint8_t> blocks) {
    Restamp();
    // At a width of 1000, 8000 bytes are two rows of blocks, so 8 rows of pixels. In a texture 70
    // high, the piece from row 64 is then cut to the 6 that are left, since blocks may only be
    // incomplete at the edge.
    const int rows = static_cast<int>(blocks.size() / 16 / ((memory_.Width + 3) / 4) * 4);
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D, OnGpu());
    glCompressedTexSubImage2D(GL_TEXTURE_2D, 0, 0, y, memory_.Width, std::min(rows, memory_.Height - y),
                              GL_COMPRESSED_RGBA8_ETC2_EAC, static_cast<GLsizei>(blocks.size()), blocks.data());
}

void Texture::MakeMipmaps() {
    if (!memory_.HasMipmaps) return;
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D, OnGpu());
    glGenerateMipmap(GL_TEXTURE_2D);
}

}  // namespace engine
