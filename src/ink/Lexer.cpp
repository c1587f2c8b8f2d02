#include "ink/Lexer.h"

#include <algorithm>
#include <string>

namespace ink {
namespace {

bool IsDigit(char c) { return c >= '0' && c <= '9'; }
bool IsNameCharacter(char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || IsDigit(c) || c == '_'; }

// Length of the sign that begins like this; 0 when there is none.
size_t SymbolLength(char first, char next) {
    switch (first) {
        case '&':
        case '|':
            return next == first ? 2 : 0;
        case '=':
            return next == '=' ? 2 : 0;
        case '<':
        case '>':
            return next == '=' ? 2 : 1;
        case '!':
            return next == '=' || next == '?' ? 2 : 1;
        case '-':
            return next == '>' ? 2 : 1;
        default:
            return std::string_view("+*/%(),?^.").find(first) != std::string_view::npos;
    }
}

// Letters, marks and digits from Latin-1 to Arabic; all of them take two bytes.
bool IsForeignLetter(uint32_t character) {
    struct Range {
        uint32_t First, Last;
    };
    static constexpr Range LETTERS[] = {{0xC0, 0xD6},   {0xD8, 0xF6},   {0xF8, 0x24F},  {0x370, 0x373}, {0x376, 0x37D},
                                        {0x37F, 0x37F}, {0x386, 0x386}, {0x388, 0x3F5}, {0x3F7, 0x481}, {0x483, 0x4FF},
                                        {0x531, 0x556}, {0x560, 0x588}, {0x591, 0x5BD}, {0x5C1, 0x5C2}, {0x5C4, 0x5C5},
                                        {0x5C7, 0x5F2}, {0x610, 0x61A}, {0x620, 0x669}, {0x66E, 0x6D3}, {0x6D5, 0x6DC},
                                        {0x6DF, 0x6E8}, {0x6EA, 0x6FC}, {0x6FF, 0x6FF}};
    return std::any_of(std::begin(LETTERS), std::end(LETTERS),
                       [&](Range range) { return character >= range.First && character <= range.Last; });
}

// Length of a string with its quotes. Logic inside it may hold further strings. 0 when the line ends first, and when it
// is nested deeper than anybody would: else a line full of open quotes would be read again from each of them.
size_t StringLength(std::string_view text) {
    constexpr size_t DEEPEST = 100;
    std::string open;  // the quotes and braces that we are in
    for (size_t i = 0; i < text.size() && text[i] != '\n' && open.size() < DEEPEST; ++i) {
        const char c = text[i];
        const bool quoted = !open.empty() && open.back() == '"';
        if (c == '\\') {
            ++i;
        } else if (c == '{') {
            open += c;
        } else if ((c == '"' && quoted) || (c == '}' && !quoted)) {
            open.pop_back();
            if (open.empty()) return i + 1;
        } else if (c == '"') {
            open += c;
        }
    }
    return 0;
}

}  // namespace

std::string_view ReadName(std::string_view text) {
    size_t end = 0;
    bool onlyDigits = true;
    while (end < text.size()) {
        if (IsNameCharacter(text[end])) {
            onlyDigits = onlyDigits && IsDigit(text[end]);
            ++end;
        } else if ((text[end] & 0xE0) == 0xC0 && IsForeignLetter((text[end] & 0x1Fu) << 6 | (text[end + 1] & 0x3Fu))) {
            onlyDigits = false;
            end += 2;
        } else {
            break;
        }
    }
    return onlyDigits ? std::string_view() : text.substr(0, end);
}

bool IsReserved(std::string_view name) {
    static constexpr std::string_view WORDS[] = {"true",  "false", "not",     "and",      "or",   "mod",      "has",
                                                 "hasnt", "temp",  "ref",     "return",   "else", "function", "VAR",
                                                 "CONST", "LIST",  "INCLUDE", "EXTERNAL", "DONE", "END"};
    return std::any_of(std::begin(WORDS), std::end(WORDS), [&](std::string_view word) { return IsSame(word, name); });
}

size_t Lexer::Position() {
    while (position_ < text_.size() && IsBlank(text_[position_])) ++position_;
    return position_;
}

Token Lexer::Peek() { return Lexer(*this).Take(); }

Token Lexer::Take() {
    const std::string_view rest = text_.substr(Position());
    if (rest.empty()) return {Token::Kind::End, {}};
    const auto take = [&](Token::Kind kind, size_t length) {
        position_ += length;
        return Token{kind, rest.substr(0, length)};
    };
    if (rest[0] == '"') {
        const size_t length = StringLength(rest);
        return take(length > 0 ? Token::Kind::String : Token::Kind::End, length);
    }
    if (const std::string_view name = ReadName(rest); !name.empty()) return take(Token::Kind::Name, name.size());
    if (IsDigit(rest[0])) {
        size_t end = 0;
        while (IsDigit(rest[end])) ++end;
        if (rest[end] != '.' || !IsDigit(rest[end + 1])) return take(Token::Kind::Integer, end);
        ++end;
        while (IsDigit(rest[end])) ++end;
        return take(Token::Kind::Float, end);
    }
    const size_t length = SymbolLength(rest[0], rest.size() > 1 ? rest[1] : '\0');
    return take(length > 0 ? Token::Kind::Symbol : Token::Kind::End, length);
}

}  // namespace ink
