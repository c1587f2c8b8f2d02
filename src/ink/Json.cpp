#include "ink/Json.h"

#include <charconv>

#include "ink/Error.h"
#include "ink/Value.h"

namespace ink::json {
namespace {

class Reader {
  public:
    explicit Reader(std::string_view text) : text_(text) {}

    Value ReadAll() {
        Value value = ReadValue(0);
        if (Next() != '\0') Fail();
        return value;
    }

  private:
    static constexpr int DEEPEST = 50;

    [[noreturn]] static void Fail() { throw Error("This is not a saved story: the JSON text is malformed"); }

    char Next() {
        while (position_ < text_.size() &&
               std::string_view(" \t\r\n").find(text_[position_]) != std::string_view::npos) {
            ++position_;
        }
        return position_ < text_.size() ? text_[position_] : '\0';
    }
    bool Skip(char sign) {
        if (Next() != sign) return false;
        ++position_;
        return true;
    }
    void Expect(char sign) {
        if (!Skip(sign)) Fail();
    }
    bool SkipWord(std::string_view word) {
        if (!text_.substr(position_).starts_with(word)) return false;
        position_ += word.size();
        return true;
    }

    Value ReadValue(int depth) {
        if (depth > DEEPEST) Fail();
        switch (Next()) {
            case '{': {
                ++position_;
                Object object;
                while (!Skip('}')) {
                    if (!object.empty()) Expect(',');
                    std::string key = ReadString();
                    Expect(':');
                    object.emplace_back(std::move(key), ReadValue(depth + 1));
                }
                return {std::move(object)};
            }
            case '[': {
                ++position_;
                Array array;
                while (!Skip(']')) {
                    if (!array.empty()) Expect(',');
                    array.push_back(ReadValue(depth + 1));
                }
                return {std::move(array)};
            }
            case '"':
                return {ReadString()};
            default:
                break;
        }
        if (SkipWord("true")) return {true};
        if (SkipWord("false")) return {false};
        if (SkipWord("null")) return {};
        return ReadNumber();
    }

    Value ReadNumber() {
        const size_t start = position_;
        while (position_ < text_.size() &&
               std::string_view("+-.0123456789eE").find(text_[position_]) != std::string_view::npos) {
            ++position_;
        }
        const std::string_view digits = text_.substr(start, position_ - start);
        if (digits.find_first_of(".eE") == digits.npos) {
            int64_t number = 0;
            const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), number);
            if (error != std::errc() || end != digits.data() + digits.size()) Fail();
            return {number};
        }
        const std::optional<float> number = ParseFloat(digits);
        if (!number) Fail();
        return {*number};
    }

    std::string ReadString() {
        Expect('"');
        std::string text;
        for (;;) {
            const size_t end = text_.find_first_of("\"\\", position_);
            if (end == text_.npos) Fail();
            text.append(text_, position_, end - position_);
            position_ = end + 1;
            if (text_[end] == '"') return text;
            ReadEscape(text);
        }
    }

    void ReadEscape(std::string& text) {
        if (position_ == text_.size()) Fail();
        const char c = text_[position_++];
        static constexpr std::string_view NAMES = "\"\\/bfnrt", MEANINGS = "\"\\/\b\f\n\r\t";
        if (const size_t found = NAMES.find(c); found != NAMES.npos) {
            text += MEANINGS[found];
            return;
        }
        if (c != 'u') Fail();
        uint32_t character = ReadHex();
        if (character >= 0xD800 && character < 0xDC00 && SkipWord("\\u")) {
            const uint32_t second = ReadHex();
            if (second < 0xDC00 || second > 0xDFFF) Fail();
            character = 0x10000 + ((character - 0xD800) << 10) + (second - 0xDC00);
        }
        if (character < 0x80) {
            text += static_cast<char>(character);
        } else if (character < 0x800) {
            text += {static_cast<char>(0xC0 | character >> 6), static_cast<char>(0x80 | (character & 0x3F))};
        } else if (character < 0x10000) {
            text += {static_cast<char>(0xE0 | character >> 12), static_cast<char>(0x80 | (character >> 6 & 0x3F)),
                     static_cast<char>(0x80 | (character & 0x3F))};
        } else {
            text += {static_cast<char>(0xF0 | character >> 18), static_cast<char>(0x80 | (character >> 12 & 0x3F)),
                     static_cast<char>(0x80 | (character >> 6 & 0x3F)), static_cast<char>(0x80 | (character & 0x3F))};
        }
    }

    uint32_t ReadHex() {
        if (text_.size() - position_ < 4) Fail();
        uint32_t number = 0;
        const char* const start = text_.data() + position_;
        if (std::from_chars(start, start + 4, number, 16).ptr != start + 4) Fail();
        position_ += 4;
        return number;
    }

    std::string_view text_;
    size_t position_ = 0;
};

}  // namespace

void Value::FailType() { throw Error("This is not a saved story: something in it has the wrong type"); }

uint32_t Value::AsCount() const {
    const int64_t number = As<int64_t>();
    if (number < 0 || number > 0xFFFFFFFF) FailType();
    return static_cast<uint32_t>(number);
}

const Value& Value::operator[](std::string_view key) const {
    static const Value none;
    for (const auto& [name, value] : As<Object>()) {
        if (name == key) return value;
    }
    return none;
}

Value Parse(std::string_view text) { return Reader(text).ReadAll(); }

void WriteString(std::string& out, std::string_view text) {
    out += '"';
    for (const char c : text) {
        if (c == '"' || c == '\\') {
            out += '\\';
            out += c;
        } else if (c == '\n') {
            out += "\\n";
        } else if (static_cast<uint8_t>(c) < 0x20) {
            static constexpr char DIGITS[] = "0123456789abcdef";
            out += "\\u00";
            out += DIGITS[c >> 4];
            out += DIGITS[c & 15];
        } else {
            out += c;
        }
    }
    out += '"';
}

void WriteNumber(std::string& out, int64_t number) {
    char buffer[24];
    out.append(buffer, std::to_chars(buffer, buffer + sizeof buffer, number).ptr);
}

void WriteNumber(std::string& out, float number) {
    char buffer[64];
    const std::string_view text(
        buffer, static_cast<size_t>(
                    std::to_chars(buffer, buffer + sizeof buffer, number, std::chars_format::scientific).ptr - buffer));
    out += text;
}

}  // namespace ink::json
