/*
 * Takes a string with tags apart into UTF-16 text, the source byte of each unit, and stretches
 * that each have one format. A Reader walks the UTF-8 source once; at a '<' it tries to read a
 * tag, and if there is none, the character is taken as a letter. Opening tags change a copy of the
 * current format and are remembered, so that closing one can rebuild the format from those still
 * open. Pictures and line breaks become characters of the text.
 */
#include "engine/text/TextMarkup.h"

#include <unicode/utf16.h>
#include <unicode/utf8.h>

#include <algorithm>
#include <charconv>
#include <cmath>

namespace engine {
namespace {

enum class Kind { Bold, Italic, Underline, Strike, Size, Color, Alpha, KeepTogether, Break, Picture, Effect };

// The effects share one Kind, so a tag is identified by What and Effect together.
struct TagName {
    std::string_view Name;
    Kind What;
    // A tag that lacks its value, or has one it does not take, stays text.
    bool TakesValue = false;
    TextEffect Effect = TextEffect::None;
};
constexpr TagName TAGS[] = {
    {"b", Kind::Bold},
    {"i", Kind::Italic},
    {"u", Kind::Underline},
    {"s", Kind::Strike},
    {"size", Kind::Size, true},
    {"color", Kind::Color, true},
    {"alpha", Kind::Alpha, true},
    {"nobr", Kind::KeepTogether},
    {"br", Kind::Break},
    {"sprite", Kind::Picture, true},
    {"wave", Kind::Effect, false, TextEffect::Wave},
    {"shake", Kind::Effect, false, TextEffect::Shake},
    {"bounce", Kind::Effect, false, TextEffect::Bounce},
    {"pulse", Kind::Effect, false, TextEffect::Pulse},
};

struct ColorName {
    std::string_view Name;
    uint32_t Rgb;
};
constexpr ColorName COLORS[] = {
    {"aqua", 0x00ffff},     {"black", 0x000000},     {"blue", 0x0000ff},   {"brown", 0xa52a2a},   {"cyan", 0x00ffff},
    {"darkblue", 0x0000a0}, {"fuchsia", 0xff00ff},   {"gold", 0xffd700},   {"gray", 0x808080},    {"green", 0x008000},
    {"grey", 0x808080},     {"lightblue", 0xadd8e6}, {"lime", 0x00ff00},   {"magenta", 0xff00ff}, {"maroon", 0x800000},
    {"navy", 0x000080},     {"olive", 0x808000},     {"orange", 0xffa500}, {"pink", 0xffc0cb},    {"purple", 0x800080},
    {"red", 0xff0000},      {"silver", 0xc0c0c0},    {"teal", 0x008080},   {"white", 0xffffff},   {"yellow", 0xffff00},
};

// Folds ASCII letters only; other bytes have to match exactly. Different lengths are never equal.
bool SameIgnoringCase(std::string_view a, std::string_view b) {
    const auto lower = [](char c) { return c >= 'A' && c <= 'Z' ? char(c + 32) : c; };
    return std::equal(a.begin(), a.end(), b.begin(), b.end(), [&](char x, char y) { return lower(x) == lower(y); });
}

// The digits must be hexadecimal to the last one and fit 32 bits; an empty string is refused.
std::optional<uint32_t> ReadHex(std::string_view digits) {
    uint32_t value = 0;
    const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), value, 16);
    if (digits.empty() || error != std::errc() || end != digits.data() + digits.size()) return std::nullopt;
    return value;
}

/** #RGB, #RGBA, #RRGGBB, #RRGGBBAA, or a name. */
std::optional<TextColor> ReadColor(std::string_view text) {
    if (text.starts_with('#')) {
        std::string digits(text.substr(1));
        // Short forms double each digit: #f80 becomes ff8800, then ff8800ff with the opaque alpha
        // added below.
        if (digits.size() == 3 || digits.size() == 4) {
            std::string twice;
            for (const char digit : digits) twice.append(2, digit);
            digits = twice;
        }
        if (digits.size() == 6) digits += "ff";
        const auto value = ReadHex(digits);
        // Five or seven digits are valid hexadecimal too, so the length has to be checked as well.
        if (!value || digits.size() != 8) return std::nullopt;
        return TextColor{uint8_t(*value >> 24), uint8_t(*value >> 16), uint8_t(*value >> 8), uint8_t(*value)};
    }
    for (const ColorName& color : COLORS) {
        if (SameIgnoringCase(text, color.Name)) {
            return TextColor{uint8_t(color.Rgb >> 16), uint8_t(color.Rgb >> 8), uint8_t(color.Rgb), 255};
        }
    }
    return std::nullopt;
}

// Changes the format only when it returns true. Starting from factor 1 and offset 0, "+5" gives 1
// and 5, and "200%" after it gives 2 and 10. A plain "20" sets 0 and 20, which makes the size
// independent of the style.
bool ReadSize(std::string_view text, TextFormat& format) {
    const char sign = text.empty() ? '\0' : text[0];
    const bool relative = sign == '+' || sign == '-';
    if (relative) text.remove_prefix(1);
    float value;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    const std::string_view unit = text.substr(end - text.data());
    // The error is tested first because `value` is not set after a failed read. A second sign, as
    // in "+-5", is caught as a negative value, and from_chars also accepts "inf" and "nan", hence
    // the test for finite numbers.
    if (error != std::errc() || !std::isfinite(value) || value < 0 || value > 10000) return false;
    if (unit == "%" && !relative) {
        format.SizeFactor *= value / 100;
        format.SizeOffset *= value / 100;
    } else if (!unit.empty()) {
        return false;
    } else if (relative) {
        format.SizeOffset += sign == '+' ? value : -value;
    } else {
        format.SizeFactor = 0;
        format.SizeOffset = value;
    }
    return true;
}

class Reader {
  public:
    Reader(std::string_view source, bool literal, const TextLayout::PictureSizes& pictures)
        : source_(source), literal_(literal), pictures_(pictures) {}

    TextMarkup Read() {
        // UTF-16 never needs more units than UTF-8 has bytes, so these reservations suffice.
        result_.Text.reserve(source_.size());
        result_.Bytes.reserve(source_.size() + 1);
        // Later code uses the last stretch without asking whether there is one.
        result_.Stretches.push_back({0, {}});
        while (at_ < source_.size()) {
            // A failed ReadTag has changed nothing, neither the position nor the result, so the
            // '<' can be read as a letter.
            if (literal_ || source_[at_] != '<' || !ReadTag()) ReadLetter();
        }
        result_.Bytes.push_back(uint32_t(at_));
        return std::move(result_);
    }

  private:
    struct OpenTag {
        Kind What;
        std::string_view Value;
        TextEffect Effect;
    };

    void ReadLetter() {
        const auto start = uint32_t(at_);
        UChar32 letter;
        U8_NEXT_OR_FFFD(source_.data(), at_, source_.size(), letter);
        if (letter == '\t') {
            letter = 0x2003;  // a wide space
        } else if ((letter < ' ' && !(letter >= '\n' && letter <= '\r')) ||
                   (letter >= 0x7f && letter < 0xa0 && letter != 0x85)) {
            letter = 0x2060;  // control characters have no picture in any font
        }
        Append(letter, start);
    }

    // A letter above U+FFFF takes two units, and both get the same byte, which keeps Bytes in step
    // with Text.
    void Append(UChar32 letter, uint32_t byte) {
        if (letter > 0xffff) {
            result_.Text += char16_t(U16_LEAD(letter));
            result_.Text += char16_t(U16_TRAIL(letter));
            result_.Bytes.push_back(byte);
        } else {
            result_.Text += char16_t(letter);
        }
        result_.Bytes.push_back(byte);
    }

    /** False when there is no tag here. */
    bool ReadTag() {
        // Limits how far the search for '>' goes, so that many a lone '<' does not scan the whole
        // rest of the string.
        constexpr size_t LONGEST = 200;
        const size_t length = source_.substr(at_, LONGEST).find('>');
        if (length == std::string_view::npos) return false;
        std::string_view inside = source_.substr(at_ + 1, length - 1);
        const bool closes = inside.starts_with('/');
        if (closes) inside.remove_prefix(1);

        // A tag that begins with '#' is short for a color, so #f00 means the same as color=#f00.
        // An empty name counts as color too, which lets a bare slash close the last color.
        const size_t nameEnd = inside.starts_with('#') ? 0 : std::min(inside.find_first_of("= /"), inside.size());
        const std::string_view name = nameEnd == 0 ? "color" : inside.substr(0, nameEnd);
        const auto* tag = std::find_if(std::begin(TAGS), std::end(TAGS),
                                       [&](const TagName& each) { return SameIgnoringCase(each.Name, name); });
        if (tag == std::end(TAGS)) return false;
        if (closes) {
            if (nameEnd != inside.size()) return false;
            Close(*tag);
        } else {
            const std::optional<std::string_view> value = ReadValue(inside.substr(nameEnd));
            if (!value || value->empty() == tag->TakesValue || !Open(*tag, *value)) return false;
        }
        // The position moves only now, so a line break or picture added by Open is recorded at the
        // byte of its '<'.
        at_ += length + 1;
        return true;
    }

    /** What stands behind the name: nothing, "=value", `="value"`, " name=value", and perhaps a slash at the end. */
    static std::optional<std::string_view> ReadValue(std::string_view rest) {
        const auto trim = [&] {
            while (rest.ends_with(' ')) rest.remove_suffix(1);
            while (rest.starts_with(' ')) rest.remove_prefix(1);
        };
        trim();
        // The slash goes before quotes are looked at, so an unquoted value loses a slash at its
        // end and a quoted one keeps it.
        if (rest.ends_with('/')) rest.remove_suffix(1);
        trim();
        if (rest.empty() || rest.starts_with('#')) return rest;
        if (rest.starts_with("name")) rest.remove_prefix(4);
        trim();
        if (!rest.starts_with('=')) return std::nullopt;
        rest.remove_prefix(1);
        trim();
        // The length test keeps a single quote mark from being taken for both the opening and the
        // closing one.
        if (rest.size() >= 2 && (rest[0] == '"' || rest[0] == '\'') && rest.back() == rest[0]) {
            rest = rest.substr(1, rest.size() - 2);
        }
        return rest;
    }

    bool Open(const TagName& tag, std::string_view value) {
        if (tag.What == Kind::Break) {
            Append('\n', uint32_t(at_));
            return true;
        }
        if (tag.What == Kind::Picture) return AddPicture(value);
        // Works on a copy, because Apply clears the color even when it cannot read the new one.
        TextFormat format = result_.Stretches.back().Format;
        if (!Apply(tag.What, value, tag.Effect, format)) return false;
        open_.push_back({tag.What, value, tag.Effect});
        Continue(format);
        return true;
    }

    /** Ends the last tag of its kind; others that were opened meanwhile go on. */
    void Close(const TagName& tag) {
        const auto last = std::find_if(open_.rbegin(), open_.rend(), [&](const OpenTag& each) {
            return each.What == tag.What && each.Effect == tag.Effect;
        });
        // The closing tag is still swallowed when nothing of its kind is open.
        if (last == open_.rend()) return;
        // A reverse iterator's base lies one element further on, hence the step before the
        // conversion.
        open_.erase(std::next(last).base());
        // Starts from the default format and applies the open tags in their order, since an
        // overwritten color or size cannot be undone. Closing blue inside red thus brings red
        // back.
        TextFormat format;
        for (const OpenTag& each : open_) Apply(each.What, each.Value, each.Effect, format);
        Continue(format);
    }

    static bool Apply(Kind what, std::string_view value, TextEffect effect, TextFormat& format) {
        switch (what) {
            case Kind::Bold:
                format.Bold = true;
                return true;
            case Kind::Italic:
                format.Italic = true;
                return true;
            case Kind::Underline:
                format.Underline = true;
                return true;
            case Kind::Strike:
                format.Strike = true;
                return true;
            case Kind::KeepTogether:
                format.KeepTogether = true;
                return true;
            case Kind::Effect:
                format.Effect = effect;
                return true;
            case Kind::Size:
                return ReadSize(value, format);
            case Kind::Color:
                format.Color = ReadColor(value);
                // A new color brings its own alpha, so an alpha tag counts only when it stands
                // inside the color tag.
                format.Alpha.reset();
                return format.Color.has_value();
            case Kind::Alpha: {
                const auto alpha = value.size() == 3 && value[0] == '#' ? ReadHex(value.substr(1)) : std::nullopt;
                if (alpha) format.Alpha = uint8_t(*alpha);
                return alpha.has_value();
            }
            case Kind::Break:
            case Kind::Picture:
                break;
        }
        return false;
    }

    bool AddPicture(std::string_view name) {
        const std::optional<TextSize> size = pictures_ ? pictures_(name) : std::nullopt;
        // Without a known size the tag is not accepted and stays in the text.
        if (!size) return false;
        const TextFormat around = result_.Stretches.back().Format;
        TextFormat format = around;
        format.Picture = int(result_.Pictures.size());
        result_.Pictures.push_back({std::string(name), *size});
        // The picture gets a stretch of its own for its one placeholder character; the format
        // around it resumes right after.
        Continue(format);
        Append(0xfffc, uint32_t(at_));
        Continue(around);
        return true;
    }

    // If no text was added since the last change, that stretch is overwritten. So no stretch
    // before the last is empty, and their starts strictly rise.
    void Continue(const TextFormat& format) {
        if (result_.Stretches.back().Start == result_.Text.size()) {
            result_.Stretches.back().Format = format;
        } else {
            result_.Stretches.push_back({result_.Text.size(), format});
        }
    }

    const std::string_view source_;
    const bool literal_;
    const TextLayout::PictureSizes& pictures_;
    size_t at_ = 0;
    // In the order of opening. The values are views into the source, which must outlive the
    // reader.
    std::vector<OpenTag> open_;
    TextMarkup result_;
};

}  // namespace

TextMarkup ReadMarkup(std::string_view source, bool literal, const TextLayout::PictureSizes& pictures) {
    return Reader(source, literal, pictures).Read();
}

}  // namespace engine
