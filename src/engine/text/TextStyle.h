#pragma once

#include <cstdint>
#include <string>

namespace engine {

struct TextColor {
    uint8_t R = 255, G = 255, B = 255, A = 255;
    bool operator==(const TextColor&) const = default;
};

/** `Start` and `End` follow the writing direction: in Arabic a line starts at the right. */
enum class TextAlign { Start, Center, End, Left, Right };
enum class TextVerticalAlign { Top, Middle, Bottom };

/**
 * What becomes of text that its box or `MaxLines` does not hold. `Show` leaves out only lines beyond `MaxLines`, and
 * ends in dots there. `Grow` leaves out nothing: text first shrinks to keep to `MaxLines`, then takes more of them.
 */
enum class TextOverflow { Show, Grow, Ellipsis, Cut };

/** How a text looks. Lengths are canvas units; how sharply it is drawn is decided when it is drawn. */
struct TextStyle {
    /** A family that the FontLibrary knows. Letters that it lacks come from other fonts. */
    std::string Family = "Noto Sans";
    /** "de", "pt_BR", "zh_Hant": decides regional letter forms, where lines may break, and the writing direction. */
    std::string Language = "en";
    float Size = 24;
    /** Above 0 the text shrinks from `Size` down to this until it fits its box. */
    float MinSize = 0;
    bool Bold = false;
    bool Italic = false;
    TextColor Color;

    TextAlign Align = TextAlign::Start;
    TextVerticalAlign VerticalAlign = TextVerticalAlign::Top;
    bool Wrap = true;
    TextOverflow Overflow = TextOverflow::Show;
    /** 0: as many as there are. */
    int MaxLines = 0;
    /** A factor on the font's own distance between lines. */
    float LineSpacing = 1;

    /** Tags mean nothing: what a player typed is shown as it is. */
    bool Literal = false;

    struct OutlineStyle {
        float Width = 0;
        TextColor Color{0, 0, 0, 255};
        bool operator==(const OutlineStyle&) const = default;
    } Outline;
    /** Lies under letters and outlines. None while it is neither moved nor blurred. */
    struct ShadowStyle {
        float X = 0, Y = 0, Blur = 0;
        TextColor Color{0, 0, 0, 160};
        bool operator==(const ShadowStyle&) const = default;
    } Shadow;

    bool operator==(const TextStyle&) const = default;
};

}  // namespace engine
