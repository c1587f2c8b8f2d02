#pragma once

#include "avatar/model/AvatarElement.h"

namespace game {

struct AvatarElementExtensions {
    /** An element has an icon for each body, because it looks different on each. Empty when there is none. */
    static std::string GetIconTRN(const AvatarElement& avatarElement, std::string_view bodyTypeTag);
};

/** Which tabs of the avatar creator have something to show. */
struct CategoryExtensions {
    using Categories = OrderedMap<std::string, std::shared_ptr<Category>>;
    using SubCategories = OrderedMap<std::string, std::shared_ptr<SubCategory>>;

    static SubCategories GetValidSubcategoriesForAvatarElements(
        const SubCategories& subcategories, const OrderedMap<std::string, AvatarElement>& avatarElements,
        const Categories& categories, bool isInAvatarEditorMode);
    static Categories GetValidCategoriesForSubcategories(const Categories& categories,
                                                         const SubCategories& subcategories, bool isInAvatarEditorMode);
};

}  // namespace game
