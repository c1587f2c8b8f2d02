/*
 * Opens a font file for both HarfBuzz, which shapes and measures, and FreeType, which draws. Both
 * read the same blob of bytes, so it is released last. Draw sends scalable faces to DrawOutline,
 * which changes the outline, renders it to one byte per pixel and may blur it, and the others to
 * DrawBitmap, which scales a colour picture to four bytes per pixel. Sizes and shifts in a
 * GlyphLook are quarters of a pixel. A glyph that cannot be drawn gives an empty picture. Drawing
 * changes the size and glyph held in the shared FT_Face, so two threads must not draw with one
 * face at once.
 */
#include "engine/text/FontFace.h"

#include FT_GLYPH_H
#include FT_OUTLINE_H
#include FT_STROKER_H
#include FT_TRUETYPE_TABLES_H
#include <hb-ot.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <cstring>

namespace engine {
namespace {

constexpr float BOLDNESS = 1 / 28.0f;  // of the text size, as wide as the step to a real bold looks
constexpr double SLANT = 0.2;

/** Spreads every pixel over its neighbours; three passes of a box are as good as a bell curve. */
void Blur(GlyphPicture& picture, int radius) {
    // Each of the three passes carries colour up to one radius further out.
    const int border = radius * 3;
    const int width = picture.Width + 2 * border, height = picture.Height + 2 * border;
    std::vector<uint8_t> pixels(size_t(width) * height);
    for (int y = 0; y < picture.Height; ++y) {
        std::memcpy(&pixels[size_t(y + border) * width + border], &picture.Pixels[size_t(y) * picture.Width],
                    picture.Width);
    }
    std::vector<uint8_t> line(std::max(width, height));
    // Replaces each pixel in a row or column by the mean of the 2 * radius + 1 around it, with
    // zero beyond the ends. The sum slides along, so the cost does not grow with the radius. The
    // copy in `line` is needed because results overwrite the source. With radius 1, a lone 90
    // becomes 30 30 30 and then 10 20 30 20 10.
    const auto pass = [&](uint8_t* start, int count, int step) {
        for (int i = 0; i < count; ++i) line[i] = start[size_t(i) * step];
        int sum = 0;
        for (int i = 0; i < std::min(radius, count); ++i) sum += line[i];
        for (int i = 0; i < count; ++i) {
            if (i + radius < count) sum += line[i + radius];
            if (i - radius - 1 >= 0) sum -= line[i - radius - 1];
            start[size_t(i) * step] = sum / (2 * radius + 1);
        }
    };
    for (int round = 0; round < 3; ++round) {
        for (int y = 0; y < height; ++y) pass(&pixels[size_t(y) * width], width, 1);
        for (int x = 0; x < width; ++x) pass(&pixels[x], height, width);
    }
    picture = {width, height, picture.Left - border, picture.Top - border, false, std::move(pixels)};
}

}  // namespace

std::unique_ptr<FontFace> FontFace::Open(FT_Library library, const std::string& file, int index) {
    hb_blob_t* bytes = hb_blob_create_from_file_or_fail(file.c_str());
    if (!bytes) return nullptr;
    unsigned size;
    const char* data = hb_blob_get_data(bytes, &size);
    FT_Face face;
    // FreeType does not copy the data, so the blob has to stay until the face is done. On success
    // the FontFace takes over both.
    if (FT_New_Memory_Face(library, reinterpret_cast<const FT_Byte*>(data), size, index, &face) != 0) {
        hb_blob_destroy(bytes);
        return nullptr;
    }
    return std::unique_ptr<FontFace>(new FontFace(face, bytes, index));
}

FontFace::FontFace(FT_Face face, hb_blob_t* bytes, int index) : face_(face), bytes_(bytes) {
    // The lower 16 bits of the index choose the face, the upper ones a named instance counted from
    // 1, while HarfBuzz counts from 0: 0x20001 is face 1 with HarfBuzz's instance 1.
    hb_face_t* shared = hb_face_create(bytes, index & 0xffff);
    shaper_ = hb_font_create(shared);
    if (index >> 16) hb_font_set_var_named_instance(shaper_, (index >> 16) - 1);
    // A new hb_font_t measures in the font's own units: with 2048 to the em, 1024 becomes 0.5. The
    // font keeps its own reference to the face, so ours can go.
    unit_ = 1.0f / hb_face_get_upem(shared);
    hb_face_destroy(shared);

    const auto measure = [&](hb_ot_metrics_tag_t tag, float otherwise) {
        hb_position_t value;
        return hb_ot_metrics_get_position(shaper_, tag, &value) ? value * unit_ : otherwise;
    };
    ascent_ = measure(HB_OT_METRICS_TAG_HORIZONTAL_ASCENDER, 0.9f);
    descent_ = measure(HB_OT_METRICS_TAG_HORIZONTAL_DESCENDER, -0.3f);
    lineGap_ = measure(HB_OT_METRICS_TAG_HORIZONTAL_LINE_GAP, 0);
    underlinePosition_ = measure(HB_OT_METRICS_TAG_UNDERLINE_OFFSET, -0.1f);
    lineThickness_ = measure(HB_OT_METRICS_TAG_UNDERLINE_SIZE, 0.05f);
}

FontFace::~FontFace() {
    hb_font_destroy(shaper_);
    FT_Done_Face(face_);
    hb_blob_destroy(bytes_);
}

GlyphPicture FontFace::Draw(const GlyphLook& look) const {
    return FT_IS_SCALABLE(face_) ? DrawOutline(look) : DrawBitmap(look);
}

GlyphPicture FontFace::DrawOutline(const GlyphLook& look) const {
    GlyphPicture picture;
    // FreeType wants 64ths of a pixel, hence 16 for each quarter; at 72 dpi a point is a pixel.
    // Size 64 is 16 pixels or 1024 units.
    const FT_F26Dot6 size = look.Size * 16;
    if (FT_Set_Char_Size(face_, size, size, 72, 72) != 0 ||
        FT_Load_Glyph(face_, look.Glyph, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) != 0 ||
        face_->glyph->format != FT_GLYPH_FORMAT_OUTLINE) {
        return picture;
    }
    FT_Outline& outline = face_->glyph->outline;
    if (look.Embolden) {
        // Emboldening grows the letter to the right and up, so half of it is taken back to keep
        // the letter centred: at size 1024 the strength is 37 and the shift -18.
        const FT_Pos strength = std::lround(size * BOLDNESS);
        FT_Outline_Embolden(&outline, strength);
        FT_Outline_Translate(&outline, -strength / 2, -strength / 2);
    }
    if (look.Slant) {
        // In 16.16 fixed point: x grows by 0.2 of y, so a point 10 pixels above the baseline moves
        // 2 to the right and the baseline stays.
        const FT_Matrix slant{0x10000, FT_Fixed(SLANT * 0x10000), 0, 0x10000};
        FT_Outline_Transform(&outline, &slant);
    }
    // FreeType's y points up and the picture's down, hence the minus here and at Top.
    FT_Outline_Translate(&outline, look.ShiftX * 16, -look.ShiftY * 16);

    FT_Glyph glyph;
    if (FT_Get_Glyph(face_->glyph, &glyph) != 0) return picture;
    if (look.Outline) {
        FT_Stroker stroker;
        if (FT_Stroker_New(face_->glyph->library, &stroker) == 0) {
            FT_Stroker_Set(stroker, look.Outline * 16, FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
            // Takes the outer border only, which gives the letter grown by the outline and filled,
            // not a hollow ring. It replaces the glyph and frees the old one.
            FT_Glyph_StrokeBorder(&glyph, stroker, false, true);
            FT_Stroker_Done(stroker);
        }
    }
    // On success the glyph is replaced by its bitmap, on failure it stays as it was; either way
    // FT_Done_Glyph below has one glyph to free.
    if (FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, nullptr, true) == 0) {
        const auto* rendered = reinterpret_cast<FT_BitmapGlyph>(glyph);
        const FT_Bitmap& bitmap = rendered->bitmap;
        picture.Width = bitmap.width;
        picture.Height = bitmap.rows;
        picture.Left = rendered->left;
        picture.Top = -rendered->top;
        picture.Pixels.resize(size_t(picture.Width) * picture.Height);
        for (int y = 0; y < picture.Height; ++y) {
            std::copy_n(bitmap.buffer + ptrdiff_t(y) * bitmap.pitch, picture.Width,
                        &picture.Pixels[size_t(y) * picture.Width]);
        }
    }
    FT_Done_Glyph(glyph);
    if (look.Blur && !picture.Pixels.empty()) Blur(picture, look.Blur);
    return picture;
}

GlyphPicture FontFace::DrawBitmap(const GlyphLook& look) const {
    GlyphPicture picture;
    const float size = look.Size / 4.0f;
    int strike = 0;
    for (int i = 1; i < face_->num_fixed_sizes; ++i) {
        const auto pixels = [&](int strike) { return face_->available_sizes[strike].y_ppem / 64.0f; };
        // Looks for the smallest strike that is large enough, or else the largest. From 32, 64 and
        // 128, a size of 40 takes 64 and a size of 200 takes 128.
        if (pixels(i) >= size ? pixels(i) < pixels(strike) || pixels(strike) < size : pixels(i) > pixels(strike)) {
            strike = i;
        }
    }
    if (face_->num_fixed_sizes == 0 || FT_Select_Size(face_, strike) != 0 ||
        FT_Load_Glyph(face_, look.Glyph, FT_LOAD_COLOR) != 0 || face_->glyph->bitmap.pixel_mode != FT_PIXEL_MODE_BGRA) {
        return picture;
    }
    // Every pixel is the mean of the source area under it. The source has alpha multiplied in.
    const FT_Bitmap& bitmap = face_->glyph->bitmap;
    const float ratio = face_->available_sizes[strike].y_ppem / 64.0f / size;
    const float left = face_->glyph->bitmap_left / ratio + look.ShiftX / 4.0f;
    const float top = -face_->glyph->bitmap_top / ratio + look.ShiftY / 4.0f;
    picture.HasColor = true;
    // Rounds outwards so that pixels covered in part are kept: 40 pixels from 1.25 on reach 41.25,
    // which gives Left 1 and Width 41.
    picture.Left = int(std::floor(left));
    picture.Top = int(std::floor(top));
    picture.Width = int(std::ceil(left + bitmap.width / ratio)) - picture.Left;
    picture.Height = int(std::ceil(top + bitmap.rows / ratio)) - picture.Top;
    picture.Pixels.resize(size_t(picture.Width) * picture.Height * 4);
    for (int y = 0; y < picture.Height; ++y) {
        for (int x = 0; x < picture.Width; ++x) {
            // The pixel's corner in the source, where the pixel is `ratio` wide. At the edges it
            // may lie outside: with ratio 1.6 and x0 = -0.4 it ends at 1.2, so column 0 weighs 1
            // and column 1 weighs 0.2.
            const float x0 = (x + picture.Left - left) * ratio, y0 = (y + picture.Top - top) * ratio;
            float sum[4] = {};
            for (int v = std::max(0, int(y0)); v < std::min<float>(bitmap.rows, y0 + ratio); ++v) {
                const float rows = std::min(v + 1.0f, y0 + ratio) - std::max(float(v), y0);
                for (int u = std::max(0, int(x0)); u < std::min<float>(bitmap.width, x0 + ratio); ++u) {
                    const float weight = rows * (std::min(u + 1.0f, x0 + ratio) - std::max(float(u), x0));
                    const uint8_t* source = bitmap.buffer + ptrdiff_t(v) * bitmap.pitch + u * 4;
                    for (int i = 0; i < 4; ++i) sum[i] += weight * source[i];
                }
            }
            uint8_t* target = &picture.Pixels[(size_t(y) * picture.Width + x) * 4];
            const float alpha = sum[3];
            if (alpha <= 0) continue;
            // Divides the alpha out again and turns BGR into RGB: a sum of 100 with alpha 200
            // gives 128. Alpha is divided by the whole area instead, so parts outside the source
            // count as transparent.
            for (int i = 0; i < 3; ++i) target[i] = uint8_t(std::min(255.0f, sum[2 - i] / alpha * 255 + 0.5f));
            target[3] = uint8_t(std::min(255.0f, alpha / (ratio * ratio) + 0.5f));
        }
    }
    return picture;
}

}  // namespace engine
