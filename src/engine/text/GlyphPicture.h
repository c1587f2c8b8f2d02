#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

namespace engine {

class FontFace;

/** All that decides how a letter's picture comes out. Steps are fine enough to be exact to the eye, and shared. */
struct GlyphLook {
    const FontFace* Face = nullptr;
    uint32_t Glyph = 0;
    /** Quarters of a pixel: the text size, how far the letter stands to the right and below a whole pixel, and how much
     * wider than itself it is drawn. */
    uint16_t Size = 0;
    uint8_t ShiftX = 0, ShiftY = 0;
    uint8_t Outline = 0;
    /** Whole pixels. */
    uint8_t Blur = 0;
    /** For faces that come without a bold or an italic. */
    bool Embolden = false;
    bool Slant = false;

    bool operator==(const GlyphLook&) const = default;
};

struct GlyphLookHash {
    size_t operator()(const GlyphLook& look) const {
        const uint64_t parts = uint64_t(look.Glyph) << 40 | uint64_t(look.Size) << 24 | look.ShiftX << 22 |
                               look.ShiftY << 20 | look.Embolden << 17 | look.Slant << 16 | look.Outline << 8 |
                               look.Blur;
        return (parts ^ reinterpret_cast<uintptr_t>(look.Face) << 4) * 0x9e3779b97f4a7c15 >> 16;
    }
};

/** Coverage, or RGBA when it has colours of its own. */
struct GlyphPicture {
    int Width = 0, Height = 0;
    /** From the pen on the baseline to the picture's corner: to the right, and down. */
    int Left = 0, Top = 0;
    bool HasColor = false;
    std::vector<uint8_t> Pixels;
};

}  // namespace engine
