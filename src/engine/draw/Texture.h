#pragma once

#include <atomic>
#include <memory>
#include <optional>

#include "engine/core/Assets.h"
#include "engine/core/Event.h"
#include "engine/core/Geometry.h"
#include "engine/core/Task.h"
#include "engine/draw/GpuName.h"
#include "engine/draw/InkMap.h"
#include "engine/draw/Picture.h"

namespace engine {

struct FrameStep;

enum class TextureFilter { Smooth, Sharp };
enum class TextureWrap { Clamp, Repeat };

/** How large a picture is seen at most. Where a display cannot show all of its pixels, there are fewer in memory. */
enum class TextureUse {
    /** Anyhow. */
    Whole,
    /** Over all of the screen, whichever way up. */
    OnScreen,
    /** Two pixels for a unit of the canvas. What is small is often enlarged, and stays as it is. */
    Interface
};

struct TextureOptions {
    TextureFilter Filter = TextureFilter::Smooth;
    TextureWrap Wrap = TextureWrap::Clamp;
    /** For what is drawn much smaller than it is. */
    bool Mipmaps = false;
    /** When it is decoded: takes a quarter of the GPU's memory, is a little less exact, and cannot be changed. */
    bool Compressed = false;
    /** Heeded when a file is decoded. */
    TextureUse Use = TextureUse::Whole;
};

/**
 * A picture on the GPU. Needs a Display. Whoever asks for its size, or names a place on it, does so in the pixels in
 * which it was drawn, however many of them there are in memory. When the screen grows, the others follow by themselves.
 */
class Texture : public Asset {
  public:
    /** assets/textures/NAME.png, .jpg or .webp. */
    static std::unique_ptr<Texture> Load(const std::string& name);
    /**
     * From a PNG, JPEG or WebP file in memory, without holding up the game: another thread does all of it. Fails with
     * PictureError.
     */
    static Task<Ref<Texture>> Decode(std::string file, std::string name, TextureOptions options = {});
    /** Transparent, made on another thread: room for a large one takes its time. */
    static Task<std::unique_ptr<Texture>> Make(int width, int height, TextureOptions options = {});

    explicit Texture(const Picture& picture, TextureOptions options = {});

    enum class Content {
        Color,
        /** One byte a pixel: how much of it is covered, in white. */
        Coverage,
    };
    /** Transparent. */
    Texture(int width, int height, TextureOptions options = {}, Content content = Content::Color);

    int Width() const { return drawnWidth_; }
    int Height() const { return drawnHeight_; }

    /**
     * Replaces a rectangle; x and y are its top left corner, counted from the texture's. Mipmaps follow at once.
     * std::invalid_argument when it reaches beyond the texture.
     */
    void Update(int x, int y, const Picture& picture);
    /** Replaces a rectangle of a texture that holds Content::Coverage. */
    void Update(int x, int y, int width, int height, std::span<const uint8_t> coverage);

    /** The pixels in memory. Waits until the GPU has drawn everything. */
    Picture Read() const;
    /** The pixels as drawn by now, without waiting here. std::runtime_error when the texture goes before it is done. */
    Task<Picture> ReadLater() const;

    /** Where the decoded picture shows something; none for textures that were not decoded. */
    const std::shared_ptr<const InkMap>& Ink() const { return ink_; }

    /** Whether it hides all that lies behind; false when that is not known. */
    bool IsOpaque() const { return isOpaque_; }

    /**
     * Whether the GPU has lost what was drawn into it before that was kept, a moment after the drawing: then it comes
     * back empty. For Display::MemoryLost().
     */
    bool IsForgotten() const { return memory_.Name.IsLost() && !source_ && !kept_; }

    /** Stands for its pixels as they are: no other texture, and no other state of this one, has the same. */
    uint64_t Stamp() const { return stamp_; }

    /**
     * Inside the engine, where Display::LosesMemory: keeps at once what would be kept a moment later, because the game
     * goes into the background now.
     */
    static void KeepAll();

  private:
    friend class Renderer;
    struct Unset {};
    struct Decoded;
    /** Decodes its file, on any thread. */
    using Source = std::function<Picture(const Picture::Needed& needed)>;
    /** The part of its width and height that a picture needs in memory. */
    static float PartSeen(TextureUse use, Vec2 size, Vec2 screen);
    static Task<std::unique_ptr<Texture>> Decode(Source source, TextureOptions options);
    /** Remembers how to get its pixels, if there are more of them or they may be lost. */
    void SetSource(Source source);
    /** Shows the same with all of its pixels, as soon as they are there. */
    Task<> Complete();
    Texture(Unset, int width, int height, TextureOptions options, Content content = Content::Color);
    void Write(int x, int y, int width, int height, const void* pixels);
    /** Whole rows of the picture from `y` on, which is a multiple of 4. */
    void WriteBlocks(int y, std::span<const uint8_t> blocks);
    void MakeMipmaps();
    /** To be called after its pixels were changed. */
    void Restamp() { stamp_ = ++lastStamp_; }
    /** To be called after something was drawn into it, which its source does not show. */
    void OnDrawn();
    /** Keeps a copy of what was drawn into it, once that stays the same. */
    Task<> Keep();
    static const FrameStep keeping_;

    /** The order of a pixel's parts in memory. */
    static unsigned RawFormat();
    /** With alpha multiplied in. */
    Picture ReadRaw(unsigned format) const;
    /** Reads the pixels like ReadRaw, and lets another thread do `work` with them. */
    template <class Work>
    auto ReadFor(Work work, unsigned format) const -> Task<std::invoke_result_t<Work, Picture>>;
    /** The pixels exactly as they are. */
    std::string Pack() const;
    Task<std::string> PackLater() const;

    /** What the GPU has of it. */
    struct Memory {
        int Width = 0, Height = 0;
        bool HasMipmaps = false, IsCompressed = false;
        GpuName Name;
        /** Made when something is first drawn into it. */
        GpuName Framebuffer;
    };
    /** The GPU's names for drawing. What the GPU has lost is made anew first. */
    unsigned OnGpu() const;
    unsigned Framebuffer() const;
    Memory MakeAnew() const;
    /** A framebuffer for the thread that asks: threads share textures, but no framebuffers. */
    static GpuName FramebufferFor(unsigned texture);

    mutable Memory memory_;
    int drawnWidth_, drawnHeight_;
    TextureOptions options_;
    bool isOpaque_ = false;
    /** What its pixels can be had from, if anybody may need that: its file, or what was kept of them. */
    Source source_;
    std::shared_ptr<const std::string> kept_;
    Connection growing_;
    std::shared_ptr<const InkMap> ink_;
    Content content_;
    uint64_t stamp_;
    static inline std::atomic<uint64_t> lastStamp_ = 0;
};

}  // namespace engine
