#pragma once

#include <vector>

#include "engine/text/FontStack.h"
#include "engine/text/TextMarkup.h"

namespace engine {

class FontLibrary;

/**
 * A text after everything that its size and its box have no say in: which fonts, which glyphs, which direction, where
 * lines may break. Lengths are multiples of the text size, y down.
 */
struct ShapedText {
    /** An inline picture's middle stands this high above the baseline, halfway up a capital letter. */
    static constexpr float PICTURE_MIDDLE = 0.36f;

    struct Glyph {
        uint32_t Id;
        /** The pen's place, from the left edge of the character and from the baseline. */
        float X, Y;
    };
    /** Neighbours that are written with one font, in one size and direction. */
    struct Run {
        FontChoice Font;
        float SizeFactor, SizeOffset;
        /** Odd from right to left. */
        uint8_t Level;
        /** Larger than the text's own only for pictures. */
        float Ascent, Descent;
        int Picture;

        float Size(float textSize) const;
    };
    /** What the eye counts as one, in reading order. */
    struct Character {
        /** Where it begins in Markup.Text, and its first glyph. It ends where the next character begins. */
        uint32_t Unit = 0, Glyph = 0;
        uint32_t Run = 0;
        uint32_t Stretch = 0;
        float Advance = 0;
        bool IsSpace = false;
        bool EndsLine = false;
        /** A line may begin with it. */
        bool MayBreak = false;
        /** A phrase begins with it, so lines do, where they can. Only Japanese is also broken inside of phrases. */
        bool BeginsPhrase = false;
        /** It shares a glyph with the one before, so that no line can begin with it. */
        bool IsJoined = false;
    };

    TextMarkup Markup;
    bool IsRightToLeft = false;
    /** Measures of the family's own font: lines are equally high whatever other fonts lend their letters. */
    float Ascent = 0, Descent = 0, LineGap = 0;
    std::vector<Run> Runs;
    std::vector<Glyph> Glyphs;
    /** One more than the text has, so that each has a next one. */
    std::vector<Character> Characters;

    int Count() const { return int(Characters.size()) - 1; }
    const TextFormat& Format(int character) const { return Markup.Stretches[Characters[character].Stretch].Format; }
};

/** Heeds the Family, Language, Bold, Italic and Literal of the style. */
ShapedText Shape(FontLibrary& fonts, TextMarkup markup, const TextStyle& style);

}  // namespace engine
