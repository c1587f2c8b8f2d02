/*
 * Compresses a picture to ETC2 with alpha, 16 bytes for each block of 4x4 pixels: the 64 bits of
 * EncodeAlpha, then those of EncodeColors. EncodeColors starts with a slope and tries halves and
 * an edge only while the error is large. Each way returns an Attempt, and the squared errors make
 * these comparable. All three share one layout of 64 bits, in which a decoder recognises slopes
 * and edges by colour sums outside 0 to 31, so the spare bits must be set to match.
 */
#include "engine/draw/Etc2.h"

#include <algorithm>
#include <array>
#include <cstdlib>

namespace engine {
namespace {

using Channel = std::array<int, 16>;
/** Column by column, as the format counts: pixel 4 is the second one of the top row. */
struct Block {
    // Red, green and blue, then the pixel: Colors[1][4] is the green of the top row's second
    // pixel.
    std::array<Channel, 3> Colors;
    Channel Alpha;
};

/** What a block says, and how far its colours are from the right ones, squared. */
struct Attempt {
    uint64_t Bits = 0;
    int Error = 0;
};

/** How much lighter or darker a pixel can be than the colour of its half. */
constexpr int STEPS[8][2] = {{2, 8}, {5, 17}, {9, 29}, {13, 42}, {18, 60}, {24, 80}, {33, 106}, {47, 183}};
constexpr int EDGE_STEPS[8] = {3, 6, 11, 16, 23, 32, 41, 64};
// In each row, entries 0 to 3 are negative and 4 to 7 are not, with the farthest at 3 and 7.
// EncodeAlpha relies on that for its reach.
constexpr int ALPHA_STEPS[16][8] = {
    {-3, -6, -9, -15, 2, 5, 8, 14}, {-3, -7, -10, -13, 2, 6, 9, 12}, {-2, -5, -8, -13, 1, 4, 7, 12},
    {-2, -4, -6, -13, 1, 3, 5, 12}, {-3, -6, -8, -12, 2, 5, 7, 11},  {-3, -7, -9, -11, 2, 6, 8, 10},
    {-4, -7, -8, -11, 3, 6, 7, 10}, {-3, -5, -8, -11, 2, 4, 7, 10},  {-2, -6, -8, -10, 1, 5, 7, 9},
    {-2, -5, -8, -10, 1, 4, 7, 9},  {-2, -4, -8, -10, 1, 3, 7, 9},   {-2, -5, -7, -10, 1, 4, 6, 9},
    {-3, -4, -7, -10, 2, 3, 6, 9},  {-1, -2, -3, -10, 0, 1, 2, 9},   {-4, -6, -8, -9, 3, 5, 7, 8},
    {-3, -5, -7, -9, 2, 4, 6, 8}};
// This entry is 0, so a block with a single alpha is met exactly by its base.
constexpr uint64_t EXACT_ALPHA_TABLE = 13, EXACT_ALPHA_STEP = 4;

int Square(int x) { return x * x; }
int ToByte(int x) { return std::clamp(x, 0, 255); }

/** Half of a block has one colour, and each pixel is that much lighter or darker. */
Attempt EncodeHalves(const Block& block, bool areRows) {
    // Pixel 6 is in column 1 and row 2: in the lower half by rows, in the left one by columns.
    const auto halfOf = [&](int i) { return areRows ? i >> 1 & 1 : i >> 3; };
    int sums[2][3] = {}, fine[2][3];
    for (int c = 0; c < 3; ++c) {
        for (int i = 0; i < 16; ++i) sums[halfOf(i)][c] += block.Colors[c][i];
    }
    bool areClose = true;
    for (int c = 0; c < 3; ++c) {
        // The average of eight pixels in 5 bits, rounded: 2040 is 8 * 255, and 1020 is half of
        // that. A sum of 800 gives 12.
        for (int half = 0; half < 2; ++half) fine[half][c] = (sums[half][c] * 31 + 1020) / 2040;
        const int difference = fine[1][c] - fine[0][c];
        // The second colour is stored as a difference of 3 bits, -4 to 3. If one channel does not
        // fit, both halves fall back to 4 bits for each channel.
        areClose &= difference >= -4 && difference <= 3;
    }
    Attempt attempt{.Bits = uint64_t(areClose) << 33 | uint64_t(areRows) << 32};
    int bases[2][3];
    for (int c = 0; c < 3; ++c) {
        const int shift = 56 - 8 * c;
        for (int half = 0; half < 2; ++half) {
            const int coarse = (sums[half][c] * 15 + 1020) / 2040;
            bases[half][c] = areClose ? fine[half][c] << 3 | fine[half][c] >> 2 : coarse * 17;
            if (!areClose) attempt.Bits |= uint64_t(coarse) << (shift + 4 * (1 - half));
        }
        // 12 and 14 become 12 << 3 | 2. Colour plus difference is the second colour again, so it
        // stays within 0 to 31 and the block is not taken for a slope or an edge.
        if (areClose) attempt.Bits |= uint64_t(fine[0][c] << 3 | ((fine[1][c] - fine[0][c]) & 7)) << shift;
    }

    // How much lighter each pixel is than the colour of its half, times three. No step can reach other differences.
    std::array<int, 16> lighter;
    for (int i = 0; i < 16; ++i) {
        const int* const base = bases[halfOf(i)];
        const int r = block.Colors[0][i] - base[0], g = block.Colors[1][i] - base[1], b = block.Colors[2][i] - base[2];
        lighter[i] = r + g + b;
        // A step adds the same to all three channels, so this part of the error remains whatever
        // step is chosen. For r, g, b = 9, 6, 0 it is 117 - 75 = 42; a step of 5 leaves 4, 1, -5,
        // which is 42 too. What the step itself misses is added below as a third of its squared
        // distance.
        attempt.Error += r * r + g * g + b * b - lighter[i] * lighter[i] / 3;
    }
    for (int half = 0; half < 2; ++half) {
        std::array<int, 8> distances;
        for (int i = 0, n = 0; i < 16; ++i) {
            if (halfOf(i) == half) distances[n++] = std::abs(lighter[i]);
        }
        int best = 0, bestError = INT32_MAX;
        for (int table = 0; table < 8; ++table) {
            const int small = 3 * STEPS[table][0], large = 3 * STEPS[table][1];
            int error = 0;
            for (const int d : distances) error += std::min(Square(d - small), Square(d - large));
            if (error < bestError) best = table, bestError = error;
        }
        attempt.Error += bestError / 3;
        attempt.Bits |= uint64_t(best) << (half == 0 ? 37 : 34);
        const int* const base = bases[half];
        // 384 is three times 128. A black pixel on a black base takes a darker step, which is cut
        // back to 0; a lighter one would show.
        const bool isDark = base[0] + base[1] + base[2] < 384;
        // Halfway between the two steps, times three like `lighter`: steps 2 and 8 give 15, as far
        // from 6 as from 24.
        const int middle = 3 * (STEPS[best][0] + STEPS[best][1]) / 2;
        for (int i = 0; i < 16; ++i) {
            if (halfOf(i) != half) continue;
            // Beyond black and white, steps change nothing: pixels neither lighter nor darker take such a step.
            const bool isNegative = lighter[i] < 0 || (lighter[i] == 0 && isDark);
            attempt.Bits |= uint64_t(isNegative) << (16 + i) | uint64_t(std::abs(lighter[i]) > middle) << i;
        }
    }
    return attempt;
}

/** An even slope of colour, which also gives even areas their best colour. */
Attempt EncodeSlope(const Block& block) {
    Attempt attempt;
    // At the top left, at the right and at the bottom.
    int corners[3][3];
    for (int c = 0; c < 3; ++c) {
        const Channel& color = block.Colors[c];
        int sum = 0, across = 0, down = 0;
        for (int i = 0; i < 16; ++i) {
            const int x = i >> 2, y = i & 3;
            sum += color[i], across += (2 * x - 3) * color[i], down += (2 * y - 3) * color[i];
        }
        // Least squares: the squares of the weights -3, -1, 1, 3 add up to 80 over the block, and
        // the weights count half pixels, hence 40. Columns of 0, 10, 20, 30 give across = 400 and
        // a slope of 10.
        const float middle = sum / 16.0f, toTheRight = across / 40.0f, downwards = down / 40.0f;
        const float start = middle - 1.5f * (toTheRight + downwards);
        const int most = c == 1 ? 127 : 63;
        // `start` is the colour at pixel 0, going back from the block's middle at 1.5, 1.5. The
        // other two lie at x = 4 and y = 4, one pixel beyond the last.
        const float ends[] = {start, start + 4 * toTheRight, start + 4 * downwards};
        int wide[3];
        for (int k = 0; k < 3; ++k) {
            corners[k][c] = std::clamp(static_cast<int>(ends[k] * most / 255 + 0.5f), 0, most);
            wide[k] = c == 1 ? corners[k][c] << 1 | corners[k][c] >> 6 : corners[k][c] << 2 | corners[k][c] >> 4;
        }
        for (int i = 0; i < 16; ++i) {
            const int x = i >> 2, y = i & 3;
            // Computed as a decoder does it, so that the error includes rounding and clamping.
            const int seen = ToByte((x * (wide[1] - wide[0]) + y * (wide[2] - wide[0]) + 4 * wide[0] + 2) >> 2);
            attempt.Error += Square(seen - color[i]);
        }
    }
    const auto bits = [&](int value, int at) { attempt.Bits |= uint64_t(value) << at; };
    const auto& [start, right, bottom] = corners;
    bits(start[0], 57), bits(start[1] >> 6, 56), bits(start[1] & 63, 49), bits(start[2] >> 5, 48);
    bits(start[2] >> 3 & 3, 43), bits(start[2] & 7, 39);
    bits(right[0] >> 1, 34), bits(1, 33), bits(right[0] & 1, 32), bits(right[1], 25), bits(right[2], 19);
    bits(bottom[0], 13), bits(bottom[1], 6), bits(bottom[2], 0);
    // A slope is marked by bits that, read as two close colours, have a valid red and green, but no valid blue.
    const auto partAt = [&](int at) { return static_cast<int>(attempt.Bits >> at & 15); };
    const auto changeAt = [&](int at) { return static_cast<int>((attempt.Bits >> at & 7) ^ 4) - 4; };
    // Bits 63 and 55 carry nothing of the slope. A part of 1 with a change of -3 would give -2;
    // the free bit adds 16 and makes it 14.
    if (partAt(59) + changeAt(56) < 0) bits(1, 63);
    // Blue must fail instead, by the spare bits set after this: parts 3 and 2 give 28 + 3 + 2 =
    // 33, above 31, while 1 and 2 give 1 + 2 - 4 = -1.
    if (partAt(51) + changeAt(48) < 0) bits(1, 55);
    (start[2] >> 3 & 3) + (start[2] >> 1 & 3) >= 4 ? bits(7, 45) : bits(1, 42);
    return attempt;
}

using Rgb = std::array<int, 3>;

int Distance(const Rgb& a, const Rgb& b) { return Square(a[0] - b[0]) + Square(a[1] - b[1]) + Square(a[2] - b[2]); }

/** The two colours that an edge lies between, with 4 bits for each part. */
std::array<Rgb, 2> FindSides(const std::array<Rgb, 16>& pixels) {
    const auto farthestFrom = [&](const Rgb& from) {
        return *std::max_element(pixels.begin(), pixels.end(),
                                 [&](auto& a, auto& b) { return Distance(a, from) < Distance(b, from); });
    };
    std::array<Rgb, 2> sides;
    // Going from pixel 0 to the farthest one, and from there to the farthest again, finds two
    // extremes without comparing all pairs.
    sides[0] = farthestFrom(pixels[0]);
    sides[1] = farthestFrom(sides[0]);
    Rgb sums[2] = {};
    int counts[2] = {};
    for (const Rgb& pixel : pixels) {
        const bool side = Distance(pixel, sides[1]) < Distance(pixel, sides[0]);
        for (int c = 0; c < 3; ++c) sums[side][c] += pixel[c];
        ++counts[side];
    }
    for (int side = 0; side < 2; ++side) {
        for (int c = 0; c < 3; ++c) {
            // Only side 1 can be empty, namely when all pixels are equal: the strict comparison
            // above then sends them all to side 0.
            sides[side][c] = counts[side] ? (sums[side][c] * 15 / counts[side] + 127) / 255 : sides[side][c] / 17;
        }
    }
    return sides;
}

/** An edge: one side as it is, the other one with lighter and darker pixels, or both lighter and darker. */
Attempt EncodeEdge(const Block& block) {
    std::array<Rgb, 16> pixels;
    for (int i = 0; i < 16; ++i) pixels[i] = {block.Colors[0][i], block.Colors[1][i], block.Colors[2][i]};
    const std::array<Rgb, 2> sides = FindSides(pixels);
    const auto shade = [](const Rgb& color, int lighter) {
        return Rgb{ToByte(color[0] * 17 + lighter), ToByte(color[1] * 17 + lighter), ToByte(color[2] * 17 + lighter)};
    };
    const auto number = [](const Rgb& color) { return color[0] << 8 | color[1] << 4 | color[2]; };

    Attempt best{.Error = INT32_MAX};
    for (int way = 0; way < 4; ++way) {
        const bool isPlain = way < 2;
        // Odd ways swap the colours. A plain edge can thus leave either side unshaded, and the
        // other kind reaches the steps that the order of its colours would rule out.
        const Rgb &one = sides[way & 1], &other = sides[1 - (way & 1)];
        for (int step = 0; step < 8; ++step) {
            // The lowest bit of the step is not stored: the order of the two colours stands for it.
            if (!isPlain && (step & 1) != (number(one) >= number(other))) continue;
            const int d = EDGE_STEPS[step];
            const Rgb palette[4] = {isPlain ? shade(one, 0) : shade(one, d), isPlain ? shade(other, d) : shade(one, -d),
                                    isPlain ? shade(other, 0) : shade(other, d), shade(other, -d)};
            Attempt attempt{.Bits = uint64_t(1) << 33};
            for (int i = 0; i < 16; ++i) {
                int nearest = INT32_MAX;
                for (int k = 0; k < 4; ++k) nearest = std::min(nearest, Distance(pixels[i], palette[k]) << 2 | k);
                attempt.Error += nearest >> 2;
                attempt.Bits |= uint64_t(nearest >> 1 & 1) << (16 + i) | uint64_t(nearest & 1) << i;
            }
            if (attempt.Error >= best.Error) continue;
            const auto bits = [&](int value, int at) { attempt.Bits |= uint64_t(value) << at; };
            // The colour bits go around those that push a sum out of range: red for a plain edge,
            // green for the other kind, whose red must stay valid.
            if (isPlain) {
                bits(one[0] >> 2, 59), bits(one[0] & 3, 56), bits(one[1], 52), bits(one[2], 48);
                bits(other[0], 44), bits(other[1], 40), bits(other[2], 36), bits(step >> 1, 34), bits(step & 1, 32);
                (one[0] >> 2) + (one[0] & 3) >= 4 ? bits(7, 61) : bits(1, 58);
            } else {
                bits(one[0], 59), bits(one[1] >> 1, 56), bits(one[1] & 1, 52), bits(one[2] >> 3, 51);
                bits(one[2] & 7, 47), bits(other[0], 43), bits(other[1], 39), bits(other[2], 35);
                bits(step >> 2, 34), bits(step >> 1 & 1, 32);
                if (one[0] + ((one[1] >> 1 ^ 4) - 4) < 0) bits(1, 63);
                ((one[1] & 1) << 1 | one[2] >> 3) + (one[2] >> 1 & 3) >= 4 ? bits(7, 53) : bits(1, 50);
            }
            best = attempt;
        }
    }
    return best;
}

uint64_t EncodeColors(const Block& block) {
    Attempt best = EncodeSlope(block);
    // A slope that is as good as its numbers allow cannot be beaten by much.
    if (best.Error > 48) {
        for (const bool areRows : {false, true}) {
            const Attempt attempt = EncodeHalves(block, areRows);
            if (attempt.Error < best.Error) best = attempt;
        }
    }
    // That is about 17 for each of the 48 values, or 4 levels off. Up to there, the 24 palettes of
    // EncodeEdge are not tried.
    if (best.Error > 800) {
        const Attempt attempt = EncodeEdge(block);
        if (attempt.Error < best.Error) best = attempt;
    }
    return best.Bits;
}

uint64_t EncodeAlpha(const Channel& alpha) {
    const auto [least, most] = std::minmax_element(alpha.begin(), alpha.end());
    // Base, factor and table, then 3 bits for each pixel from bit 47 downwards. This start is used
    // only for a single alpha; otherwise the first table replaces it.
    uint64_t best = uint64_t(*least) << 56 | uint64_t(1) << 52 | EXACT_ALPHA_TABLE << 48;
    if (*least == *most) {
        for (int i = 0; i < 16; ++i) best |= EXACT_ALPHA_STEP << (45 - 3 * i);
        return best;
    }
    int bestError = INT32_MAX;
    for (int table = 0; table < 16 && bestError > 0; ++table) {
        const int* const steps = ALPHA_STEPS[table];
        const int reach = steps[7] - steps[3];
        // Stretches the table over the range of alpha. From 0 to 255, the first table with its
        // reach of 29 gets the factor (255 + 14) / 29 = 9 and the base (255 + 9) / 2 = 132; its
        // ends, -3 and 258, are cut to 0 and 255.
        const int factor = std::clamp((*most - *least + reach / 2) / reach, 1, 15);
        const int base = ToByte((*most + *least - factor * (steps[7] + steps[3])) / 2);
        uint64_t bits = uint64_t(base) << 56 | uint64_t(factor) << 52 | uint64_t(table) << 48;
        int error = 0;
        for (int i = 0; i < 16; ++i) {
            int nearest = INT32_MAX;
            for (int step = 0; step < 8; ++step) {
                const int distance = Square(ToByte(base + factor * steps[step]) - alpha[i]);
                // The step in the lowest bits: one comparison finds both.
                nearest = std::min(nearest, distance << 3 | step);
            }
            error += nearest >> 3;
            bits |= uint64_t(nearest & 7) << (45 - 3 * i);
        }
        if (error < bestError) best = bits, bestError = error;
    }
    return best;
}

}  // namespace

// `pixels` must hold width * height entries, row by row. A width or height of 0 gives no bytes.
std::vector<uint8_t> CompressEtc2(std::span<const Color32> pixels, int width, int height) {
    std::vector<uint8_t> bytes;
    bytes.reserve(size_t(width + 3) / 4 * ((height + 3) / 4) * 16);
    const auto write = [&](uint64_t bits) {
        // Highest byte first, whatever the machine's own order.
        for (int shift = 56; shift >= 0; shift -= 8) bytes.push_back(static_cast<uint8_t>(bits >> shift));
    };
    Block block;
    for (int top = 0; top < height; top += 4) {
        for (int left = 0; left < width; left += 4) {
            for (int i = 0; i < 16; ++i) {
                // Blocks that stick out repeat the last column and row: with a width of 5, all
                // four columns of the second block read x = 4.
                const int x = std::min(left + (i >> 2), width - 1), y = std::min(top + (i & 3), height - 1);
                const Color32 color = pixels[size_t(y) * width + x];
                block.Colors[0][i] = color.R, block.Colors[1][i] = color.G, block.Colors[2][i] = color.B;
                block.Alpha[i] = color.A;
            }
            write(EncodeAlpha(block.Alpha));
            write(EncodeColors(block));
        }
    }
    return bytes;
}

}  // namespace engine
