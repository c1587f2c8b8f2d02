#include "ui/creator/models/OtherLooksModel.h"

#include <algorithm>
#include <array>

#include "framework/models/SavedModels.h"

namespace game {

SAVED_MODEL(OtherLooksModel, "other-looks")

void OtherLooksModel::Keep(const Avatar& shown) {
    auto looks = Looks.Value();
    looks.insert(looks.begin() + (IsBack ? 0 : 1), std::make_shared<Avatar>(shown));
    const auto isMade = [this](const auto& look) { return IsMade(*look); };
    // What nobody has made is only missed where there is nothing else.
    const auto end = std::stable_partition(looks.begin(), looks.end(), isMade);
    looks.resize(std::clamp<size_t>(end - looks.begin(), 1, 2));
    IsBack = false;
    Looks = std::move(looks);
}

Avatar OtherLooksModel::Exchange(const Avatar& shown) {
    const auto looks = Looks.Value();
    IsBack = !IsBack;
    Looks = {looks.size() > 1 && !IsMade(shown) ? looks[1] : std::make_shared<Avatar>(shown)};
    return *looks.front();
}

bool OtherLooksModel::IsMade(const Avatar& look) const {
    return std::ranges::none_of(std::array{Found, Thrown}, [&look](const auto& given) {
        if (!given) return false;
        Avatar other = *given;
        other.Outfits = look.Outfits;
        return look.Equals(other) && look.ActivePainters == other.ActivePainters;
    });
}

}  // namespace game
