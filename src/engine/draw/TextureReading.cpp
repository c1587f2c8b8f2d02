/*
 * Brings a texture's pixels back from the GPU, at once or without holding up the thread that asks.
 * The texture is attached to a framebuffer, and ReadPixels reads what is bound. Read and Pack wait
 * for the GPU. ReadLater and PackLater go through ReadFor, which reads on another thread where
 * GpuAccess is possible, and otherwise has the GPU fill a buffer that is fetched once a fence
 * reports it done. Read and ReadLater divide alpha out of the colors, while Pack and PackLater
 * keep the stored values.
 */
#include <GLES3/gl3.h>

#include <cstring>

#include "engine/core/Loop.h"
#include "engine/draw/Display.h"
#include "engine/draw/GpuAccess.h"
#include "engine/draw/Material.h"
#include "engine/draw/Renderer.h"

#ifdef __EMSCRIPTEN__
#include <webgl/webgl2.h>
#endif

namespace engine {
namespace {

Picture DivideAlpha(Picture picture) {
    for (Color32& c : picture.Pixels()) {
        // Full alpha changes nothing, and zero would be a division by zero.
        if (c.A == 255 || c.A == 0) continue;
        // Half of alpha is added to round to the nearest: with alpha 128, a stored 64 gives (16320
        // + 64) / 128 = 128. A part above its alpha, such as 130, would give 259 and wrap around
        // in a byte, so it ends at 255.
        const auto over = [a = uint32_t(c.A)](uint32_t part) {
            return uint8_t(std::min(255u, (part * 255 + a / 2) / a));
        };
        c = {over(c.R), over(c.G), over(c.B), c.A};
    }
    return picture;
}

/** Reads the pixels of the bound framebuffer; without `into`, they go to the bound buffer. */
void ReadPixels(int width, int height, GLenum format, Color32* into) {
    // Otherwise glReadPixels would only note a GL error and write nothing; the exception lets
    // KeepAll and Keep notice the loss.
    if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE) {
        throw std::runtime_error("The GPU has lost a texture that was to be read");
    }
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glReadPixels(0, 0, width, height, format, GL_UNSIGNED_BYTE, into);
}

Picture ReadPicture(int width, int height, GLenum format) {
    Picture picture(width, height);
    ReadPixels(width, height, format, picture.Pixels().data());
    return picture;
}

/** Pixels that the GPU copies into a buffer of its own, so that nobody has to wait for them. */
class PixelsToCome {
  public:
    PixelsToCome(int width, int height, GLenum format)
        : width_(width), height_(height), buffer_(GpuName::Kind::Buffer) {
        glBindBuffer(GL_PIXEL_PACK_BUFFER, buffer_);
        glBufferData(GL_PIXEL_PACK_BUFFER, Size(), nullptr, GL_STREAM_READ);
        // With a pack buffer bound, the null pointer means offset 0 in it. The buffer is unbound
        // afterwards, or later reads into memory would take their pointer for an offset.
        ReadPixels(width, height, format, nullptr);
        glBindBuffer(GL_PIXEL_PACK_BUFFER, 0);
        copied_ = glFenceSync(GL_SYNC_GPU_COMMANDS_COMPLETE, 0);
        // AreThere only asks for the fence's state and sends nothing, so the fence has to be on
        // its way to the GPU now.
        glFlush();
    }
    ~PixelsToCome() {
        if (!buffer_.IsLost()) glDeleteSync(copied_);
    }
    PixelsToCome(const PixelsToCome&) = delete;

    bool AreThere() const {
        // A lost buffer counts as there: the waiting ends, and Take throws.
        GLint state = GL_SIGNALED;
        if (!buffer_.IsLost()) glGetSynciv(copied_, GL_SYNC_STATUS, 1, nullptr, &state);
        return state == GL_SIGNALED;
    }
    Picture Take() const {
        if (buffer_.IsLost()) throw std::runtime_error(LOST);
        Picture picture(width_, height_);
        glBindBuffer(GL_PIXEL_PACK_BUFFER, buffer_);
#ifdef __EMSCRIPTEN__
        // WebGL cannot map a buffer for reading.
        glGetBufferSubData(GL_PIXEL_PACK_BUFFER, 0, Size(), picture.Pixels().data());
#else
        if (const void* const pixels = glMapBufferRange(GL_PIXEL_PACK_BUFFER, 0, Size(), GL_MAP_READ_BIT)) {
            std::memcpy(picture.Pixels().data(), pixels, Size());
            glUnmapBuffer(GL_PIXEL_PACK_BUFFER);
        }
#endif
        glBindBuffer(GL_PIXEL_PACK_BUFFER, 0);
        // While a browser takes the memory away, nothing fails, and nothing is copied.
        if (!glIsBuffer(buffer_)) throw std::runtime_error(LOST);
        return picture;
    }

  private:
    // The first factor makes the whole product as wide as a pointer; a pixel takes 4 bytes.
    GLsizeiptr Size() const { return GLsizeiptr(4) * width_ * height_; }

    static constexpr auto LOST = "The GPU has lost a texture that was being read";
    const int width_, height_;
    const GpuName buffer_;
    GLsync copied_;
};

}  // namespace

// Leaves the new framebuffer bound, which ReadFor relies on.
GpuName Texture::FramebufferFor(unsigned texture) {
    GpuName framebuffer(GpuName::Kind::Framebuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture, 0);
    return framebuffer;
}

unsigned Texture::Framebuffer() const {
    // Comes first, because it may replace all of memory_, framebuffer included.
    const unsigned texture = OnGpu();
    if (!memory_.Framebuffer) memory_.Framebuffer = FramebufferFor(texture);
    return memory_.Framebuffer;
}

Picture Texture::ReadRaw(unsigned format) const {
    // Has to precede the use of the size, which may differ once the texture was made anew.
    glBindFramebuffer(GL_FRAMEBUFFER, Framebuffer());
    return ReadPicture(memory_.Width, memory_.Height, format);
}

template <class Work>
auto Texture::ReadFor(Work work, unsigned format) const -> Task<std::invoke_result_t<Work, Picture>> {
    if (!GpuAccess::IsPossible()) {
        glBindFramebuffer(GL_FRAMEBUFFER, Framebuffer());
        const auto pixels = std::make_shared<const PixelsToCome>(memory_.Width, memory_.Height, format);
        co_await WaitUntil([pixels] { return pixels->AreThere(); });
        // Shared, so that the lambda, whose captures are const, can still move the picture out.
        const auto picture = std::make_shared<Picture>(pixels->Take());
        co_return co_await RunOnPool([work, picture] { return work(std::move(*picture)); });
    }
    const Ref<const Texture> self = this;
    // The other thread waits for this fence, so it sees what was drawn up to here. Without the
    // flush it might wait for a fence that was never sent.
    const GLsync drawn = glFenceSync(GL_SYNC_GPU_COMMANDS_COMPLETE, 0);
    glFlush();
    auto result =
        co_await RunOnPool([drawn, work, format, texture = OnGpu(), width = memory_.Width, height = memory_.Height] {
            const GpuAccess gpu;
            constexpr GLuint64 second = 1'000'000'000;
            // Only a timeout repeats the wait; a failure ends it, too.
            while (glClientWaitSync(drawn, 0, second) == GL_TIMEOUT_EXPIRED) {
            }
            glDeleteSync(drawn);
            const GpuName framebuffer = FramebufferFor(texture);
            return work(ReadPicture(width, height, format));
        });
    if (!self) throw std::runtime_error("A texture went while it was being read");
    co_return result;
}

Picture Texture::Read() const {
    // Compressed pixels cannot be read through a framebuffer, so they are drawn into another
    // texture first.
    if (memory_.IsCompressed) return Display::Get()->GetRenderer().Process(*this, *Material::Plain())->Read();
    return DivideAlpha(ReadRaw(GL_RGBA));
}

Task<Picture> Texture::ReadLater() const {
    if (memory_.IsCompressed) co_return Read();
    co_return co_await ReadFor(DivideAlpha, GL_RGBA);
}

// Alpha stays multiplied in and the order of parts stays raw, because MakeAnew writes these pixels
// back unchanged.
std::string Texture::Pack() const { return ReadRaw(RawFormat()).ToPng(); }

Task<std::string> Texture::PackLater() const {
    return ReadFor([](Picture picture) { return picture.ToPng(); }, RawFormat());
}

}  // namespace engine
