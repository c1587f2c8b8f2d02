#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "ink/Syntax.h"

// A body told in short, eight letters for each statement. A saved state keeps the outlines of the bodies that it stands
// in, and so finds its places again when statements were added, removed or reworded.

namespace ink {

struct Landmark {
    enum class Kind : uint8_t { Line, Logic, Gather, Choice, UnnamedChoice };

    Kind What = Kind::Line;
    // How many choices and braces are around it, and in which pair of braces of its statement it lies.
    uint32_t Depth = 0, Branch = 0;
    uint32_t Names = 0;  // a digest of what is the same in all languages
    uint32_t Text = 0;   // a digest of the text and other values, 0 when there are none

    bool IsChoice() const { return What >= Kind::Choice; }
};

Landmark Describe(const syntax::Statement& statement);

void Append(const Landmark& landmark, std::string& outline);
// Reads an outline, whatever the text holds.
std::vector<Landmark> ReadOutline(std::string_view outline);

// What a statement says and names, wherever it stands.
std::string_view WordsOf(std::string_view outline, uint32_t statement);

// What a saved state keeps in place of the outline of a body that was left long ago: it tells whether the body still
// has the same statements, in whatever words.
std::string DigestOf(std::string_view outline);
bool IsDigest(std::string_view outline);

}  // namespace ink
