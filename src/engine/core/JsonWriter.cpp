#include "engine/core/JsonWriter.h"

#include <array>
#include <charconv>
#include <cmath>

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

void JsonWriter::Quote(std::string_view value) {
    static constexpr char hex[] = "0123456789abcdef";
    text_ += '"';
    size_t plain = 0;
    for (size_t i = 0; i < value.size(); ++i) {
        const unsigned char c = value[i];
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
