#pragma once

#include <functional>
#include <limits>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/text/TextStyle.h"

namespace engine {

class FontLibrary;
class GlyphAtlas;

struct TextSize {
    float Width = 0, Height = 0;
    bool operator==(const TextSize&) const = default;
};

struct TextRect {
    float Left = 0, Top = 0, Right = 0, Bottom = 0;
    bool operator==(const TextRect&) const = default;
};

/** One rectangle to draw. */
struct TextQuad {
    TextRect Position;
    /** In the page, 0 to 1. */
    TextRect Uv;
    TextColor Color;
    /** The atlas page, or -1 for an inline picture. A page with colours is multiplied by `Color` too. */
    int Page;
    /** The visible character that it belongs to. */
    int Character;
    /** Which of TextLayout::Pictures(), or -1. */
    int Picture = -1;
};

/**
 * A text in a box: give it a string, a style and a size, read sizes and quads. It works things out when they are asked
 * for and again only when what they depend on changed, so the setters may be called every frame.
 *
 * Coordinates are canvas units from the box's top left corner, x to the right, y DOWN. Characters are what the eye
 * counts: a letter with its marks, an emoji, an inline picture, a space and a line break are one each. A position p
 * lies before character p; positions go from 0 to VisibleCount().
 *
 * Tags, unless the style is literal:
 *     <b> <i> <u> <s>                         bold, italic, underlined, struck out
 *     <size=40> <size=120%> <size=+4>         in canvas units, or from the size around it
 *     <color=red> <color=#FF8000> <#FF8000>   also with alpha; <alpha=#80>
 *     <sprite=name>                           an inline picture
 *     <br> <nobr>                             a line break; words that stay together
 *     <wave> <shake> <bounce> <pulse>         letters that move
 * What is no tag, or has no sensible value, is shown as text. A tag that is never closed holds to the end.
 *
 * Main thread only. The font library and the atlas outlive it.
 */
class TextLayout {
  public:
    /** Width and height of an inline picture as multiples of the text size around it; none when it is not known. */
    using PictureSizes = std::function<std::optional<TextSize>(std::string_view name)>;

    explicit TextLayout(FontLibrary& fonts, PictureSizes pictures = nullptr);
    ~TextLayout();
    TextLayout(TextLayout&&) noexcept;
    TextLayout& operator=(TextLayout&&) noexcept;

    /** UTF-8; broken bytes show as a replacement character. */
    void SetText(std::string_view text);
    void SetStyle(const TextStyle& style);
    /** Without a box there is room for everything. */
    void SetBox(TextSize box);
    /** To be called after new fonts have come: every letter finds its font anew. */
    void ForgetFonts();

    // Sizes ----------------------------------------------------------------------------------------------------------

    /** What the text needs when it may be this wide and as high as it likes. An empty text needs nothing. */
    TextSize PreferredSize(float width = std::numeric_limits<float>::infinity());
    /** What it takes in its box. */
    TextSize Size();
    int LineCount();
    /** The size that it was given in its box, between the style's `MinSize` and `Size`. */
    float FontSize();

    // Drawing --------------------------------------------------------------------------------------------------------

    /** How many characters there are to show. */
    int VisibleCount();
    /** Shows only the first characters; any number may be given. Costs no new layout. */
    void SetVisibleLimit(int characters);

    /**
     * What to draw, in this order. `scale` is the number of screen pixels to a canvas unit when nothing is being
     * animated; letters are sharp when the box's corner lies on a whole pixel. `time` in seconds moves the letters of
     * <wave> and the like; without it they stand still. Ask in every frame in which the text is drawn (it costs next
     * to nothing when nothing changed); the result holds until the next call.
     */
    const std::vector<TextQuad>& Quads(GlyphAtlas& atlas, float scale, std::optional<double> time = {});
    /** Rises when Quads gave something new. */
    int QuadsVersion() const;
    /** Whether there are letters that move. */
    bool HasEffects();
    /** The names of the inline pictures, as TextQuad::Picture counts them. */
    const std::vector<std::string>& Pictures();

    // Editing --------------------------------------------------------------------------------------------------------

    /** The caret before a character: a line of no width. */
    TextRect Caret(int position);
    /** The position nearest to a point. */
    int PositionAt(float x, float y);
    std::vector<TextRect> Selection(int from, int to);
    /** Between positions and bytes of the string that was set. A byte inside a character belongs to its start. */
    size_t ByteAt(int position);
    int PositionOfByte(size_t byte);

  private:
    struct State;
    std::unique_ptr<State> state_;
};

}  // namespace engine
