#pragma once

#include <boost/json/value.hpp>
#include <cstdint>
#include <string>
#include <string_view>

namespace engine {

/** A digest is to be compared, not read: it has only the fingerprints of long texts, and is made much faster. */
enum class JsonStyle { Compact, Indented, Digest };

/** Writes JSON text piece by piece. Integers and floats stay apart: a whole float is written as 1.0. */
class JsonWriter {
  public:
    explicit JsonWriter(JsonStyle style = JsonStyle::Compact)
        : indented_(style == JsonStyle::Indented), digest_(style == JsonStyle::Digest) {}

    void BeginObject() { Open('{'); }
    void EndObject() { Close('}'); }
    void BeginList() { Open('['); }
    void EndList() { Close(']'); }
    void Key(std::string_view name);

    void Null();
    void Bool(bool value);
    void Integer(int64_t value);
    void Integer(uint64_t value);
    void Integer(int value) { Integer(static_cast<int64_t>(value)); }
    void Integer(unsigned value) { Integer(static_cast<int64_t>(value)); }
    /** The shortest text that reads as the same number; null for what is none. */
    void Float(double value);
    void Float(float value);
    /** What is no valid UTF-8 is written as U+FFFD. */
    void Text(std::string_view value);
    void Value(const boost::json::value& value);

    std::string Take() { return std::move(text_); }

  private:
    void Open(char bracket);
    void Close(char bracket);
    void Separate();
    void NewLine();
    void Quote(std::string_view value);
    template <class Number>
    void Digits(Number value, bool isFloat);

    std::string text_;
    int depth_ = 0;
    bool indented_, digest_;
    bool first_ = true;
    bool afterKey_ = false;
};

}  // namespace engine
