#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

// Just enough JSON for saved stories. Integers and floats stay apart: a float has a point or an exponent.

namespace ink::json {

class Value;
using Array = std::vector<Value>;
using Object = std::vector<std::pair<std::string, Value>>;

class Value {
  public:
    using Content = std::variant<std::nullptr_t, bool, int64_t, float, std::string, Array, Object>;

    Value() = default;
    Value(Content content) : content_(std::move(content)) {}

    // Throws Error when the value is something else.
    template <class T>
    const T& As() const {
        if (const T* content = std::get_if<T>(&content_)) return *content;
        FailType();
    }
    template <class T>
    bool Is() const {
        return std::holds_alternative<T>(content_);
    }
    // A number from 0 on.
    uint32_t AsCount() const;
    // A member of an object; null when there is none.
    const Value& operator[](std::string_view key) const;

  private:
    [[noreturn]] static void FailType();

    Content content_ = nullptr;
};

// Throws Error when the text is not JSON.
Value Parse(std::string_view text);

void WriteString(std::string& out, std::string_view text);
void WriteNumber(std::string& out, int64_t number);
void WriteNumber(std::string& out, float number);

}  // namespace ink::json
