#include "engine/core/JsonWriter.h"

#include <array>
#include <bit>
#include <charconv>
#include <cmath>
#include <cstring>

namespace engine {

void JsonWriter::NewLine() {
    if (!indented_) return;
    text_ += '\n';
    text_.append(depth_ * 2, ' ');
}

void JsonWriter::Separate() {
    if (std::exchange(afterKey_, false)) return;
    if (!first_) text_ += ',';
    if (depth_ > 0) NewLine();
    first_ = false;
}

void JsonWriter::Open(char bracket) {
    Separate();
    text_ += bracket;
    ++depth_;
    first_ = true;
}

void JsonWriter::Close(char bracket) {
    --depth_;
    if (!first_) NewLine();
    text_ += bracket;
    first_ = false;
}

void JsonWriter::Key(std::string_view name) {
    Separate();
    Quote(name);
    text_ += indented_ ? ": " : ":";
    afterKey_ = true;
}

void JsonWriter::Null() {
    Separate();
    text_ += "null";
}

void JsonWriter::Bool(bool value) {
    Separate();
    text_ += value ? "true" : "false";
}

template <class Number>
void JsonWriter::Digits(Number value, bool isFloat) {
    Separate();
    std::array<char, 32> buffer;
    const auto end = std::to_chars(buffer.data(), buffer.data() + buffer.size(), value).ptr;
    const std::string_view digits(buffer.data(), end - buffer.data());
    text_ += digits;
    if (isFloat && digits.find_first_of(".e") == std::string_view::npos) text_ += ".0";
}

void JsonWriter::Integer(int64_t value) { Digits(value, false); }
void JsonWriter::Integer(uint64_t value) { Digits(value, false); }
void JsonWriter::Float(double value) { std::isfinite(value) ? Digits(value, true) : Null(); }
void JsonWriter::Float(float value) { std::isfinite(value) ? Digits(value, true) : Null(); }

void JsonWriter::Text(std::string_view value) {
    Separate();
    Quote(value);
}

/** Length in bytes of the character at the beginning of `text`; 0 when it is no valid UTF-8. */
static size_t LengthOfCharacter(std::string_view text) {
    const auto at = [&](size_t i) { return i < text.size() ? static_cast<unsigned char>(text[i]) : 0u; };
    const unsigned first = at(0);
    if (first < 0x80) return 1;
    const size_t length = first < 0xC2 ? 0 : first < 0xE0 ? 2 : first < 0xF0 ? 3 : first < 0xF5 ? 4 : 0;
    for (size_t i = 1; i < length; ++i) {
        if ((at(i) & 0xC0) != 0x80) return 0;
    }
    // A longer form than needed, half of a surrogate pair, or beyond the last character.
    const bool isWrong = (first == 0xE0 && at(1) < 0xA0) || (first == 0xED && at(1) >= 0xA0) ||
                         (first == 0xF0 && at(1) < 0x90) || (first == 0xF4 && at(1) >= 0x90);
    return isWrong ? 0 : length;
}

/** How many bytes at the beginning stand in JSON as they are. The last few may be left out. */
static size_t CountPlain(std::string_view text) {
    constexpr uint64_t each = 0x0101010101010101, highs = 0x80 * each;
    const auto zeros = [](uint64_t eight) { return (eight - each) & ~eight; };
    size_t count = 0;
    for (uint64_t eight; count + sizeof eight <= text.size(); count += sizeof eight) {
        std::memcpy(&eight, text.data() + count, sizeof eight);
        const uint64_t special = eight | (eight - 0x20 * each) | zeros(eight ^ '"' * each) | zeros(eight ^ '\\' * each);
        if (special & highs) return count + std::countr_zero(special & highs) / 8;
    }
    return count;
}

void JsonWriter::Quote(std::string_view value) {
    static constexpr char hex[] = "0123456789abcdef";
    constexpr size_t longText = 64;
    if (digest_) {
        const auto append = [&](size_t number) { text_.append(reinterpret_cast<const char*>(&number), sizeof number); };
        // In a digest, a text's length stands before it, so it needs no escapes.
        append(value.size());
        value.size() > longText ? append(std::hash<std::string_view>()(value)) : (void)text_.append(value);
        return;
    }
    text_ += '"';
    size_t plain = 0;
    for (size_t i = CountPlain(value); i < value.size(); i += 1 + CountPlain(value.substr(i + 1))) {
        const unsigned char c = value[i];
        if (c >= 0x80) {
            if (const size_t length = LengthOfCharacter(value.substr(i))) {
                i += length - 1;
                continue;
            }
            text_.append(value, plain, i - plain);
            text_ += "\uFFFD";
            plain = i + 1;
            continue;
        }
        if (c >= 0x20 && c != '"' && c != '\\') continue;
        text_.append(value, plain, i - plain);
        plain = i + 1;
        text_ += '\\';
        switch (c) {
            case '"':
            case '\\':
                text_ += static_cast<char>(c);
                break;
            case '\n':
                text_ += 'n';
                break;
            case '\r':
                text_ += 'r';
                break;
            case '\t':
                text_ += 't';
                break;
            default:
                text_ += "u00";
                text_ += hex[c >> 4];
                text_ += hex[c & 15];
        }
    }
    text_.append(value, plain);
    text_ += '"';
}

void JsonWriter::Value(const boost::json::value& value) {
    using boost::json::kind;
    switch (value.kind()) {
        case kind::null:
            Null();
            break;
        case kind::bool_:
            Bool(value.get_bool());
            break;
        case kind::int64:
            Integer(value.get_int64());
            break;
        case kind::uint64:
            Integer(value.get_uint64());
            break;
        case kind::double_:
            Float(value.get_double());
            break;
        case kind::string:
            Text(value.get_string());
            break;
        case kind::array:
            BeginList();
            for (const auto& element : value.get_array()) Value(element);
            EndList();
            break;
        case kind::object:
            BeginObject();
            for (const auto& [name, member] : value.get_object()) {
                Key(name);
                Value(member);
            }
            EndObject();
            break;
    }
}

}  // namespace engine
