#pragma once

#include <cstdint>
#include <string_view>

namespace ink {

// Whether two words are the same. Most differ in their first letter already.
inline bool IsSame(std::string_view a, std::string_view b) {
    return a.size() == b.size() && (a.empty() || a[0] == b[0]) && a == b;
}

struct Token {
    enum class Kind : uint8_t { End, Name, Integer, Float, String, Symbol };

    Kind What;
    std::string_view Text;  // a string includes its quotes

    bool Is(std::string_view symbol) const { return What != Kind::String && IsSame(Text, symbol); }
};

// Reads the words and signs of logic from a position in a text. The end of a line, and anything that belongs to no
// expression, is an End token.
class Lexer {
  public:
    Lexer(std::string_view text, size_t position) : text_(text), position_(position) {}

    Token Peek();
    Token Take();
    // Behind the last token that was taken and the blanks that follow it.
    size_t Position();

  private:
    std::string_view text_;
    size_t position_;
};

// The name at the start of `text`; empty when there is none.
std::string_view ReadName(std::string_view text);

// Whether the word belongs to the language and cannot name anything.
bool IsReserved(std::string_view name);

inline bool IsBlank(char c) { return c == ' ' || c == '\t'; }

}  // namespace ink
