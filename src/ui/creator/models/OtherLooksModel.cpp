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
    IsBack = HasReturned = false;
    Looks = std::move(looks);
}

Avatar OtherLooksModel::Exchange(const Avatar& shown) {
    auto looks = Looks.Value();
    const Avatar next = *looks.front();
    looks.erase(looks.begin());
    // Whoever is left comes again first, so that one can compare. Then it is another one's turn.
    looks.insert(HasReturned && !IsBack ? looks.end() : looks.begin(), std::make_shared<Avatar>(shown));
    HasReturned = IsBack;
    IsBack = !IsBack;
    Looks = std::move(looks);
    return next;
}

bool OtherLooksModel::IsSameLook(const Avatar& one, Avatar other) {
    other.Outfits = one.Outfits;
    return one.Equals(other) && one.ActivePainters == other.ActivePainters;
}

bool OtherLooksModel::IsMade(const Avatar& look) const {
    return std::ranges::none_of(std::array{Found, Thrown},
                                [&look](const auto& given) { return given && IsSameLook(look, *given); });
}

void OtherLooksModel::Loaded() {
    auto looks = Looks.Value();
    std::erase(looks, nullptr);
    Looks = std::move(looks);
}

}  // namespace game
