#pragma once

#include <cstdint>
#include <deque>
#include <iterator>
#include <string>
#include <string_view>
#include <vector>

namespace jsontext {

class Value;

/**
 * A JSON text, read as a whole. The text must outlive the document, and the document its values. Throws FileError with
 * line and column when the text is no JSON.
 */
class Document {
  public:
    Document(std::string file, std::string_view text);
    Document(const Document&) = delete;

    Value Root() const;

  private:
    friend class Value;
    friend class Reader;

    enum class Kind : std::uint8_t { Null, False, True, Number, Text, Array, Object };

    /** Values stand in the order of the text, each object member as its key and then its value. */
    struct Node {
        union {
            const char* Text;  // also a number's
            std::uint32_t Count;
        };
        std::uint32_t Extent;  // bytes of a text or number; otherwise the index of the node after this value
        Kind Type;
    };

    std::uint32_t After(std::uint32_t node) const {
        return nodes_[node].Type >= Kind::Array ? nodes_[node].Extent : node + 1;
    }
    std::string PlaceOf(std::uint32_t node) const;

    std::string file_;
    std::vector<Node> nodes_;
    std::deque<std::string> unescaped_;
};

/**
 * A value, or the lack of one: a member that is absent or null. Reading it as something that it is not throws
 * FileError with the way to it, such as `bones[3].x`.
 */
class Value {
  public:
    bool Exists() const { return missing_.data() == nullptr; }
    explicit operator bool() const { return Exists(); }
    bool IsObject() const { return Is(Kind::Object); }
    bool IsArray() const { return Is(Kind::Array); }
    bool IsNumber() const { return Is(Kind::Number); }
    bool IsText() const { return Is(Kind::Text); }
    bool IsBool() const { return Is(Kind::True) || Is(Kind::False); }
    /** A number without point and exponent. */
    bool IsInteger() const;
    bool IsNull() const { return !Exists() || Is(Kind::Null); }

    /** A member of an object; a lacking value when it has none, or when this is lacking itself. */
    Value operator[](std::string_view member) const;

    /** Finite and of a sensible size. */
    float Number() const;
    float Number(float absent) const { return Exists() ? Number() : absent; }
    double PreciseNumber(double absent) const;
    int Integer(int absent) const;
    std::int64_t Integer() const;
    /** A number from 0 on. */
    std::uint32_t Count() const;
    /** A number as it was written. */
    std::string_view Digits() const;
    bool Bool(bool absent) const;
    std::string_view Text() const;
    std::string_view Text(std::string_view absent) const { return Exists() ? Text() : absent; }

    class Iterator;
    struct Range;
    /** The elements of a list or the members of an object, in file order. Nothing when lacking. */
    Range Elements() const;
    Range Members() const;
    std::size_t Size() const { return Exists() ? document_->nodes_[node_].Count : 0; }

    [[noreturn]] void Fail(const std::string& reason) const;

  private:
    friend class Document;
    using Kind = Document::Kind;

    Value(const Document* document, std::uint32_t node, std::string_view missing = {})
        : document_(document), node_(node), missing_(missing) {}
    bool Is(Kind kind) const { return Exists() && document_->nodes_[node_].Type == kind; }
    const Document::Node& Expect(Kind kind, const char* name) const;
    double NumberUpTo(double largest) const;
    Range Children(Kind kind, const char* name) const;

    const Document* document_;
    std::uint32_t node_;        // of the object that lacks the member, when it is missing
    std::string_view missing_;  // the member's name then
};

struct Member {
    std::string_view Key;  // empty for the elements of a list
    Value Value;
};

class Value::Iterator {
  public:
    Iterator(const Document* document, std::uint32_t node, bool keyed)
        : document_(document), node_(node), keyed_(keyed) {}
    Member operator*() const;
    Iterator& operator++() {
        node_ = document_->After(node_ + keyed_);
        return *this;
    }
    bool operator!=(const Iterator& other) const { return node_ != other.node_; }

  private:
    const Document* document_;
    std::uint32_t node_;
    bool keyed_;
};

struct Value::Range {
    Iterator First, Last;
    Iterator begin() const { return First; }
    Iterator end() const { return Last; }
};

}  // namespace jsontext
