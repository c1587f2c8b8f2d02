/*
 * Turns a string, a style and a box into placed lines, and answers questions about sizes, quads,
 * carets and selections from them. The work runs in stages: markup is read and shaped, shapes are
 * broken into lines, lines are balanced and placed, and a painter makes quads. Each stage is
 * cached and computed by the first question that needs it. Setters compare with the old value and
 * drop just the stages that depend on it, so a new dependency has to be matched by a new reset.
 */
#include "engine/text/TextLayout.h"

#include <algorithm>
#include <cmath>

#include "engine/text/FontLibrary.h"
#include "engine/text/TextPainter.h"

namespace engine {
namespace {

// The fields that shaping heeds. One that is missing here would leave old glyphs in place after
// SetStyle.
bool ShapeAlike(const TextStyle& a, const TextStyle& b) {
    return a.Family == b.Family && a.Language == b.Language && a.Bold == b.Bold && a.Italic == b.Italic &&
           a.Literal == b.Literal;
}

// The fields that need new lines but no new glyphs. A style that differs in neither list just has
// its quads painted again.
bool BreakAlike(const TextStyle& a, const TextStyle& b) {
    return a.Size == b.Size && a.MinSize == b.MinSize && a.Align == b.Align && a.VerticalAlign == b.VerticalAlign &&
           a.Wrap == b.Wrap && a.Overflow == b.Overflow && a.MaxLines == b.MaxLines && a.LineSpacing == b.LineSpacing;
}

constexpr float ANY_LENGTH = std::numeric_limits<float>::infinity();

}  // namespace

struct TextLayout::State {
    FontLibrary& Fonts;
    PictureSizes PictureSizesOf;
    std::string Text;
    TextStyle Style;
    TextSize Box{ANY_LENGTH, ANY_LENGTH};
    int Limit = std::numeric_limits<int>::max();

    // Each holds until something that it depends on changes.
    std::optional<ShapedText> Shaped, Ellipsis;
    std::optional<TextLines> Lines;
    // Widths that PreferredSize was asked for, with the answers, oldest first. They don't depend
    // on Box.
    std::vector<std::pair<float, TextSize>> Preferred;
    std::vector<std::string> PictureNames;
    TextPainter Painter;

    // The ellipsis stays, as it depends on the style and the fonts but not on the text. Callers
    // that change those reset it themselves.
    void ForgetShapes() {
        Shaped.reset();
        ForgetLines();
    }
    void ForgetLines() {
        Lines.reset();
        Preferred.clear();
        Painter.Reset();
    }

    const ShapedText& GetShaped() {
        if (!Shaped) {
            // The names are copied in the order of the markup's pictures, so an index into one
            // fits the other.
            Shaped = Shape(Fonts, ReadMarkup(Text, Style.Literal, PictureSizesOf), Style);
            PictureNames.clear();
            for (const TextMarkup::Picture& picture : Shaped->Markup.Pictures) PictureNames.push_back(picture.Name);
        }
        return *Shaped;
    }

    const ShapedText& GetEllipsis() {
        if (!Ellipsis) Ellipsis = Shape(Fonts, ReadMarkup("…", true, nullptr), Style);
        return *Ellipsis;
    }

    /** In the largest size that fits, or a smaller one where that keeps phrases whole. */
    TextLines Break(TextSize box) {
        // The first try keeps phrases whole and shrinks the text as far as MinSize allows.
        TextLines lines = BreakLarge(box, true);
        // Better a phrase in two than letters that nobody sees.
        if (lines.IsCramped && Style.Language.starts_with("ja") && Style.Overflow != TextOverflow::Grow) {
            TextLines full = BreakLarge(box, false);
            if (!full.IsCramped) return full;
        }
        // It fits, or nothing helped, but a phrase is cut. Smaller sizes are tried one unit at a
        // time, and the first that cuts none and isn't cramped wins; failing that, the larger text
        // stays.
        if (Style.MinSize <= 0 || !lines.CutsPhrase) return lines;
        for (float size = lines.FontSize - 1; size >= Style.MinSize; --size) {
            TextLines smaller = BreakLines(GetShaped(), GetEllipsis(), Style, size, box);
            if (!smaller.CutsPhrase && !smaller.IsCramped) return smaller;
        }
        return lines;
    }

    // Finds the largest size that isn't cramped by halving the range of whole steps below
    // Style.Size. It relies on smaller sizes fitting whenever a larger one does.
    TextLines BreakLarge(TextSize box, bool keepsPhrases) {
        const auto breakAt = [&](float size) {
            return BreakLines(GetShaped(), GetEllipsis(), Style, size, box, keepsPhrases);
        };
        TextLines lines = breakAt(Style.Size);
        if (Style.MinSize <= 0 || Style.MinSize >= Style.Size || !lines.IsCramped) return lines;
        // Whole steps down from the largest, so that texts share letters.
        int fits = int(std::ceil(Style.Size - Style.MinSize)), tooLarge = 0;
        // Step tooLarge is known to be cramped, while fits starts as an untested guess. From 40
        // down to 30.5, fits starts at 10; if every trial is cramped it stays 10, and the maximum
        // below turns 30 into 30.5.
        while (fits - tooLarge > 1) {
            const int middle = (fits + tooLarge) / 2;
            (breakAt(Style.Size - float(middle)).IsCramped ? tooLarge : fits) = middle;
        }
        return breakAt(std::max(Style.MinSize, Style.Size - float(fits)));
    }

    /** Centred lines become about equally long, so that no word is left alone on the last one. */
    TextLines Balance(TextLines lines) {
        // Narrows the width as far as the line count holds and no more phrases are cut. The font
        // size stays the one that Break chose.
        const size_t count = lines.Lines.size();
        if (Style.Align != TextAlign::Center || !Style.Wrap || count < 2) return lines;
        TextStyle whole = Style;
        whole.MaxLines = 0;
        const auto breakAt = [&](float width) {
            return BreakLines(GetShaped(), GetEllipsis(), whole, lines.FontSize, {width, ANY_LENGTH});
        };
        const auto keepsLines = [&](float width) {
            const TextLines broken = breakAt(width);
            return !broken.IsCramped && broken.CutsPhrase <= lines.CutsPhrase && broken.Lines.size() == count;
        };
        float fits = lines.Size.Width, tooNarrow = fits / 2;
        // The trials have no height limit and another MaxLines, so even the same width may break
        // differently. Then there is nothing sound to search from, and the lines stay as they
        // were.
        if (!keepsLines(fits)) return lines;
        // Fits has passed the test at every step, so the result keeps its lines. From a width of
        // 300 the range 150 to 300 takes seven trials to shrink below 2.
        while (fits - tooNarrow > 2) {
            const float middle = (fits + tooNarrow) / 2;
            (keepsLines(middle) ? fits : tooNarrow) = middle;
        }
        return breakAt(fits);
    }

    const TextLines& GetLines() {
        if (!Lines) {
            // Balancing breaks the text anew, so placing comes last. It gets the real box, not the
            // narrower width that balancing found.
            Lines = Balance(Break(Box));
            PlaceLines(*Lines, GetShaped(), GetEllipsis(), Style, Box);
        }
        return *Lines;
    }

    /** The line that a position's caret stands in. */
    const TextLines::Line& LineOf(int position) {
        const std::vector<TextLines::Line>& lines = GetLines().Lines;
        // Finds the first line that begins after the position and steps back one. With lines
        // beginning at 0, 5 and 9, position 5 belongs to the second. There must be a line that
        // begins at or before the position, or there is nothing to step back to.
        const auto after = std::upper_bound(lines.begin(), lines.end(), position,
                                            [](int value, const TextLines::Line& line) { return value < line.First; });
        return *std::prev(after);
    }

    bool IsRight(int character) { return GetShaped().Runs[GetShaped().Characters[character].Run].Level & 1; }
    // Advances are multiples of the text size, so this needs the broken lines for their font size.
    float Width(int character) {
        const ShapedText& text = GetShaped();
        return text.Characters[character].Advance * text.Runs[text.Characters[character].Run].Size(GetLines().FontSize);
    }
    /** Where a character begins or ends, read in its own direction. */
    float Edge(int character, bool end) {
        return GetLines().Lefts[character] + (IsRight(character) != end ? Width(character) : 0);
    }
};

TextLayout::TextLayout(FontLibrary& fonts, PictureSizes pictures)
    : state_(new State{fonts, std::move(pictures), {}, {}}) {}
// Defined here, where State is complete, because the unique_ptr has to delete it.
TextLayout::~TextLayout() = default;
// The source is left without a state, so it may be destroyed or assigned to, but not asked
// anything.
TextLayout::TextLayout(TextLayout&&) noexcept = default;
TextLayout& TextLayout::operator=(TextLayout&&) noexcept = default;

void TextLayout::SetText(std::string_view text) {
    if (text == state_->Text) return;
    state_->Text = text;
    state_->ForgetShapes();
}

void TextLayout::SetStyle(const TextStyle& style) {
    if (style == state_->Style) return;
    if (!ShapeAlike(style, state_->Style)) {
        state_->ForgetShapes();
        state_->Ellipsis.reset();
    } else if (!BreakAlike(style, state_->Style)) {
        state_->ForgetLines();
    }
    state_->Painter.Reset();
    // Stored last, since the comparisons above need the old style.
    state_->Style = style;
}

void TextLayout::SetBox(TextSize box) {
    if (box == state_->Box) return;
    state_->Box = box;
    // Preferred sizes stay: they are broken to the width asked for, not to the box.
    state_->Lines.reset();
    state_->Painter.Reset();
}

void TextLayout::ForgetFonts() {
    state_->ForgetShapes();
    state_->Ellipsis.reset();
}

TextSize TextLayout::PreferredSize(float width) {
    State& state = *state_;
    for (const auto& [known, size] : state.Preferred) {
        if (known == width) return size;
    }
    // Room for eight widths; the oldest makes way for a ninth.
    if (state.Preferred.size() == 8) state.Preferred.erase(state.Preferred.begin());
    state.Preferred.emplace_back(width, state.Text.empty() ? TextSize() : state.Break({width, ANY_LENGTH}).Size);
    return state.Preferred.back().second;
}

TextSize TextLayout::Size() { return state_->Text.empty() ? TextSize() : state_->GetLines().Size; }
int TextLayout::LineCount() { return int(state_->GetLines().Lines.size()); }
float TextLayout::FontSize() { return state_->GetLines().FontSize; }
int TextLayout::VisibleCount() { return state_->GetShaped().Count(); }
void TextLayout::SetVisibleLimit(int characters) { state_->Limit = characters; }

const std::vector<TextQuad>& TextLayout::Quads(GlyphAtlas& atlas, float scale, std::optional<double> time) {
    State& state = *state_;
    const TextPainter::Source source{state.GetShaped(), state.GetEllipsis(), state.GetLines(), state.Style};
    // Without moving letters the time is withheld, so a running clock makes no difference to the
    // painter.
    return state.Painter.Paint(source, atlas, scale, state.Limit, HasEffects() ? time : std::nullopt);
}

int TextLayout::QuadsVersion() const { return state_->Painter.Version(); }

bool TextLayout::HasEffects() {
    const std::vector<TextMarkup::Stretch>& stretches = state_->GetShaped().Markup.Stretches;
    return std::any_of(stretches.begin(), stretches.end(),
                       [](const TextMarkup::Stretch& stretch) { return stretch.Format.Effect != TextEffect::None; });
}

const std::vector<std::string>& TextLayout::Pictures() {
    // Called for its side effect: shaping fills PictureNames.
    state_->GetShaped();
    return state_->PictureNames;
}

TextRect TextLayout::Caret(int position) {
    State& state = *state_;
    const ShapedText& text = state.GetShaped();
    position = std::clamp(position, 0, text.Count());
    const TextLines::Line& line = state.LineOf(position);
    float x = line.Left;
    // Inside the line the caret stands where the character begins. At the line's end there is none
    // to stand before, so it takes the end of the last one, and an empty line leaves it at the
    // line's left.
    if (position < line.End) {
        x = state.Edge(position, false);
    } else if (line.End > line.First) {
        x = state.Edge(line.End - 1, true);
    }
    return {x, line.Baseline - line.Ascent, x, line.Baseline + line.Descent};
}

int TextLayout::PositionAt(float x, float y) {
    State& state = *state_;
    const std::vector<TextLines::Line>& lines = state.GetLines().Lines;
    // A point above the text falls to the first line, one below it to the last.
    size_t index = 0;
    while (index + 1 < lines.size() && y > lines[index].Baseline + lines[index].Descent) ++index;
    const TextLines::Line& line = lines[index];
    int best = line.First;
    float nearest = ANY_LENGTH;
    for (int i = line.First; i < line.End; ++i) {
        // The place behind a line's last character is offered at the end of the text alone,
        // because elsewhere that position belongs to the next line. In a line of characters 0 to 4
        // with more to follow, a point far to the right gives 4, not 5. A final line break doesn't
        // offer it either.
        const bool isLast = i + 1 == line.End && i + 1 == state.GetShaped().Count();
        if (std::abs(state.Edge(i, false) - x) < nearest) {
            nearest = std::abs(state.Edge(i, false) - x);
            best = i;
        }
        if (isLast && !state.GetShaped().Characters[i].EndsLine && std::abs(state.Edge(i, true) - x) < nearest) {
            best = i + 1;
        }
    }
    return best;
}

// Covers the characters from `from` up to but not including `to`; an empty or reversed range gives
// no rectangles. Where directions mix, one line may give several.
std::vector<TextRect> TextLayout::Selection(int from, int to) {
    State& state = *state_;
    std::vector<TextRect> result;
    for (const TextLines::Line& line : state.GetLines().Lines) {
        // Rectangles before this index belong to earlier lines and must not be joined with this
        // one's.
        const size_t first = result.size();
        for (int i = std::max(from, line.First); i < std::min(to, line.End); ++i) {
            const float left = state.GetLines().Lefts[i], right = left + state.Width(i);
            // Touching neighbours merge, with a little slack for rounding. From right to left the
            // next one lies to the left: 20 to 30 followed by 12 to 20 becomes 12 to 30.
            if (result.size() > first && std::abs(result.back().Right - left) < 0.01f) {
                result.back().Right = right;
            } else if (result.size() > first && std::abs(result.back().Left - right) < 0.01f) {
                result.back().Left = left;
            } else {
                result.push_back({left, line.Baseline - line.Ascent, right, line.Baseline + line.Descent});
            }
        }
    }
    return result;
}

size_t TextLayout::ByteAt(int position) {
    const ShapedText& text = state_->GetShaped();
    // Position Count() is valid here, as Characters holds one more than the text has.
    return text.Markup.Bytes[text.Characters[std::clamp(position, 0, text.Count())].Unit];
}

int TextLayout::PositionOfByte(size_t byte) {
    const ShapedText& text = state_->GetShaped();
    const auto after = std::upper_bound(
        text.Characters.begin(), text.Characters.end(), byte,
        [&](size_t value, const ShapedText::Character& each) { return value < text.Markup.Bytes[each.Unit]; });
    // The last character that begins at or before the byte: with beginnings at 0, 1 and 4, byte 2
    // gives 1. A byte before the first character gives 0, one past the end gives Count().
    return std::max(0, int(after - text.Characters.begin()) - 1);
}

}  // namespace engine
