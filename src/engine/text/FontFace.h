#pragma once

#include <ft2build.h>
#include FT_FREETYPE_H
#include <hb.h>

#include <memory>
#include <string>

#include "engine/text/GlyphPicture.h"

namespace engine {

/** One face of a font file: it shapes text and draws letters. All measures are multiples of the text size, y up. */
class FontFace {
  public:
    /** None when the file holds no such face. */
    static std::unique_ptr<FontFace> Open(FT_Library library, const std::string& file, int index);
    ~FontFace();
    FontFace(const FontFace&) = delete;
    FontFace& operator=(const FontFace&) = delete;

    float Ascent() const { return ascent_; }
    /** Below 0. */
    float Descent() const { return descent_; }
    float LineGap() const { return lineGap_; }
    float UnderlinePosition() const { return underlinePosition_; }
    float LineThickness() const { return lineThickness_; }

    /** Its measures times `Unit()` are multiples of the text size. */
    hb_font_t* Shaper() const { return shaper_; }
    float Unit() const { return unit_; }

    /** Its letters are pictures with colours of their own. */
    bool HasColor() const { return !FT_IS_SCALABLE(face_); }
    GlyphPicture Draw(const GlyphLook& look) const;

  private:
    FontFace(FT_Face face, hb_blob_t* bytes, int index);
    GlyphPicture DrawOutline(const GlyphLook& look) const;
    GlyphPicture DrawBitmap(const GlyphLook& look) const;

    FT_Face face_;
    hb_blob_t* bytes_;
    hb_font_t* shaper_;
    float unit_;
    float ascent_, descent_, lineGap_, underlinePosition_, lineThickness_;
};

}  // namespace engine
