/*
 * Parses a JSON text in one recursive pass into a flat array of nodes, and reads that array
 * through small values that hold just a document and an index. Containers store the index of the
 * node after their last descendant, so a walk over siblings skips whole subtrees in one step.
 * Texts without escapes stay views into the source; the others are decoded into strings that the
 * document owns. Errors of syntax are placed by line and column, later ones by the path that
 * PlaceOf finds from the node's index.
 */
#include "skeleton/Json.h"

#include <charconv>
#include <cmath>
#include <limits>

#include "skeleton/FileError.h"

namespace skeleton {

namespace {

// Bounds the recursion of ReadValue and ReadChildren. The outermost container has depth 0, so 64
// may be nested and the 65th is refused.
constexpr int MAX_DEPTH = 64;
// Holds for Number and PreciseNumber; Integer has the range of int as its limit instead.
constexpr double LARGEST_NUMBER = 1e9;

// The first byte carries the length mark and the top bits, each following byte six more. 0xE9 has
// one following byte: 0xC0 | 3 gives C3, then 0x80 | 0x29 gives A9.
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

class JsonReader {
  public:
    JsonReader(JsonDocument& document, std::string_view text)
        : document_(document), begin_(text.data()), at_(begin_), end_(begin_ + text.size()) {}

    void Read() {
        // Extents and node indices have 32 bits. Each node takes at least one byte of text, so
        // this bounds their number too.
        if (static_cast<std::size_t>(end_ - begin_) > std::numeric_limits<std::uint32_t>::max()) Fail("is too long");
        // A rough guess of six bytes for each node, which saves regrowth; nothing depends on it.
        document_.nodes_.reserve((end_ - begin_) / 6);
        if (std::string_view(begin_, end_).starts_with("\xEF\xBB\xBF")) at_ += 3;
        ReadValue(0);
        SkipBlanks();
        if (at_ != end_) Fail("text after the end of the value");
    }

  private:
    using Kind = JsonDocument::Kind;

    // Lines are counted only here, so that a good text costs nothing extra. Columns count bytes,
    // from 1.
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
    // Skips blanks even when the expected character isn't there.
    bool Take(char expected) {
        if (Peek() != expected) return false;
        ++at_;
        return true;
    }

    // Gives an index and not a reference, because adding further nodes can move the array.
    std::size_t Add(Kind kind) {
        JsonDocument::Node node;
        node.Number = 0;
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

    // The parent is added before its children to keep the order of the text, and completed after
    // them. For {"a":[1,2]} the nodes are object, key, list, 1, 2: the list at index 2 gets Count
    // 2 and Extent 5, the object Count 1 and Extent 5. A comma demands another child, so [1,] is
    // refused.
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
        // from_chars would also take "inf" and "nan", so a digit is demanded after the optional
        // minus.
        const char* digits = at_ != end_ && *at_ == '-' ? at_ + 1 : at_;
        if (digits == end_ || *digits < '0' || *digits > '9') Fail("expected a value");
        double number = 0;
        const auto [stop, error] = std::from_chars(at_, end_, number);
        if (error != std::errc()) Fail("a number that is not finite");
        at_ = stop;
        document_.nodes_[Add(Kind::Number)].Number = number;
    }

    void ReadText() {
        const char* start = ++at_;
        while (at_ != end_ && *at_ != '"' && *at_ != '\\') ++at_;
        std::string_view text(start, at_);
        // Decoding goes on from the first backslash, with what was scanned so far as its start. A
        // deque leaves its elements in place when it grows, so views into earlier strings stay
        // valid.
        if (at_ != end_ && *at_ == '\\') text = document_.unescaped_.emplace_back(ReadEscaped(std::string(text)));
        if (at_ == end_) Fail("a text without an end");
        ++at_;
        JsonDocument::Node& node = document_.nodes_[Add(Kind::Text)];
        node.Text = text.data();
        node.Extent = static_cast<std::uint32_t>(text.size());
    }

    std::string ReadEscaped(std::string text) {
        while (at_ != end_ && *at_ != '"') {
            if (*at_ != '\\') {
                text += *at_++;
                continue;
            }
            // A backslash at the very end leaves the loop, and ReadText then reports the missing
            // quote.
            if (++at_ == end_) break;
            // The two strings run in parallel: n is at index 5 in the first, the line feed at
            // index 5 in the second.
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

    // Joins two surrogate halves into one code point: D83D and DE00 give 0x10000 + (0x3D << 10) +
    // 0x200 = 0x1F600. A half that stands alone becomes the replacement character, since UTF-8
    // can't hold it.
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
        // The length is tested first, so from_chars never looks past the end. It stops early at a
        // character that is no hex digit, which the comparison of pointers catches.
        if (end_ - at_ < 4 || std::from_chars(at_, at_ + 4, code, 16).ptr != at_ + 4) Fail("expected four hex digits");
        at_ += 4;
        return code;
    }

    JsonDocument& document_;
    const char *begin_, *at_, *end_;
};

// A failure throws out of the constructor, so a document that exists has been read completely and
// has a node 0 for Root.
JsonDocument::JsonDocument(std::string file, std::string_view text) : file_(std::move(file)) {
    JsonReader(*this, text).Read();
}

JsonValue JsonDocument::Root() const { return {this, 0}; }

// Descends from the root, at each level passing the siblings whose subtrees end at or before the
// node. In {"a":[1,2]}, node 4 lies within the list at 2, which gives "a"; there the 1 at index 3
// is passed, which gives "a[1]".
std::string JsonDocument::PlaceOf(std::uint32_t node) const {
    std::string place;
    for (std::uint32_t parent = 0; parent < node;) {
        const bool keyed = nodes_[parent].Type == Kind::Object;
        // An object's child starts with its key, so one more step leads to the value; the key is
        // then at child - 1.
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

// For a missing member the node is the object that lacks it, so the place names that object and
// the given reason gives way to the member's name.
void JsonValue::Fail(const std::string& reason) const {
    throw FileError(document_->file_, document_->PlaceOf(node_),
                    Exists() ? reason : "'" + std::string(missing_) + "' is missing");
}

const JsonDocument::Node& JsonValue::Expect(Kind kind, const char* name) const {
    if (!Is(kind)) Fail(std::string("expected ") + name);
    return document_->nodes_[node_];
}

// A lacking value returns itself, so a chain of lookups reports the first name that was missing.
// Members are searched in order, and of duplicates the first that isn't null wins. The result for
// a missing member keeps a view of the name, which must outlive it.
JsonValue JsonValue::operator[](std::string_view member) const {
    if (!Exists()) return *this;
    for (const auto& [key, value] : Members()) {
        if (key == member && !value.Is(Kind::Null)) return value;
    }
    return {document_, node_, member};
}

double JsonValue::PreciseNumber(double absent) const {
    if (!Exists()) return absent;
    const double number = Expect(Kind::Number, "a number").Number;
    if (std::abs(number) > LARGEST_NUMBER) Fail("the number is too large");
    return number;
}

float JsonValue::Number() const {
    // Makes a lacking value fail, where PreciseNumber would quietly return its default.
    Expect(Kind::Number, "a number");
    return static_cast<float>(PreciseNumber(0));
}

int JsonValue::Integer(int absent) const {
    if (!Exists()) return absent;
    const double number = Expect(Kind::Number, "a number").Number;
    // Must come before the cast, which is undefined for numbers outside int. The cast drops the
    // fraction: 2.9 becomes 2 and -2.9 becomes -2.
    if (std::abs(number) > std::numeric_limits<int>::max()) Fail("the number is too large");
    return static_cast<int>(number);
}

bool JsonValue::Bool(bool absent) const {
    if (!Exists()) return absent;
    // Expect throws for whatever is neither true nor false; the comma then discards its node and
    // yields false.
    return Is(Kind::True) || (Expect(Kind::False, "true or false"), false);
}

std::string_view JsonValue::Text() const {
    const JsonDocument::Node& node = Expect(Kind::Text, "a text");
    return {node.Text, node.Extent};
}

JsonValue::Range JsonValue::Children(Kind kind, const char* name) const {
    // Two equal iterators, so that a loop over a lacking value ends at once.
    if (!Exists()) return {{document_, 0, false}, {document_, 0, false}};
    const bool keyed = kind == Kind::Object;
    return {{document_, node_ + 1, keyed}, {document_, Expect(kind, name).Extent, keyed}};
}
JsonValue::Range JsonValue::Elements() const { return Children(Kind::Array, "a list"); }
JsonValue::Range JsonValue::Members() const { return Children(Kind::Object, "an object"); }

// With keys, the iterator stands on the key and the value is the node after it.
JsonMember JsonValue::Iterator::operator*() const {
    if (!keyed_) return {{}, {document_, node_}};
    const JsonDocument::Node& key = document_->nodes_[node_];
    return {{key.Text, key.Extent}, {document_, node_ + 1}};
}

}  // namespace skeleton
