#pragma once

#include <vector>

#include "engine/text/ShapedText.h"

namespace engine {

/** A text cut into lines for a size and a box. Lengths are canvas units from the box's top left corner, y down. */
struct TextLines {
    struct Line {
        int First, End;
        /** What is shown ends here; what follows are spaces at which the line was broken, or what was left out. */
        int ShownEnd;
        /** The width of what is shown. */
        float Width;
        float Ascent, Descent;
        float Left = 0, Baseline = 0;
        bool HasEllipsis = false;
        float EllipsisLeft = 0;
    };

    float FontSize = 0;
    TextSize Size;
    /** Whether something was cut off, or had to be broken inside a word. */
    bool IsCramped = false;
    /** Whether a line had to begin inside a phrase. */
    bool CutsPhrase = false;
    std::vector<Line> Lines;
    /** The left edge of every character. */
    std::vector<float> Lefts;
};

/**
 * Breaks lines. `ellipsis` is the mark for what is left out. Heeds what the style says about lines and overflow. When
 * it does not keep phrases, lines end where they are full.
 */
TextLines BreakLines(const ShapedText& text, const ShapedText& ellipsis, const TextStyle& style, float fontSize,
                     TextSize box, bool keepsPhrases = true);
/** Gives the lines that BreakLines has made, and their characters, their places in the box. */
void PlaceLines(TextLines& lines, const ShapedText& text, const ShapedText& ellipsis, const TextStyle& style,
                TextSize box);

}  // namespace engine
