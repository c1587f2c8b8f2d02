/*
 * Picks a font for a letter or cluster by walking the candidates in order, and opens its face when
 * it is first chosen. Answers for single letters stay in found_ as indexes into candidates_. Find
 * ends with an open face, or with an empty choice once no candidate is left.
 */
#include "engine/text/FontStack.h"

#include <unicode/uchar.h>

#include <algorithm>

#include "engine/text/FontFace.h"

namespace engine {

FontStack::FontStack(std::vector<Candidate> candidates, OpenFace open)
    : candidates_(std::move(candidates)), open_(std::move(open)) {}

void FontStack::PutFirst(char32_t letter) {
    const auto first = std::find_if(candidates_.begin(), candidates_.end(),
                                    [&](const Candidate& each) { return FcCharSetHasChar(each.Letters, letter); });
    if (first != candidates_.end()) std::rotate(candidates_.begin(), first, first + 1);
}

FontChoice FontStack::Find(std::u32string_view letters) {
    size_t found = candidates_.size();
    const auto known = letters.size() == 1 ? found_.find(letters[0]) : found_.end();
    if (known != found_.end()) {
        found = known->second;
    } else {
        // Two rounds: a font for the whole cluster, then one for its first letter. A find in the
        // first round stops the second.
        for (const std::u32string_view wanted : {letters, letters.substr(0, 1)}) {
            for (size_t i = 0; i < candidates_.size() && found == candidates_.size(); ++i) {
                if (Has(candidates_[i], wanted)) found = i;
            }
        }
        if (found == candidates_.size()) found = 0;
        if (candidates_.empty()) return {};
        if (letters.size() == 1) found_[letters[0]] = found;
    }
    Candidate& candidate = candidates_[found];
    if (!candidate.Face) candidate.Face = open_(candidate.File, candidate.Index);
    if (!candidate.Face) {  // it was uninstalled or is damaged
        // Later candidates move down by one, so found_ is cleared. The repeated search ends, as
        // each failure leaves one candidate fewer.
        candidates_.erase(candidates_.begin() + ptrdiff_t(found));
        found_.clear();
        return Find(letters);
    }
    return {candidate.Face, candidate.Embolden, candidate.Slant};
}

bool FontStack::Has(const Candidate& candidate, std::u32string_view letters) const {
    for (const char32_t letter : letters) {
        // Joiners and variation selectors need no glyph.
        if (!FcCharSetHasChar(candidate.Letters, letter) &&
            !u_hasBinaryProperty(letter, UCHAR_DEFAULT_IGNORABLE_CODE_POINT)) {
            return false;
        }
    }
    return true;
}

}  // namespace engine
