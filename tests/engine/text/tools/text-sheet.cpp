// Draws texts to look at: text-sheet OUT.png [PIXELS_PER_UNIT [WIDTH [TIME]]] < SHEET
// Each line of the sheet is "LANGUAGE SIZE OPTIONS | TEXT", see ../languages.txt.

#include <png.h>

#include <cmath>
#include <iostream>
#include <sstream>

#include "engine/text/FontLibrary.h"
#include "engine/text/GlyphAtlas.h"
#include "engine/text/TextLayout.h"

using namespace engine;

namespace {

struct Canvas {
    int Width, Height;
    std::vector<float> Pixels;

    Canvas(int width, int height) : Width(width), Height(height), Pixels(size_t(width) * height * 3, 1.0f) {}

    void Blend(int x, int y, TextColor color, float alpha) {
        if (x < 0 || y < 0 || x >= Width || y >= Height) return;
        float* pixel = &Pixels[(size_t(y) * Width + x) * 3];
        const float channels[] = {color.R / 255.0f, color.G / 255.0f, color.B / 255.0f};
        for (int i = 0; i < 3; ++i) pixel[i] += (channels[i] - pixel[i]) * alpha * (color.A / 255.0f);
    }
};

void Draw(Canvas& canvas, const std::vector<GlyphAtlas::Page>& pages, const TextQuad& quad, float scale, int left,
          int top) {
    const auto pixel = [&](float units) { return int(std::lround(units * scale)); };
    const int x0 = pixel(quad.Position.Left), x1 = pixel(quad.Position.Right);
    const int y0 = pixel(quad.Position.Top), y1 = pixel(quad.Position.Bottom);
    for (int y = y0; y < y1; ++y) {
        for (int x = x0; x < x1; ++x) {
            if (quad.Page < 0) {
                canvas.Blend(left + x, top + y, {200, 80, 160, 255}, 1);
                continue;
            }
            const GlyphAtlas::Page& page = pages[quad.Page];
            const auto at = [&](float from, float to, int i, int count) {
                return int((from + (to - from) * (i + 0.5f) / count) * page.Size);
            };
            const size_t source = size_t(at(quad.Uv.Top, quad.Uv.Bottom, y - y0, y1 - y0)) * page.Size +
                                  at(quad.Uv.Left, quad.Uv.Right, x - x0, x1 - x0);
            const uint8_t* bytes = &page.Pixels[page.HasColor ? source * 4 : source];
            const TextColor color = page.HasColor ? TextColor{bytes[0], bytes[1], bytes[2], quad.Color.A} : quad.Color;
            canvas.Blend(left + x, top + y, color, bytes[page.HasColor ? 3 : 0] / 255.0f);
        }
    }
}

}  // namespace

int main(int count, char** arguments) {
    if (count < 2) {
        std::cerr << "text-sheet OUT.png [PIXELS_PER_UNIT [WIDTH [TIME]]] < SHEET\n";
        return 1;
    }
    const float scale = count > 2 ? std::stof(arguments[2]) : 1;
    const float width = count > 3 ? std::stof(arguments[3]) : 600;
    const std::optional<double> time = count > 4 ? std::optional(std::stod(arguments[4])) : std::nullopt;
    constexpr float MARGIN = 10;

    FontLibrary fonts;
    GlyphAtlas atlas;
    std::vector<TextLayout> texts;
    float height = MARGIN;
    for (std::string line; std::getline(std::cin, line);) {
        const size_t bar = line.find(" | ");
        if (bar == line.npos) continue;
        std::istringstream head(line.substr(0, bar));
        TextStyle style;
        style.Color = {20, 20, 30, 255};
        head >> style.Language >> style.Size;
        for (std::string option; head >> option;) {
            if (option == "bold") style.Bold = true;
            if (option == "italic") style.Italic = true;
            if (option == "center") style.Align = TextAlign::Center;
            if (option == "oneline") style.Wrap = false, style.Overflow = TextOverflow::Ellipsis;
            if (option == "serif") style.Family = "Noto Serif";
            if (option == "nastaliq") style.Family = "Noto Nastaliq Urdu";
            if (option == "outline") style.Outline.Width = 2, style.Color = {255, 255, 255, 255};
            if (option == "shadow") style.Shadow = {2, 2, 4, {0, 0, 0, 200}};
        }
        TextLayout& text = texts.emplace_back(fonts, [](std::string_view) { return TextSize{1.2f, 1.2f}; });
        text.SetStyle(style);
        text.SetText(line.substr(bar + 3));
        text.SetBox({width - 2 * MARGIN, std::numeric_limits<float>::infinity()});
        height += text.Size().Height + MARGIN;
    }

    Canvas canvas(int(width * scale), int(height * scale));
    std::vector<std::vector<TextQuad>> quads;
    for (TextLayout& text : texts) quads.push_back(text.Quads(atlas, scale, time));
    std::vector<GlyphAtlas::Page> pages;
    atlas.Upload([&](int, const GlyphAtlas::Page& page, GlyphAtlas::Rows) { pages.push_back(page); });
    float top = MARGIN;
    for (size_t i = 0; i < texts.size(); ++i) {
        for (const TextQuad& quad : quads[i]) {
            Draw(canvas, pages, quad, scale, int(MARGIN * scale), int(std::lround(top * scale)));
        }
        top += texts[i].Size().Height + MARGIN;
    }

    std::vector<uint8_t> bytes;
    for (const float value : canvas.Pixels) bytes.push_back(uint8_t(std::lround(value * 255)));
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = uint32_t(canvas.Width);
    image.height = uint32_t(canvas.Height);
    image.format = PNG_FORMAT_RGB;
    if (!png_image_write_to_file(&image, arguments[1], false, bytes.data(), 0, nullptr)) {
        std::cerr << image.message << "\n";
        return 1;
    }
}
