#include "json/Document.h"

#include <charconv>
#include <cmath>
#include <limits>

#include "json/FileError.h"

namespace jsontext {

namespace {

constexpr int MAX_DEPTH = 64;
constexpr double LARGEST_NUMBER = 1e9;

void AppendUtf8(std::string& text, std::uint32_t code) {
    if (code < 0x80) {
        text += static_cast<char>(code);
        return;
    }
    const int following = code < 0x800 ? 1 : code < 0x10000 ? 2 : 3;
    constexpr int FIRST[] = {0, 0xC0, 0xE0, 0xF0};
    text += static_cast<char>(FIRST[following] | (code >> (6 * following)));
    for (int i = following - 1; i >= 0; --i) text += static_cast<char>(0x80 | ((code >> (6 * i)) & 0x3F));
}

}  // namespace

class Reader {
  public:
    Reader(Document& document, std::string_view text)
        : document_(document), begin_(text.data()), at_(begin_), end_(begin_ + text.size()) {}

    void Read() {
        if (static_cast<std::size_t>(end_ - begin_) > std::numeric_limits<std::uint32_t>::max()) Fail("is too long");
        document_.nodes_.reserve((end_ - begin_) / 6);
        if (std::string_view(begin_, end_).starts_with("\xEF\xBB\xBF")) at_ += 3;
        ReadValue(0);
        SkipBlanks();
        if (at_ != end_) Fail("text after the end of the value");
    }

  private:
    using Kind = Document::Kind;

    [[noreturn]] void Fail(const std::string& reason) const {
        int line = 1;
        const char* lineStart = begin_;
        for (const char* c = begin_; c != at_; ++c) {
            if (*c == '\n') ++line, lineStart = c + 1;
        }
        throw FileError(document_.file_,
                        "line " + std::to_string(line) + ", column " + std::to_string(at_ - lineStart + 1), reason);
    }

    void SkipBlanks() {
        while (at_ != end_ && (*at_ == ' ' || *at_ == '\n' || *at_ == '\r' || *at_ == '\t')) ++at_;
    }
    /** The next character that is no blank; 0 at the end. */
    char Peek() {
        SkipBlanks();
        return at_ == end_ ? '\0' : *at_;
    }
    bool Take(char expected) {
        if (Peek() != expected) return false;
        ++at_;
        return true;
    }

    std::size_t Add(Kind kind) {
        Document::Node node;
        node.Text = nullptr;
        node.Extent = 0;
        node.Type = kind;
        document_.nodes_.push_back(node);
        return document_.nodes_.size() - 1;
    }

    void ReadValue(int depth) {
        switch (Peek()) {
            case '{':
                return ReadChildren(Kind::Object, '}', depth);
            case '[':
                return ReadChildren(Kind::Array, ']', depth);
            case '"':
                return ReadText();
            case 't':
                return ReadWord("true", Kind::True);
            case 'f':
                return ReadWord("false", Kind::False);
            case 'n':
                return ReadWord("null", Kind::Null);
            default:
                return ReadNumber();
        }
    }

    void ReadChildren(Kind kind, char close, int depth) {
        if (depth == MAX_DEPTH) Fail("values are nested too deeply");
        ++at_;
        const std::size_t parent = Add(kind);
        std::uint32_t count = 0;
        if (!Take(close)) {
            do {
                if (kind == Kind::Object) {
                    if (Peek() != '"') Fail("expected the name of a member");
                    ReadText();
                    if (!Take(':')) Fail("expected ':'");
                }
                ReadValue(depth + 1);
                ++count;
            } while (Take(','));
            if (!Take(close)) Fail(std::string("expected ',' or '") + close + "'");
        }
        document_.nodes_[parent].Count = count;
        document_.nodes_[parent].Extent = static_cast<std::uint32_t>(document_.nodes_.size());
    }

    void ReadWord(std::string_view word, Kind kind) {
        if (!std::string_view(at_, end_).starts_with(word)) Fail("expected a value");
        at_ += word.size();
        Add(kind);
    }

    void ReadNumber() {
        const char* const start = at_;
        const auto skipDigits = [this] {
            const char* const first = at_;
            while (at_ != end_ && *at_ >= '0' && *at_ <= '9') ++at_;
            return at_ != first;
        };
        const auto skip = [this](std::string_view signs) {
            const bool isThere = at_ != end_ && signs.find(*at_) != signs.npos;
            at_ += isThere;
            return isThere;
        };
        skip("-");
        if (!skipDigits()) Fail("expected a value");
        if (skip(".")) skipDigits();
        if (skip("eE")) {
            skip("+-");
            if (!skipDigits()) Fail("expected an exponent");
        }
        AddText(Kind::Number, {start, at_});
    }

    void AddText(Kind kind, std::string_view text) {
        Document::Node& node = document_.nodes_[Add(kind)];
        node.Text = text.data();
        node.Extent = static_cast<std::uint32_t>(text.size());
    }

    void ReadText() {
        const char* start = ++at_;
        while (at_ != end_ && *at_ != '"' && *at_ != '\\') ++at_;
        std::string_view text(start, at_);
        if (at_ != end_ && *at_ == '\\') text = document_.unescaped_.emplace_back(ReadEscaped(std::string(text)));
        if (at_ == end_) Fail("a text without an end");
        ++at_;
        AddText(Kind::Text, text);
    }

    std::string ReadEscaped(std::string text) {
        while (at_ != end_ && *at_ != '"') {
            if (*at_ != '\\') {
                text += *at_++;
                continue;
            }
            if (++at_ == end_) break;
            constexpr std::string_view ESCAPES = "\"\\/bfnrt", MEANINGS = "\"\\/\b\f\n\r\t";
            const char escape = *at_++;
            if (escape == 'u') {
                AppendUtf8(text, ReadCodePoint());
            } else if (const auto i = ESCAPES.find(escape); i != ESCAPES.npos) {
                text += MEANINGS[i];
            } else {
                Fail("an unknown escape in a text");
            }
        }
        return text;
    }

    std::uint32_t ReadCodePoint() {
        constexpr std::uint32_t REPLACEMENT = 0xFFFD;
        const std::uint32_t first = ReadHex();
        if (first < 0xD800 || first >= 0xE000) return first;
        if (first >= 0xDC00 || !std::string_view(at_, end_).starts_with("\\u")) return REPLACEMENT;
        at_ += 2;
        const std::uint32_t second = ReadHex();
        if (second < 0xDC00 || second >= 0xE000) return REPLACEMENT;
        return 0x10000 + ((first - 0xD800) << 10) + (second - 0xDC00);
    }

    std::uint32_t ReadHex() {
        std::uint32_t code = 0;
        if (end_ - at_ < 4 || std::from_chars(at_, at_ + 4, code, 16).ptr != at_ + 4) Fail("expected four hex digits");
        at_ += 4;
        return code;
    }

    Document& document_;
    const char *begin_, *at_, *end_;
};

Document::Document(std::string file, std::string_view text) : file_(std::move(file)) { Reader(*this, text).Read(); }

Value Document::Root() const { return {this, 0}; }

std::string Document::PlaceOf(std::uint32_t node) const {
    std::string place;
    for (std::uint32_t parent = 0; parent < node;) {
        const bool keyed = nodes_[parent].Type == Kind::Object;
        std::uint32_t child = parent + 1 + keyed;
        for (int i = 0;; ++i) {
            if (const std::uint32_t next = After(child); next <= node) {
                child = next + keyed;
                continue;
            }
            if (keyed) {
                if (!place.empty()) place += '.';
                place.append(nodes_[child - 1].Text, nodes_[child - 1].Extent);
            } else {
                place += '[' + std::to_string(i) + ']';
            }
            break;
        }
        parent = child;
    }
    return place.empty() ? "top level" : place;
}

void Value::Fail(const std::string& reason) const {
    throw FileError(document_->file_, document_->PlaceOf(node_),
                    Exists() ? reason : "'" + std::string(missing_) + "' is missing");
}

const Document::Node& Value::Expect(Kind kind, const char* name) const {
    if (!Is(kind)) Fail(std::string("expected ") + name);
    return document_->nodes_[node_];
}

Value Value::operator[](std::string_view member) const {
    if (!Exists()) return *this;
    for (const auto& [key, value] : Members()) {
        if (key == member && !value.Is(Kind::Null)) return value;
    }
    return {document_, node_, member};
}

std::string_view Value::Digits() const {
    const Document::Node& node = Expect(Kind::Number, "a number");
    return {node.Text, node.Extent};
}

double Value::NumberUpTo(double largest) const {
    const std::string_view digits = Digits();
    double number = 0;
    const auto error = std::from_chars(digits.data(), digits.data() + digits.size(), number).ec;
    if (error != std::errc() || std::abs(number) > largest) Fail("the number is too large");
    return number;
}

double Value::PreciseNumber(double absent) const { return Exists() ? NumberUpTo(LARGEST_NUMBER) : absent; }
float Value::Number() const { return static_cast<float>(NumberUpTo(LARGEST_NUMBER)); }
int Value::Integer(int absent) const {
    return Exists() ? static_cast<int>(NumberUpTo(std::numeric_limits<int>::max())) : absent;
}

bool Value::IsInteger() const { return Is(Kind::Number) && Digits().find_first_of(".eE") == std::string_view::npos; }
std::int64_t Value::Integer() const {
    const std::string_view digits = Digits();
    const char* const end = digits.data() + digits.size();
    std::int64_t number = 0;
    const auto [stop, error] = std::from_chars(digits.data(), end, number);
    if (error != std::errc() || stop != end) Fail("expected a whole number");
    return number;
}

std::uint32_t Value::Count() const {
    const std::int64_t number = Integer();
    if (number < 0 || number > std::numeric_limits<std::uint32_t>::max()) Fail("expected a number from 0 on");
    return static_cast<std::uint32_t>(number);
}

bool Value::Bool(bool absent) const {
    if (!Exists()) return absent;
    return Is(Kind::True) || (Expect(Kind::False, "true or false"), false);
}

std::string_view Value::Text() const {
    const Document::Node& node = Expect(Kind::Text, "a text");
    return {node.Text, node.Extent};
}

Value::Range Value::Children(Kind kind, const char* name) const {
    if (!Exists()) return {{document_, 0, false}, {document_, 0, false}};
    const bool keyed = kind == Kind::Object;
    return {{document_, node_ + 1, keyed}, {document_, Expect(kind, name).Extent, keyed}};
}
Value::Range Value::Elements() const { return Children(Kind::Array, "a list"); }
Value::Range Value::Members() const { return Children(Kind::Object, "an object"); }

Member Value::Iterator::operator*() const {
    if (!keyed_) return {{}, {document_, node_}};
    const Document::Node& key = document_->nodes_[node_];
    return {{key.Text, key.Extent}, {document_, node_ + 1}};
}

}  // namespace jsontext
