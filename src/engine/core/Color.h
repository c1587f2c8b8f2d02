#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/core/Json.h"

namespace engine {

/** Each from 0 to 1; alpha is not multiplied in. */
struct Color {
    float R = 1, G = 1, B = 1, A = 1;

    /** "#RGB", "#RGBA", "#RRGGBB", "#RRGGBBAA" or one of the usual names, in any case. */
    static std::optional<Color> Parse(std::string_view text);
    /** "#RRGGBBAA". */
    std::string ToText() const;

    Color WithAlpha(float alpha) const { return {R, G, B, alpha}; }
    friend Color operator*(Color a, Color b) { return {a.R * b.R, a.G * b.G, a.B * b.B, a.A * b.A}; }
    friend bool operator==(const Color&, const Color&) = default;
};

/** In files a color is a text that Parse reads. */
template <>
struct JsonForm<Color> {
    static void Read(const json::value& from, Color& into);
    static void Write(JsonWriter& writer, const Color& value);
};

}  // namespace engine
