/*
 * Describes one text by stretches of another and rebuilds it from them. MakeDifference notes where
 * whole blocks of the old text lie, slides over the new text to find them again and widens each
 * hit; what lies between hits is written out. ApplyDifference reads the pieces in order and checks
 * each number before using it.
 */
#include "engine/core/Difference.h"

#include <array>
#include <bit>
#include <charconv>
#include <cstdint>
#include <cstring>
#include <vector>

// A difference is a row of pieces: "5:hello120+80;" is the text "hello", and then 80 bytes of the other text from its
// 120th on.

namespace engine {
namespace {

/** The shortest stretch that is found again. */
constexpr size_t BLOCK = 32;

// Copies the block into words, as its place need not be aligned. The upper half is folded into the
// lower at the end, because the table index uses the low bits alone.
uint64_t HashOf(const char* block) {
    std::array<uint64_t, BLOCK / sizeof(uint64_t)> words;
    std::memcpy(words.data(), block, BLOCK);
    uint64_t hash = 0;
    for (const uint64_t word : words) hash = (std::rotl(hash, 29) ^ word) * 0x9E3779B97F4A7C15;
    return hash ^ hash >> 32;
}

/** Whether the place lies inside of a UTF-8 character. */
bool IsInside(std::string_view text, size_t place) { return place < text.size() && (text[place] & 0xC0) == 0x80; }

// Takes a number and the sign after it off the front: "5:hello" with ':' gives 5 and leaves
// "hello". On failure the text stays as it was.
bool TakeNumber(std::string_view& text, size_t& number, char end) {
    const auto [next, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || next == text.data() + text.size() || *next != end) return false;
    text.remove_prefix(next + 1 - text.data());
    return true;
}

}  // namespace

std::string MakeDifference(std::string_view from, std::string_view to) {
    constexpr size_t none = SIZE_MAX;
    // A power of two, so that the mask in blockLike works, and at least 1 for a short text. 320
    // bytes are 10 blocks, and 21 rounds up to 32 slots.
    std::vector<size_t> blocks(std::bit_ceil(from.size() / BLOCK * 2 + 1), none);
    const auto blockLike = [&](const char* text) -> size_t& { return blocks[HashOf(text) & (blocks.size() - 1)]; };
    // Blocks that share a slot overwrite each other, which can lose a match but never make a wrong
    // one.
    for (size_t i = 0; i + BLOCK <= from.size(); i += BLOCK) blockLike(from.data() + i) = i;

    std::string difference;
    size_t done = 0;
    const auto add = [&](size_t begin, size_t start, size_t length) {
        difference += std::to_string(begin - done) + ":";
        difference += to.substr(done, begin - done);
        difference += std::to_string(start) + "+" + std::to_string(length) + ";";
        done = begin + length;
    };
    for (size_t i = 0; i + BLOCK <= to.size();) {
        size_t start = blockLike(to.data() + i);
        // Unlike blocks can meet in one slot, so the bytes decide. After a miss the search moves
        // by a single byte, since text may have shifted by any amount.
        if (start == none || std::memcmp(from.data() + start, to.data() + i, BLOCK) != 0) {
            ++i;
            continue;
        }
        size_t begin = i, end = i + BLOCK;
        for (size_t next = start + BLOCK; end < to.size() && next < from.size() && from[next] == to[end]; ++next) ++end;
        // Set before the end is trimmed below: bytes given back there lie behind `done` and go out
        // as text with the next piece.
        i = end;
        // Not further back than `done`, as everything before it is already written.
        for (; begin > done && start > 0 && from[start - 1] == to[begin - 1]; --begin) --start;
        // Both ends move inwards to the border of a character, so that the written text between
        // stretches holds whole ones.
        for (; begin < end && IsInside(to, begin); ++begin) ++start;
        while (end > begin && IsInside(to, end)) --end;
        add(begin, start, end - begin);
    }
    // The tail is text with an empty copy, such as "2:hi0+0;".
    if (done < to.size()) add(to.size(), 0, 0);
    return difference;
}

std::optional<std::string> ApplyDifference(std::string_view from, std::string_view difference) {
    std::string to;
    while (!difference.empty()) {
        size_t added = 0, start = 0, length = 0;
        if (!TakeNumber(difference, added, ':') || added > difference.size()) return {};
        to += difference.substr(0, added);
        difference.remove_prefix(added);
        if (!TakeNumber(difference, start, '+') || !TakeNumber(difference, length, ';')) return {};
        // Compared by subtraction, because start + length could overflow.
        if (start > from.size() || length > from.size() - start) return {};
        to += from.substr(start, length);
    }
    return to;
}

}  // namespace engine
