#include "engine/draw/LayerChoice.h"

#include <algorithm>
#include <utility>

namespace engine {
namespace {

/** How many pieces at the end are the same in both, when there are more or fewer than before. */
size_t SameAtEnd(const LayerChoice::Pieces& before, const LayerChoice::Pieces& next) {
    if (before.size() == next.size()) return 0;
    const size_t least = std::min(before.size(), next.size());
    return std::mismatch(before.rbegin(), before.rbegin() + least, next.rbegin()).first - before.rbegin();
}

/** The lowest layer is copied instead of drawn, which costs next to nothing, like the background. */
int64_t CostOf(const Layer& layer) { return layer.First == 0 ? layer.Area.Size() / 4 : layer.Area.Size(); }
int64_t CostOfPieces(const LayerChoice::Pieces& pieces, const Layer& layer) {
    int64_t cost = 0;
    for (size_t i = std::max<size_t>(layer.First, 1); i < layer.End; ++i) cost += pieces[i].Area.Size();
    return cost;
}

}  // namespace

void LayerChoice::GoOn(const Pieces& before, const Pieces& next, bool isWhole, std::span<Layer* const> layers) {
    wholeInARow_ = isWhole ? wholeInARow_ + 1 : 0;
    const size_t sameAtEnd = SameAtEnd(before, next);
    const auto more = static_cast<ptrdiff_t>(next.size()) - static_cast<ptrdiff_t>(before.size());
    const size_t end = before.size() - sameAtEnd;
    for (Layer* const layer : layers) {
        if (more == 0) break;
        if (layer->First >= end) {
            layer->First += more, layer->End += more;
        } else if (layer->End > std::min(end, end + more)) {
            // The change lies inside this layer: HasChanged() finds that it ends nowhere.
            layer->End = SIZE_MAX;
        }
    }
    const auto ages = std::exchange(ages_, std::vector<int>(next.size()));
    for (size_t i = 0; i < next.size(); ++i) {
        const size_t old = i < next.size() - sameAtEnd ? i : i - more;
        const bool isSame = old < std::min(before.size(), ages.size()) && before[old] == next[i];
        ages_[i] = isSame ? ages[old] + 1 : 0;
    }
}

bool LayerChoice::HasChanged(const Layer& layer) const {
    const auto end = ages_.begin() + std::min(layer.End, ages_.size());
    return layer.End > ages_.size() || std::find(ages_.begin() + layer.First, end, 0) != end;
}

std::optional<Layer> LayerChoice::Choose(const Pieces& pieces, int64_t pixels, int64_t drawn,
                                         std::span<const Layer> layers) const {
    if (drawn < pixels / 4) return std::nullopt;
    // While every picture is drawn whole, a sheet pays even if it does not last.
    const int steady = wholeInARow_ > 1 ? 1 : 3;
    for (size_t first = 0, end; first < pieces.size(); first = std::max(end, first + 1)) {
        PixelArea area = pieces[first].Area;
        for (end = first; end < pieces.size() && ages_[end] >= steady; ++end) {
            if (first > 0 && !pieces[end].BlendsNormally) break;
            area = area.Union(pieces[end].Area);
        }
        const Layer next{first, end, area};
        int64_t saved = CostOfPieces(pieces, next) - CostOf(next);
        bool isLarger = false;
        for (const Layer& layer : layers) {
            if (layer.First < first || layer.End > end) continue;
            saved -= CostOfPieces(pieces, layer) - CostOf(layer);
            isLarger = true;
        }
        if (saved < pixels / 2) continue;
        // Somebody who only pauses would soon cost a layer that took the place of others.
        constexpr int pause = 12;
        if (isLarger && *std::min_element(ages_.begin() + first, ages_.begin() + end) < pause) continue;
        return next;
    }
    return std::nullopt;
}

}  // namespace engine
