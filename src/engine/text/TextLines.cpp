/*
 * Cuts shaped text into lines that fit a box, then gives the lines and their characters places in
 * it. BreakLines runs a Breaker, which adds lines from the start of the text, drops or shortens
 * those that the overflow style does not let stand, and measures what is left. PlaceLines takes
 * that result afterwards, aligns the lines and puts left-to-right and right-to-left stretches into
 * visual order. Both measure the ellipsis at the plain font size, so the room kept for it matches
 * the room it is given.
 */
#include "engine/text/TextLines.h"

#include <unicode/ubidi.h>

#include <algorithm>
#include <cmath>

namespace engine {
namespace {

// Sums of rounded advances can end slightly above the width they should fill exactly, so an excess
// of up to 0.01 units still fits.
constexpr float TOLERANCE = 0.01f;

// Holds references to the caller's texts and style and moves its result out at the end of Run, so
// an instance serves one call.
class Breaker {
  public:
    Breaker(const ShapedText& text, const ShapedText& ellipsis, const TextStyle& style, float fontSize, TextSize box,
            bool keepsPhrases)
        : text_(text), style_(style), box_(box), keepsPhrases_(keepsPhrases), ellipsisWidth_(0) {
        result_.FontSize = fontSize;
        for (const ShapedText::Run& run : text.Runs) sizes_.push_back(run.Size(fontSize));
        for (const ShapedText::Character& each : ellipsis.Characters) ellipsisWidth_ += each.Advance * fontSize;
        const bool isLimited = style.Wrap && style.MaxLines > 0;
        // Show lets text run out of the box, but with wrapping and a line limit the rest is
        // dropped, which the ellipsis then marks.
        hasEllipsis_ = style.Overflow == TextOverflow::Ellipsis || (style.Overflow == TextOverflow::Show && isLimited);
        // When there is only one line, no words go on in a next one.
        wraps_ = style.Wrap && (style.MaxLines != 1 || style.Overflow == TextOverflow::Grow);
    }

    TextLines Run() {
        const int count = text_.Count();
        // AddLine takes at least one character, so this ends even for a box without width.
        for (int start = 0; start < count;) start = AddLine(start);
        // Empty text, and text whose last character ends a line, gets a further line without
        // characters, so that it has a height.
        if (count == 0 || text_.Characters[count - 1].EndsLine) {
            const float size = count == 0 ? result_.FontSize : sizes_.back();
            result_.Lines.push_back({count, count, count, 0, text_.Ascent * size, text_.Descent * size});
        }
        // Has to come before Measure, because dropped lines do not count in the size and an
        // ellipsis changes a line's width.
        LeaveOut();
        Measure();
        return std::move(result_);
    }

  private:
    float Advance(int i) const { return text_.Characters[i].Advance * sizes_[text_.Characters[i].Run]; }

    /** Returns where the next line begins. */
    int AddLine(int start) {
        const int count = text_.Count();
        // `width` includes spaces, while `shown` stays at the last character that is no space;
        // spaces before a soft break thus add nothing to the line's width.
        float width = 0, shown = 0, shownAtBreak = 0;
        int lastBreak = start, end = start, shownEnd = -1;
        bool isAtPhrase = false;
        for (; end < count; ++end) {
            const ShapedText::Character& character = text_.Characters[end];
            // A phrase that is longer than a line is broken wherever it may be.
            if (character.MayBreak && end > start && (character.BeginsPhrase || !isAtPhrase || !keepsPhrases_)) {
                // Once a break at a phrase is known, breaks inside phrases are passed over if
                // phrases are kept; until then they serve as a fallback.
                isAtPhrase = character.BeginsPhrase;
                lastBreak = end;
                shownAtBreak = shown;
            }
            width += Advance(end);
            if (character.EndsLine) {
                ++end;
                break;
            }
            // Spaces may hang over the edge; only a visible character makes the line too wide.
            if (character.IsSpace) continue;
            if (wraps_ && width > box_.Width + TOLERANCE && end > start) {
                // With advances of 10 and a box 50 wide, "abc def" overflows at "e". If the line
                // may break before "d", it ends at 4, is shown up to 3 and is 30 wide.
                if (lastBreak > start) {
                    result_.CutsPhrase |= !isAtPhrase;
                    end = lastBreak;
                    shown = shownAtBreak;
                } else {
                    while (end > start + 1 && text_.Characters[end].IsJoined) --end;
                    result_.IsCramped = true;
                }
                shownEnd = end;
                while (shownEnd > start && text_.Characters[shownEnd - 1].IsSpace) --shownEnd;
                break;
            }
            shown = width;
        }
        // The line ran to a hard break or to the end of the text, so its last spaces count as
        // shown.
        if (shownEnd < 0) {
            shownEnd = end;
            shown = width;
        }
        TextLines::Line line{start, end, shownEnd, shown, 0, 0};
        // Relies on run numbers rising along the text. The tallest run decides the height of the
        // line.
        for (uint32_t run = text_.Characters[start].Run; run <= text_.Characters[end - 1].Run; ++run) {
            line.Ascent = std::max(line.Ascent, text_.Runs[run].Ascent * sizes_[run]);
            line.Descent = std::max(line.Descent, text_.Runs[run].Descent * sizes_[run]);
        }
        result_.Lines.push_back(line);
        return end;
    }

    void LeaveOut() {
        std::vector<TextLines::Line>& lines = result_.Lines;
        size_t allowed = style_.MaxLines > 0 ? size_t(style_.MaxLines) : lines.size();
        if (style_.Overflow == TextOverflow::Ellipsis || style_.Overflow == TextOverflow::Cut) {
            float height = 0;
            for (size_t i = 0; i < std::min(allowed, lines.size()); ++i) {
                // Gives the bottom edge of line i. With ascent 8, descent 2, no gap and spacing 1
                // the heights are 10, 20 and 30, so a box 25 high allows two lines. The first line
                // stays however low the box is.
                height +=
                    i == 0 ? lines[i].Ascent + lines[i].Descent : Pitch(i) + lines[i].Descent - lines[i - 1].Descent;
                if (i > 0 && height > box_.Height + TOLERANCE) allowed = i;
            }
        }
        const bool leavesLines = allowed < lines.size();
        if (leavesLines) {
            if (style_.Overflow != TextOverflow::Grow) lines.resize(allowed);
            result_.IsCramped = true;
        }
        for (TextLines::Line& line : lines) {
            const bool isTooWide = line.Width > box_.Width + TOLERANCE;
            result_.IsCramped |= isTooWide;
            const bool isShortened = hasEllipsis_ || style_.Overflow == TextOverflow::Cut;
            // When lines were dropped, the last one kept is shortened even if it fits, since the
            // ellipsis needs room there.
            if (!isShortened || (!isTooWide && !(leavesLines && &line == &lines.back()))) continue;
            line.HasEllipsis = hasEllipsis_;
            Shorten(line, box_.Width - (line.HasEllipsis ? ellipsisWidth_ : 0));
            if (line.HasEllipsis) line.Width += ellipsisWidth_;
        }
    }

    // Takes characters off the logical end until the rest fits, ends in no space and parts no
    // joined characters. Six advances of 10 in a room of 33 leave three. If nothing fits, the line
    // becomes empty.
    void Shorten(TextLines::Line& line, float room) {
        line.Width = 0;
        for (int i = line.First; i < line.ShownEnd; ++i) line.Width += Advance(i);
        while (line.ShownEnd > line.First) {
            const ShapedText::Character& last = text_.Characters[line.ShownEnd - 1];
            // Reads the entry at ShownEnd even at the end of the text, so Characters needs one
            // entry after the last character.
            if (line.Width <= room + TOLERANCE && !last.IsSpace && !text_.Characters[line.ShownEnd].IsJoined) break;
            line.Width -= Advance(--line.ShownEnd);
        }
    }

    // From one baseline to the next, so `line` must be at least 1. The spacing scales the whole
    // sum: descent 2, gap 1 and ascent 8 at 1.5 give 16.5.
    float Pitch(size_t line) const {
        const TextLines::Line &above = result_.Lines[line - 1], &below = result_.Lines[line];
        return (above.Descent + text_.LineGap * result_.FontSize + below.Ascent) * style_.LineSpacing;
    }

    void Measure() {
        for (size_t i = 0; i < result_.Lines.size(); ++i) {
            TextLines::Line& line = result_.Lines[i];
            line.Baseline = i == 0 ? line.Ascent : result_.Lines[i - 1].Baseline + Pitch(i);
            result_.Size.Width = std::max(result_.Size.Width, line.Width);
            result_.Size.Height = line.Baseline + line.Descent;
        }
        result_.IsCramped |= result_.Size.Height > box_.Height + TOLERANCE;
    }

    const ShapedText& text_;
    const TextStyle& style_;
    const TextSize box_;
    const bool keepsPhrases_;
    std::vector<float> sizes_;
    float ellipsisWidth_;
    bool hasEllipsis_, wraps_;
    TextLines result_;
};

/** How much of the free room lies before a line. */
float ShareBefore(TextAlign align, bool isRightToLeft) {
    switch (align) {
        case TextAlign::Left:
            return 0;
        case TextAlign::Center:
            return 0.5f;
        case TextAlign::Right:
            return 1;
        case TextAlign::Start:
            return isRightToLeft ? 1 : 0;
        case TextAlign::End:
            return isRightToLeft ? 0 : 1;
    }
    return 0;
}

}  // namespace

TextLines BreakLines(const ShapedText& text, const ShapedText& ellipsis, const TextStyle& style, float fontSize,
                     TextSize box, bool keepsPhrases) {
    return Breaker(text, ellipsis, style, fontSize, box, keepsPhrases).Run();
}

// Meant to run once on a result of BreakLines, because it shifts the baselines in place.
void PlaceLines(TextLines& lines, const ShapedText& text, const ShapedText& ellipsis, const TextStyle& style,
                TextSize box) {
    const float roomAcross = std::isfinite(box.Width) ? box.Width : lines.Size.Width;
    const float roomDown = std::isfinite(box.Height) ? box.Height - lines.Size.Height : 0;
    // The room is negative when the text is too high: 30 in a box of 20 gives -5 for Middle, so it
    // sticks out equally above and below.
    const float down = style.VerticalAlign == TextVerticalAlign::Top      ? 0
                       : style.VerticalAlign == TextVerticalAlign::Middle ? roomDown / 2
                                                                          : roomDown;
    float ellipsisWidth = 0;
    for (const ShapedText::Character& each : ellipsis.Characters) ellipsisWidth += each.Advance * lines.FontSize;

    lines.Lefts.assign(text.Characters.size(), 0);
    struct Stretch {
        int First, End;
        float Size;
    };
    std::vector<Stretch> stretches;
    std::vector<UBiDiLevel> levels;
    std::vector<int32_t> order;
    for (TextLines::Line& line : lines.Lines) {
        line.Baseline += down;
        line.Left = (roomAcross - line.Width) * ShareBefore(style.Align, text.IsRightToLeft);

        // Spaces at the end stay there, whatever direction the last word has.
        int tail = line.ShownEnd;
        while (tail > line.First && text.Characters[tail - 1].IsSpace) --tail;
        stretches.clear();
        levels.clear();
        for (int i = line.First; i < line.ShownEnd; ++i) {
            const bool isNew = i == line.First || i == tail || text.Characters[i].Run != text.Characters[i - 1].Run;
            if (isNew) {
                const ShapedText::Run& run = text.Runs[text.Characters[i].Run];
                stretches.push_back({i, i, run.Size(lines.FontSize)});
                levels.push_back(i >= tail ? text.IsRightToLeft : run.Level);
            }
            ++stretches.back().End;
        }
        order.resize(levels.size());
        // Fills `order` with stretch numbers from left to right: levels 0, 1, 1, 0 give 0, 2, 1,
        // 3.
        ubidi_reorderVisual(levels.data(), int32_t(levels.size()), order.data());

        float pen = line.Left;
        if (text.IsRightToLeft && line.HasEllipsis) {
            line.EllipsisLeft = pen;
            pen += ellipsisWidth;
        }
        for (const int32_t index : order) {
            const Stretch& stretch = stretches[index];
            // An odd level reads from right to left, so the stretch from 3 to 6 is placed as 5, 4,
            // 3.
            const bool isRight = levels[index] & 1;
            for (int i = 0; i < stretch.End - stretch.First; ++i) {
                const int character = isRight ? stretch.End - 1 - i : stretch.First + i;
                lines.Lefts[character] = pen;
                pen += text.Characters[character].Advance * stretch.Size;
            }
        }
        if (!text.IsRightToLeft) line.EllipsisLeft = pen;
        pen = text.IsRightToLeft ? line.Left : line.Left + line.Width;
        // Characters that are not shown still get places, past the line's end in reading
        // direction. In right-to-left text the pen moves first, since Lefts holds left edges.
        for (int i = line.ShownEnd; i < line.End; ++i) {
            const ShapedText::Character& hidden = text.Characters[i];
            const float width = hidden.Advance * text.Runs[hidden.Run].Size(lines.FontSize);
            if (text.IsRightToLeft) pen -= width;
            lines.Lefts[i] = pen;
            if (!text.IsRightToLeft) pen += width;
        }
    }
}

}  // namespace engine
