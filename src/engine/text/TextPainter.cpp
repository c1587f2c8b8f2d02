/*
 * Turns placed lines into textured quads for shadows, outlines and letters. A Builder makes the
 * full set and asks the glyph atlas for the place of each glyph; this happens again when the atlas
 * generation or the scale differs from the last time. Paint then copies the quads of the
 * characters below a limit into one list, shadows first and letters last, and moves that copy for
 * effects. The limit works by binary search, so the Builder has to add quads in rising order of
 * character.
 */
#include "engine/text/TextPainter.h"

#include <algorithm>
#include <cmath>

#include "engine/text/FontFace.h"

namespace engine {
namespace {

/** Larger letters are stretched; nobody sees it at that size. */
constexpr float LARGEST_PIXELS = 256;

// Treats 255 as one and rounds: 128 times 128 gives 64, and 255 leaves the other factor as it is.
uint8_t Multiply(uint8_t a, uint8_t b) { return uint8_t((a * b + 127) / 255); }

}  // namespace

class TextPainter::Builder {
  public:
    Builder(TextPainter& painter, const Source& source, GlyphAtlas& atlas, float scale)
        : painter_(painter), source_(source), style_(source.Style), atlas_(atlas), scale_(scale) {
        const float sigma = style_.Shadow.Blur * scale / 2;
        // The radius r at which three passes of a box 2r + 1 wide spread as much as a Gaussian
        // with this sigma. A blur of 4 at scale 2 gives sigma 4 and, from 3.53, radius 4.
        shadowBlur_ = sigma > 0 ? std::clamp(int(std::lround((std::sqrt(1 + 4 * sigma * sigma) - 1) / 2)), 1, 60) : 0;
        // In quarter pixels: a width of 1.5 at scale 2 gives 12. The limit keeps it within the
        // byte that GlyphLook gets.
        outline_ = std::clamp(int(std::lround(style_.Outline.Width * scale * 4)), 0, 255);
        // Without offset and blur the shadow would lie exactly behind the letter, so none is made.
        hasShadow_ = style_.Shadow.X != 0 || style_.Shadow.Y != 0 || shadowBlur_ > 0;
    }

    void Run() {
        const ShapedText& text = source_.Text;
        for (const TextLines::Line& line : source_.Lines.Lines) {
            const float baseline = std::round(line.Baseline * scale_);
            for (int i = line.First; i < line.ShownEnd; ++i) {
                AddCharacter(text, i, source_.Lines.Lefts[i], baseline, text.Format(i), i);
            }
            if (!line.HasEllipsis) continue;
            // The ellipsis looks like the last shown character and belongs to it, so both appear
            // at the same limit. On a line with nothing shown, the line's first character takes
            // that part.
            const int last = std::max(line.First, line.ShownEnd - 1);
            float left = line.EllipsisLeft;
            for (int i = 0; i < source_.Ellipsis.Count(); ++i) {
                AddCharacter(source_.Ellipsis, i, left, baseline, text.Format(last), last);
                left += source_.Ellipsis.Characters[i].Advance * source_.Lines.FontSize;
            }
        }
    }

  private:
    /** `baseline` is in pixels, everything else in canvas units. */
    void AddCharacter(const ShapedText& text, int index, float left, float baseline, const TextFormat& format,
                      int owner) {
        const ShapedText::Character& character = text.Characters[index];
        const ShapedText::Run& run = text.Runs[character.Run];
        const float size = run.Size(source_.Lines.FontSize);
        TextColor color = format.Color.value_or(style_.Color);
        // The style's alpha fades tagged letters too. An alpha tag replaces the alpha of the
        // tagged color instead of multiplying it.
        if (format.Color) color.A = Multiply(color.A, style_.Color.A);
        if (format.Alpha) color.A = Multiply(*format.Alpha, style_.Color.A);

        if (run.Picture >= 0) {
            AddPicture(text.Markup.Pictures[run.Picture].Size, run.Picture, size, left, baseline, color.A, owner);
            return;
        }
        if (format.Underline || format.Strike) {
            const FontFace& face = *run.Font.Face;
            const float width = character.Advance * size, thickness = face.LineThickness() * size;
            if (format.Underline)
                AddLine(left, width, baseline, -face.UnderlinePosition() * size, thickness, color, owner);
            if (format.Strike) AddLine(left, width, baseline, -0.3f * size, thickness, color, owner);
        }
        // A character's glyphs end where the next one's begin, so an entry is needed even after
        // the last character.
        for (uint32_t i = character.Glyph; i < text.Characters[index + 1].Glyph; ++i) {
            const ShapedText::Glyph& glyph = text.Glyphs[i];
            AddGlyph(run.Font, glyph.Id, size * scale_, (left + glyph.X * size) * scale_,
                     baseline + glyph.Y * size * scale_, color, owner);
        }
    }

    /** From here on everything is in pixels. */
    void AddGlyph(const FontChoice& font, uint32_t id, float size, float x, float y, TextColor color, int owner) {
        // A letter of 512 pixels is fetched at 256 and drawn with stretch 2.
        const float stretch = std::max(1.0f, size / LARGEST_PIXELS);
        GlyphLook look;
        look.Face = font.Face;
        look.Glyph = id;
        look.Size = uint16_t(std::lround(size / stretch * 4));
        look.Embolden = font.Embolden;
        look.Slant = font.Slant;
        if (font.Face->HasColor()) {
            x = std::round(x);
            y = std::round(y);
            // White leaves the glyph's own colors unchanged; only the alpha still counts.
            color = {255, 255, 255, color.A};
        } else if (stretch == 1) {
            // Splits the position into whole pixels and a quarter that goes into the look. 10.3
            // becomes 41 quarters, which is pixel 10 and shift 1; -0.3 becomes -1, which is pixel
            // -1 and shift 3.
            const int quartersX = int(std::floor(x * 4 + 0.5f)), quartersY = int(std::floor(y * 4 + 0.5f));
            look.ShiftX = quartersX & 3;
            look.ShiftY = quartersY & 3;
            x = float(quartersX >> 2);
            y = float(quartersY >> 2);
        }
        if (!font.Face->HasColor()) {
            GlyphLook under = look;
            // Divided because the stretch widens the outline again.
            under.Outline = uint8_t(std::min(255.0f, float(outline_) / stretch));
            if (hasShadow_) {
                under.Blur = uint8_t(shadowBlur_);
                // The offset is rounded to whole pixels, so the quarter shift in the look still
                // holds.
                AddPlaced(painter_.shadows_, under, stretch, x + std::round(style_.Shadow.X * scale_),
                          y + std::round(style_.Shadow.Y * scale_), Fade(style_.Shadow.Color, color.A), owner);
                // The outline below uses the same look and must stay sharp.
                under.Blur = 0;
            }
            if (outline_)
                AddPlaced(painter_.outlines_, under, stretch, x, y, Fade(style_.Outline.Color, color.A), owner);
        }
        AddPlaced(painter_.letters_, look, stretch, x, y, color, owner);
    }

    static TextColor Fade(TextColor color, uint8_t alpha) {
        color.A = Multiply(color.A, alpha);
        return color;
    }

    void AddPlaced(std::vector<TextQuad>& quads, const GlyphLook& look, float stretch, float x, float y,
                   TextColor color, int owner) {
        const GlyphAtlas::Place& place = atlas_.Find(look);
        if (place.Page < 0) return;
        const float left = x + float(place.Left) * stretch, top = y + float(place.Top) * stretch;
        const float unit = 1 / float(atlas_.SizeOf(place.Page));
        Add(quads, left, top, left + float(place.Width) * stretch, top + float(place.Height) * stretch,
            {float(place.X) * unit, float(place.Y) * unit, float(place.X + place.Width) * unit,
             float(place.Y + place.Height) * unit},
            color, place.Page, owner);
    }

    void AddLine(float left, float width, float baseline, float down, float thickness, TextColor color, int owner) {
        const GlyphAtlas::Place& place = atlas_.Solid();
        const float unit = 1 / float(atlas_.SizeOf(place.Page));
        // Both corners get the middle of the solid place, so no neighboring part of the atlas can
        // bleed into the line.
        const float u = (float(place.X) + float(place.Width) / 2) * unit,
                    v = (float(place.Y) + float(place.Height) / 2) * unit;
        const float top = baseline + std::round((down - thickness / 2) * scale_);
        // Both ends are rounded from their positions, not from a rounded width, so the pieces of
        // neighboring characters meet. The line is at least one pixel thick.
        Add(painter_.letters_, std::round(left * scale_), top, std::round((left + width) * scale_),
            top + std::max(1.0f, std::round(thickness * scale_)), {u, v, u, v}, color, place.Page, owner);
    }

    void AddPicture(TextSize picture, int index, float size, float left, float baseline, uint8_t alpha, int owner) {
        const float x = std::round(left * scale_);
        // Puts the middle of the picture PICTURE_MIDDLE times the size above the baseline.
        const float y = baseline - std::round((ShapedText::PICTURE_MIDDLE + picture.Height / 2) * size * scale_);
        Add(painter_.letters_, x, y, x + picture.Width * size * scale_, y + picture.Height * size * scale_,
            {0, 0, 1, 1}, {255, 255, 255, alpha}, -1, owner);
        painter_.letters_.back().Picture = index;
    }

    void Add(std::vector<TextQuad>& quads, float left, float top, float right, float bottom, const TextRect& uv,
             TextColor color, int page, int owner) {
        // Pixels were needed for rounding; the quads go back to canvas units here.
        quads.push_back({{left / scale_, top / scale_, right / scale_, bottom / scale_}, uv, color, page, owner});
        std::vector<int>& pages = painter_.pages_;
        if (page >= 0 && std::find(pages.begin(), pages.end(), page) == pages.end()) pages.push_back(page);
    }

    TextPainter& painter_;
    const Source& source_;
    const TextStyle& style_;
    GlyphAtlas& atlas_;
    const float scale_;
    int shadowBlur_, outline_;
    bool hasShadow_;
};

const std::vector<TextQuad>& TextPainter::Paint(const Source& source, GlyphAtlas& atlas, float scale, int limit,
                                                std::optional<double> time) {
    // The source is not compared, so a changed text goes unnoticed by this test.
    const bool isBuilt = generation_ == atlas.Generation() && scale_ == scale;
    if (!isBuilt) {
        for (auto* quads : {&shadows_, &outlines_, &letters_}) quads->clear();
        pages_.clear();
        Builder(*this, source, atlas, scale).Run();
        generation_ = atlas.Generation();
        scale_ = scale;
    }
    // Stands before the early return, so the atlas hears of the pages even when the last result is
    // reused.
    for (const int page : pages_) atlas.Use(page);
    if (isBuilt && limit_ == limit && time_ == time) return shown_;

    shown_.clear();
    for (const auto* quads : {&shadows_, &outlines_, &letters_}) {
        const auto end = std::partition_point(quads->begin(), quads->end(),
                                              [&](const TextQuad& quad) { return quad.Character < limit; });
        shown_.insert(shown_.end(), quads->begin(), end);
    }
    if (time) {
        // Moves only the copies. The built quads keep their places at rest, so motion does not add
        // up from call to call.
        for (TextQuad& quad : shown_) {
            const TextEffect effect = source.Text.Format(quad.Character).Effect;
            MoveLetter(quad.Position, effect, source.Lines.FontSize, quad.Character, *time);
        }
    }
    limit_ = limit;
    time_ = time;
    // Rises whenever the returned list was filled anew, and stays the same when it was reused.
    ++version_;
    return shown_;
}

}  // namespace engine
