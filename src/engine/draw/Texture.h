#pragma once

#include "engine/core/Assets.h"
#include "engine/core/Geometry.h"
#include "engine/core/Task.h"
#include "engine/draw/GpuName.h"
#include "engine/draw/Picture.h"

namespace engine {

enum class TextureFilter { Smooth, Sharp };
enum class TextureWrap { Clamp, Repeat };

struct TextureOptions {
    TextureFilter Filter = TextureFilter::Smooth;
    TextureWrap Wrap = TextureWrap::Clamp;
    /** For what is drawn much smaller than it is. */
    bool Mipmaps = false;
};

/** A picture on the GPU. Needs a Display. */
class Texture : public Asset {
  public:
    /** assets/textures/NAME.png, .jpg or .webp. */
    static std::unique_ptr<Texture> Load(const std::string& name);
    /**
     * From a PNG, JPEG or WebP file in memory, without holding up the game: decoded on another thread, then moved to
     * the GPU piece by piece, a few milliseconds in every frame for all textures together. Fails with PictureError.
     */
    static Task<Ref<Texture>> Decode(std::string file, std::string name, TextureOptions options = {});

    explicit Texture(const Picture& picture, TextureOptions options = {});

    enum class Content {
        Color,
        /** One byte a pixel: how much of it is covered, in white. */
        Coverage,
    };
    /** Transparent. */
    Texture(int width, int height, TextureOptions options = {}, Content content = Content::Color);

    int Width() const { return width_; }
    int Height() const { return height_; }

    /**
     * Replaces a rectangle; x and y are its top left corner, counted from the texture's. Mipmaps follow at once.
     * std::invalid_argument when it reaches beyond the texture.
     */
    void Update(int x, int y, const Picture& picture);
    /** The same for Content::Coverage. */
    void Update(int x, int y, int width, int height, std::span<const uint8_t> coverage);

    /** Waits until the GPU has drawn everything. */
    Picture Read() const;

    /**
     * The smallest rectangle within `part` outside of which nothing is to be seen, more or less; an empty one when
     * there is nothing at all. Parts of the texture's size from its top left corner. Only decoded textures know.
     */
    Rect SeenIn(const Rect& part) const;
    /** Whether `part`, and a little around it, hides all that lies behind. Only decoded textures know. */
    bool IsSolidIn(const Rect& part) const;

  private:
    friend class Renderer;
    struct Unset {};
    Texture(Unset, int width, int height, TextureOptions options, Content content = Content::Color);
    void Write(int x, int y, int width, int height, const void* pixels);
    void MakeMipmaps();
    unsigned Framebuffer() const;
    /** Binds its framebuffer with a depth buffer, until it is dropped. */
    void AddDepth();
    void DropDepth();

    /** For each square of pixels whether it shows anything, and whether it and its surroundings hide all behind. */
    struct InkMap {
        static constexpr int Square = 8;
        int Columns = 0, Rows = 0;
        std::vector<bool> Squares, Solid;

        InkMap() = default;
        explicit InkMap(const Picture& picture);
    };

    int width_, height_;
    bool hasMipmaps_;
    InkMap ink_;
    Content content_;
    GpuName texture_;
    /** Made when something is first drawn into it. */
    mutable GpuName framebuffer_;
    GpuName depth_;
};

}  // namespace engine
