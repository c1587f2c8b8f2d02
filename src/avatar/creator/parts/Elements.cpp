/*
 * Answers questions about an AvatarElement whatever kind of record it holds, by visiting the
 * variant.
 */
#include "avatar/creator/parts/Elements.h"

#include "framework/localization/ToLocalized.h"

namespace game {

const std::string& TrnOf(const AvatarElement& element) {
    // The explicit reference type matters: without it the lambda would return a copy, and the
    // caller a dangling reference.
    return std::visit(
        [](const auto& record) -> auto& { return record->TRN; }, element);
}

std::string NameOf(const AvatarElement& element) {
    return std::visit(
        [](const auto& record) {
            // Decided at compile time for the kind of record; kinds without a NameLocKey get an
            // empty name.
            if constexpr (requires { record->NameLocKey; }) {
                return ToLocalized(record->NameLocKey);
            } else {
                return std::string();
            }
        },
        element);
}

bool HasLivePicture(const AvatarElement& element) {
    const auto& thumbnail = std::visit(
        [](const auto& record) -> auto& { return record->Thumbnail; }, element);
    // An element with no thumbnail record counts as live too.
    return !thumbnail || thumbnail->GenerateDynamicThumbnail;
}

int IndexOf(const std::vector<AvatarElement>& elements, const std::string& trn) {
    const auto found =
        std::find_if(elements.begin(), elements.end(), [&](const auto& element) { return TrnOf(element) == trn; });
    // The first match counts; -1 means that there is none.
    return found == elements.end() ? -1 : static_cast<int>(found - elements.begin());
}

}  // namespace game
