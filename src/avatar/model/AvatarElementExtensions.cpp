#include "avatar/model/AvatarElementExtensions.h"

#include <algorithm>

#include "avatar/model/AvatarExtensions.h"
#include "avatar/model/Tags.h"
#include "framework/IsBlank.h"

namespace game {

namespace {

bool Shows(const SubCategory& subcategory, const AvatarElement& element) {
    switch (subcategory.SubcategoryType) {
        case CategoryType::EquipmentSet:
            return std::holds_alternative<std::shared_ptr<const EquipmentSet>>(element);
        case CategoryType::Painter:
            return std::holds_alternative<std::shared_ptr<const FloatParametersPaint>>(element);
        case CategoryType::Equipment: {
            const auto* const piece = std::get_if<std::shared_ptr<const Equipment>>(&element);
            return piece && SlotOf(**piece) == subcategory.ContentTRN;
        }
        default:
            return false;
    }
}

}  // namespace

std::string AvatarElementExtensions::GetIconTRN(const AvatarElement& avatarElement, std::string_view bodyTypeTag) {
    if (IsBlank(bodyTypeTag)) return {};
    return std::visit(
        [&](const auto& record) {
            const std::string* const icon = record ? record->IconTRNs.Find(bodyTypeTag) : nullptr;
            return icon && !IsBlank(*icon) ? *icon : std::string();
        },
        avatarElement);
}

CategoryExtensions::SubCategories CategoryExtensions::GetValidSubcategoriesForAvatarElements(
    const SubCategories& subcategories, const OrderedMap<std::string, AvatarElement>& avatarElements,
    const Categories& categories, bool isInAvatarEditorMode) {
    SubCategories valid;
    for (const auto& [trn, subcategory] : subcategories) {
        const bool isListed = std::any_of(categories.begin(), categories.end(), [&](const auto& category) {
            return Contains(category.second->SubcategoriesTRN, trn);
        });
        const auto slot = FindRecord<EquipmentSlot>(subcategory->ContentTRN);
        if (!isListed || !slot || (isInAvatarEditorMode && !slot->IsOutfitPiece)) continue;
        if (std::any_of(avatarElements.begin(), avatarElements.end(),
                        [&](const auto& element) { return Shows(*subcategory, element.second); })) {
            valid.Set(trn, subcategory);
        }
    }
    return valid;
}

CategoryExtensions::Categories CategoryExtensions::GetValidCategoriesForSubcategories(
    const Categories& categories, const SubCategories& subcategories, bool isInAvatarEditorMode) {
    Categories valid;
    for (const auto& [trn, category] : categories) {
        const Texts& own = category->SubcategoriesTRN;
        if ((category->CategoryType == CategoryType::Body && !isInAvatarEditorMode) ||
            std::any_of(own.begin(), own.end(), [&](const auto& name) { return subcategories.Contains(name); })) {
            valid.Set(trn, category);
        }
    }
    return valid;
}

}  // namespace game
