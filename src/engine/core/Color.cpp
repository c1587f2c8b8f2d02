/*
 * Converts between colors and their text, for code and for JSON. Names lead to a hex text that
 * goes through the same parser as any other, and the JSON form only wraps Parse and ToText.
 */
#include "engine/core/Color.h"

#include <algorithm>
#include <cmath>

namespace engine {
namespace {

// Each value starts with '#', so Parse calls itself just once for a name.
constexpr std::pair<std::string_view, std::string_view> NAMES[] = {
    {"black", "#000000"},  {"white", "#ffffff"},     {"clear", "#00000000"}, {"red", "#ff0000"},
    {"green", "#008000"},  {"lime", "#00ff00"},      {"blue", "#0000ff"},    {"yellow", "#ffff00"},
    {"cyan", "#00ffff"},   {"aqua", "#00ffff"},      {"magenta", "#ff00ff"}, {"fuchsia", "#ff00ff"},
    {"orange", "#ffa500"}, {"purple", "#800080"},    {"brown", "#a52a2a"},   {"grey", "#808080"},
    {"gray", "#808080"},   {"silver", "#c0c0c0"},    {"navy", "#000080"},    {"darkblue", "#0000a0"},
    {"teal", "#008080"},   {"lightblue", "#add8e6"}, {"olive", "#808000"},   {"maroon", "#800000"},
    {"pink", "#ffc0cb"},
};

int HexDigit(char c) {
    if (c >= '0' && c <= '9') return c - '0';
    if (c >= 'a' && c <= 'f') return c - 'a' + 10;
    if (c >= 'A' && c <= 'F') return c - 'A' + 10;
    return -1;
}

}  // namespace

std::optional<Color> Color::Parse(std::string_view text) {
    if (!text.starts_with('#')) {
        for (const auto& [name, value] : NAMES) {
            if (detail::SameIgnoringCase(text, name)) return Parse(value);
        }
        return std::nullopt;
    }
    text.remove_prefix(1);
    const bool isShort = text.size() == 3 || text.size() == 4;
    // With these lengths the loop below fills three or four parts and stays inside the array.
    if (!isShort && text.size() != 6 && text.size() != 8) return std::nullopt;
    // Alpha stays 1 when the text names only three parts.
    float parts[4] = {1, 1, 1, 1};
    const size_t width = isShort ? 1 : 2;
    for (size_t i = 0; i * width < text.size(); ++i) {
        // With a width of 1 both indices meet on the same digit, which doubles it: "#F80" gives
        // 255, 136 and 0.
        const int high = HexDigit(text[i * width]), low = HexDigit(text[i * width + width - 1]);
        if (high < 0 || low < 0) return std::nullopt;
        parts[i] = static_cast<float>(high * 16 + low) / 255;
    }
    return Color{parts[0], parts[1], parts[2], parts[3]};
}

std::string Color::ToText() const {
    std::string text = "#";
    for (const float part : {R, G, B, A}) {
        // Clamped, as a larger value would index past the digits; rounded, so that a part read
        // from a byte gives the same byte again. 0.5 becomes 127.5, then 128, written "80".
        const int value = static_cast<int>(std::lround(std::clamp(part, 0.0f, 1.0f) * 255));
        text += "0123456789ABCDEF"[value / 16];
        text += "0123456789ABCDEF"[value % 16];
    }
    return text;
}

void JsonForm<Color>::Read(const json::value& from, Color& into) {
    const auto color = from.is_string() ? Color::Parse(from.get_string()) : std::nullopt;
    // The next line reads the color, so this relies on FailJson not returning.
    if (!color) detail::FailJson("a color like #FFB65C", from);
    into = *color;
}

void JsonForm<Color>::Write(JsonWriter& writer, const Color& value) { writer.Text(value.ToText()); }

}  // namespace engine
