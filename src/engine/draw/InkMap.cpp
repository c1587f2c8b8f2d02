#include "engine/draw/InkMap.h"

#include <algorithm>
#include <cmath>

namespace engine {
namespace {

constexpr int SQUARE = 8;

}  // namespace

InkMap::InkMap(const Picture& picture, Vec2 drawn)
    : scale_(Vec2(picture.Width(), picture.Height()) / drawn),
      columns_((picture.Width() + SQUARE - 1) / SQUARE),
      rows_((picture.Height() + SQUARE - 1) / SQUARE),
      squares_(size_t(columns_) * rows_),
      solid_(squares_.size()) {
    for (int y = 0; y < picture.Height(); ++y) {
        const std::span<const Color32> line = picture.Pixels().subspan(size_t(y) * picture.Width(), picture.Width());
        const size_t first = size_t(y / SQUARE) * columns_;
        for (int column = 0; column < columns_; ++column) {
            if (squares_[first + column]) continue;
            const int start = column * SQUARE, count = std::min(SQUARE, picture.Width() - start);
            uint8_t most = 0;
            for (const Color32 pixel : line.subspan(start, count)) most |= pixel.A;
            if (most) squares_[first + column] = true;
        }
    }
    // Smooth filtering and smaller copies mix in what lies around.
    constexpr int reach = 2;
    const auto isSolid = [&](int left, int top) {
        if (left < reach || top < reach) return false;
        if (left + SQUARE + reach > picture.Width() || top + SQUARE + reach > picture.Height()) return false;
        for (int y = top - reach; y < top + SQUARE + reach; ++y) {
            const auto line = picture.Pixels().subspan(size_t(y) * picture.Width() + left - reach, SQUARE + 2 * reach);
            if (std::any_of(line.begin(), line.end(), [](Color32 pixel) { return pixel.A < 255; })) return false;
        }
        return true;
    };
    for (size_t i = 0; i < squares_.size(); ++i) {
        const int column = static_cast<int>(i) % columns_, row = static_cast<int>(i) / columns_;
        solid_[i] = squares_[i] && isSolid(column * SQUARE, row * SQUARE);
    }
}

bool InkMap::IsSolidIn(const Rect& part) const {
    const auto first = [](float least) { return static_cast<int>(std::floor(least / SQUARE)); };
    const auto end = [](float most) { return static_cast<int>(std::ceil(most / SQUARE)); };
    const Vec2 low = part.Min * scale_, high = part.Max * scale_;
    const int left = first(low.X), right = end(high.X), top = first(low.Y), bottom = end(high.Y);
    if (left < 0 || top < 0 || right > columns_ || bottom > rows_) return false;
    for (int y = top; y < bottom; ++y) {
        for (int x = left; x < right; ++x) {
            if (!solid_[size_t(y) * columns_ + x]) return false;
        }
    }
    return true;
}

Rect InkMap::SeenIn(const Rect& part) const {
    // Smooth filtering reaches a pixel farther.
    const auto first = [](float least) { return std::max(0, static_cast<int>(std::floor((least - 1) / SQUARE))); };
    const auto end = [](float most, int count) {
        return std::min(count, static_cast<int>(std::ceil((most + 1) / SQUARE)));
    };
    const Vec2 low = part.Min * scale_, high = part.Max * scale_;
    const int left = first(low.X), right = end(high.X, columns_);
    const int top = first(low.Y), bottom = end(high.Y, rows_);
    int least = right, most = left, highest = bottom, lowest = top;
    for (int y = top; y < bottom; ++y) {
        const auto row = squares_.begin() + size_t(y) * columns_;
        for (int x = left; x < right; ++x) {
            if (!row[x]) continue;
            least = std::min(least, x), most = std::max(most, x + 1);
            highest = std::min(highest, y), lowest = y + 1;
        }
    }
    if (least >= most) return {part.Min, part.Min};
    return part.Intersection({Vec2(least * SQUARE - 1, highest * SQUARE - 1) / scale_,
                              Vec2(most * SQUARE + 1, lowest * SQUARE + 1) / scale_});
}

}  // namespace engine
