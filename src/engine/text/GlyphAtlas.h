#pragma once

#include <cstdint>
#include <functional>
#include <unordered_map>
#include <vector>

#include "engine/text/GlyphPicture.h"

namespace engine {

/**
 * The pictures of letters, packed into square pages that a canvas uploads as textures. Once a frame, in this order:
 *
 *     atlas.BeginFrame();
 *     ... TextLayout::Quads(atlas, ...) of every text that is drawn ...
 *     atlas.Upload(...);
 *     ... draw ...
 *
 * Nothing that lies on a page goes away in a frame that uses the page. From `pageLimit` pages on, the one that was used
 * longest ago is emptied for new letters; only when this frame needs them all is there another page.
 * For texts of one font library. Main thread only.
 */
class GlyphAtlas {
  public:
    struct Page {
        /** RGBA (alpha not multiplied in), as for emojis; else one byte of coverage a pixel. */
        bool HasColor = false;
        int Size = 0;
        /** Top row first. */
        std::vector<uint8_t> Pixels;
    };
    /** From `Top` to before `Bottom`, over the full width of the page. */
    struct Rows {
        int Top, Bottom;
    };

    explicit GlyphAtlas(int pageSize = 1024, int pageLimit = 8);

    void BeginFrame() { ++frame_; }
    /** Hands over what changed since the last call. A page keeps its number, its size and its kind for ever. */
    void Upload(const std::function<void(int number, const Page& page, Rows changed)>& upload);
    /** Lets the next Upload hand over everything, for when the textures are lost. */
    void ForgetUploads();
    /** Changes when a page was emptied, and is never that of another atlas. TextLayout heeds it. */
    int Generation() const { return generation_; }

    /** For TextLayout: where a picture lies, in pixels. */
    struct Place {
        /** -1 when there is nothing to see, as for a space. */
        int Page = -1;
        int X = 0, Y = 0, Width = 0, Height = 0;
        /** From the pen on the baseline to the picture's corner: to the right, and down. */
        int Left = 0, Top = 0;
    };
    const Place& Find(const GlyphLook& look);
    /** A spot that is opaque all around, for lines and rectangles. */
    const Place& Solid();
    int SizeOf(int page) const { return pages_[page].Content.Size; }
    /** Says that this frame needs the page. */
    void Use(int page) { pages_[page].LastUse = frame_; }

  private:
    struct Shelf {
        int Top, Height, Used;
    };
    struct Packed {
        Page Content;
        std::vector<Shelf> Shelves;
        Rows Changed;
        int LastUse;
    };

    Place Add(const GlyphPicture& picture);
    bool Reserve(Packed& page, Place& place) const;
    void Empty(int page);

    const int pageSize_;
    const int pageLimit_;
    int frame_ = 1;
    int generation_;
    std::vector<Packed> pages_;
    std::unordered_map<GlyphLook, Place, GlyphLookHash> places_;
};

}  // namespace engine
