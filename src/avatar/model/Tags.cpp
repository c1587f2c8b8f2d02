#include "avatar/model/Tags.h"

#include <algorithm>

namespace game {

bool Contains(const Texts& texts, std::string_view text) {
    return std::find(texts.begin(), texts.end(), text) != texts.end();
}
bool ShareOne(const Texts& a, const Texts& b) {
    return std::any_of(a.begin(), a.end(), [&](const auto& text) { return Contains(b, text); });
}

TagFilter::TagFilter(const Texts& includeTags, const Texts& excludeTags) {
    Texts bodies;
    for (const auto& [trn, bodyType] : Locator::Get<IDataManager>()->GetByType<BodyType>()) {
        bodies.push_back(bodyType->BodyTypeTag);
    }
    for (const auto& tag : includeTags) (Contains(bodies, tag) ? includedBodies_ : included_).push_back(tag);
    std::copy_if(excludeTags.begin(), excludeTags.end(), std::back_inserter(excluded_),
                 [&](const auto& tag) { return !Contains(bodies, tag); });
}

bool TagFilter::Passes(const Texts& tags) const {
    return (included_.empty() || ShareOne(included_, tags)) &&
           (includedBodies_.empty() || ShareOne(includedBodies_, tags)) && !ShareOne(excluded_, tags);
}

}  // namespace game
