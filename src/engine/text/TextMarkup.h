#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/text/TextEffect.h"
#include "engine/text/TextLayout.h"

namespace engine {

/** What tags say about the letters between them. */
struct TextFormat {
    bool Bold = false;
    bool Italic = false;
    bool Underline = false;
    bool Strike = false;
    bool KeepTogether = false;
    TextEffect Effect = TextEffect::None;
    /** The size is the style's times the first plus the second. */
    float SizeFactor = 1, SizeOffset = 0;
    std::optional<TextColor> Color;
    std::optional<uint8_t> Alpha;
    /** An index into Pictures. */
    int Picture = -1;
};

/** A string taken apart: what is to be read, in UTF-16, and how each stretch of it looks. */
struct TextMarkup {
    struct Stretch {
        size_t Start;
        TextFormat Format;
    };
    struct Picture {
        std::string Name;
        TextSize Size;
    };

    std::u16string Text;
    /** For every unit of Text, and for its end, the byte in the string that it came from. */
    std::vector<uint32_t> Bytes;
    /** Never empty; the first starts at 0. */
    std::vector<Stretch> Stretches;
    std::vector<Picture> Pictures;
};

/** Never fails: broken UTF-8 becomes U+FFFD, and what is no tag stays text. */
TextMarkup ReadMarkup(std::string_view source, bool literal, const TextLayout::PictureSizes& pictures);

}  // namespace engine
