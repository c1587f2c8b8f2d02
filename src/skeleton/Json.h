#pragma once

#include <cstdint>
#include <deque>
#include <iterator>
#include <string>
#include <string_view>
#include <vector>

namespace skeleton {

class JsonValue;

/**
 * A JSON text, read as a whole. The text must outlive the document, and the document its values. Throws FileError with
 * line and column when the text is no JSON.
 */
class JsonDocument {
  public:
    JsonDocument(std::string file, std::string_view text);
    JsonDocument(const JsonDocument&) = delete;

    JsonValue Root() const;

  private:
    friend class JsonValue;
    friend class JsonReader;

    enum class Kind : std::uint8_t { Null, False, True, Number, Text, Array, Object };

    /** Values stand in the order of the text, each object member as its key and then its value. */
    struct Node {
        union {
            double Number;
            const char* Text;
            std::uint32_t Count;
        };
        std::uint32_t Extent;  // bytes of a text; otherwise the index of the node after this value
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
class JsonValue {
  public:
    bool Exists() const { return missing_.data() == nullptr; }
    explicit operator bool() const { return Exists(); }
    bool IsObject() const { return Is(Kind::Object); }
    bool IsArray() const { return Is(Kind::Array); }
    bool IsNumber() const { return Is(Kind::Number); }
    bool IsText() const { return Is(Kind::Text); }

    /** A member of an object; a lacking value when it has none, or when this is lacking itself. */
    JsonValue operator[](std::string_view member) const;

    /** Finite and of a sensible size. */
    float Number() const;
    float Number(float absent) const { return Exists() ? Number() : absent; }
    double PreciseNumber(double absent) const;
    int Integer(int absent) const;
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
    friend class JsonDocument;
    using Kind = JsonDocument::Kind;

    JsonValue(const JsonDocument* document, std::uint32_t node, std::string_view missing = {})
        : document_(document), node_(node), missing_(missing) {}
    bool Is(Kind kind) const { return Exists() && document_->nodes_[node_].Type == kind; }
    const JsonDocument::Node& Expect(Kind kind, const char* name) const;
    Range Children(Kind kind, const char* name) const;

    const JsonDocument* document_;
    std::uint32_t node_;        // of the object that lacks the member, when it is missing
    std::string_view missing_;  // the member's name then
};

struct JsonMember {
    std::string_view Key;  // empty for the elements of a list
    JsonValue Value;
};

class JsonValue::Iterator {
  public:
    Iterator(const JsonDocument* document, std::uint32_t node, bool keyed)
        : document_(document), node_(node), keyed_(keyed) {}
    JsonMember operator*() const;
    Iterator& operator++() {
        node_ = document_->After(node_ + keyed_);
        return *this;
    }
    bool operator!=(const Iterator& other) const { return node_ != other.node_; }

  private:
    const JsonDocument* document_;
    std::uint32_t node_;
    bool keyed_;
};

struct JsonValue::Range {
    Iterator First, Last;
    Iterator begin() const { return First; }
    Iterator end() const { return Last; }
};

}  // namespace skeleton
