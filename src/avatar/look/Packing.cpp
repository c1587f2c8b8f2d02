/*
 * Packs boxes onto a sheet by trying out widths and keeping the one with the smallest area. For
 * each width the boxes go, tallest first, onto a skyline that remembers how far down every column
 * is filled.
 */
#include "avatar/look/Packing.h"

#include <algorithm>
#include <climits>
#include <numeric>

namespace game {

namespace {

/** The upper edge of what is placed already: from left to right, without gaps. */
class Skyline {
  public:
    // The last step is a wall: a box that would reach past the width meets INT_MAX and is not
    // placed there. No box may be wider than the skyline, or it finds no place at all.
    explicit Skyline(int width) : steps_{{0, 0}, {width, INT_MAX}} {}

    /** Puts the box as far up as it goes. */
    void Place(PixelBox& box) {
        size_t best = 0;
        int bestY = INT_MAX;
        for (size_t i = 0; i + 1 < steps_.size(); ++i) {
            int y = 0;
            for (size_t j = i; j < steps_.size() && steps_[j].X < steps_[i].X + box.Width; ++j) {
                y = std::max(y, steps_[j].Y);
            }
            if (y < bestY) best = i, bestY = y;
        }
        box.X = steps_[best].X;
        box.Y = bestY;

        const int end = box.X + box.Width;
        size_t after = best;
        while (steps_[after].X < end) ++after;
        // What sticks out of the last covered step keeps its old height. At width 100, a first box
        // of 30 by 20 turns {0, 0} into {0, 20} and {30, 0}.
        if (steps_[after].X > end) steps_.insert(steps_.begin() + after, {end, steps_[after - 1].Y});
        steps_.erase(steps_.begin() + best, steps_.begin() + after);
        steps_.insert(steps_.begin() + best, {box.X, bestY + box.Height});
    }

  private:
    struct Step {
        int X, Y;
    };
    std::vector<Step> steps_;
};

int HeightOf(std::span<PixelBox> boxes, std::span<const size_t> order, int width) {
    Skyline skyline(width);
    int height = 0;
    for (const size_t i : order) {
        skyline.Place(boxes[i]);
        height = std::max(height, boxes[i].Y + boxes[i].Height);
    }
    return height;
}

}  // namespace

PixelBox Pack(std::span<PixelBox> boxes) {
    std::vector<size_t> order(boxes.size());
    std::iota(order.begin(), order.end(), 0);
    std::stable_sort(order.begin(), order.end(), [&](size_t a, size_t b) { return boxes[a].Height > boxes[b].Height; });
    int widest = 1;
    for (const PixelBox& box : boxes) widest = std::max(widest, box.Width);
    constexpr int most = 2048;
    PixelBox sheet;
    // Not 512: drivers that draw on the processor compile anew for sides that are powers of two.
    for (int width = std::max(widest, 513); width <= std::max(widest, most); width += 16) {
        const int height = HeightOf(boxes, order, width);
        const bool isSmaller = sheet.Width == 0 || width * height < sheet.Width * sheet.Height;
        // A sheet that is too high is accepted at the last width tried, so that there is some
        // answer.
        if (isSmaller && (height <= most || width + 16 > most)) sheet = {0, 0, width, height};
    }
    // Every try overwrites the places in the boxes, so the chosen width has to be run again.
    if (sheet.Width > 0) HeightOf(boxes, order, sheet.Width);
    return {0, 0, std::max(sheet.Width, 1), std::max(sheet.Height, 1)};
}

}  // namespace game
