#include "avatar/model/ElementFilters.h"

#include <algorithm>

#include "avatar/IAvatarElementStateService.h"
#include "avatar/model/AvatarExtensions.h"
#include "avatar/model/Paints.h"

namespace game {

namespace {

template <class Element>
bool IsForSale(const Element& element) {
    return Locator::Get<IAvatarElementStateService>()->GetStateOfAvatarElement(element) ==
           AvatarElementState::Purchasable;
}

void AddMissing(Texts& list, const std::string& text) {
    if (!Contains(list, text)) list.push_back(text);
}

}  // namespace

ElementFilters::EquipmentMap ElementFilters::EquipmentsFor(const EquipmentSlot& slot, const EquipmentMap& candidates,
                                                           const BodyType& body) const {
    Texts include = IncludeTags, exclude = ExcludeTags;
    if (slot.IsGenderExclusive) {
        AddMissing(include, body.BodyTypeTag);
        for (const auto& tag : body.ExcludeBodyTypeTags) AddMissing(exclude, tag);
    }
    const TagFilter filter(include, exclude);
    EquipmentMap passed;
    for (const auto& [trn, piece] : candidates) {
        if (SlotOf(*piece) != slot.TRN || !filter.Passes(*piece)) continue;
        if (!ExcludePurchasables || !IsForSale(*piece)) passed.Set(trn, piece);
    }
    return passed;
}

OrderedMap<std::string, std::shared_ptr<EquipmentSet>> ElementFilters::SetsFor(const EquipmentSlot& slot,
                                                                               const EquipmentMap& available) const {
    const TagFilter filter(IncludeTags, ExcludeTags);
    OrderedMap<std::string, std::shared_ptr<EquipmentSet>> passed;
    const auto& sets = Locator::Get<IDataManager>()->GetByType<EquipmentSet>();
    for (const auto& trn : slot.EquipmentSetsTRN) {
        const auto* const set = sets.Find(trn);
        if (!set || (*set)->EquipmentTRNs.empty() || !filter.Passes(**set)) continue;
        if (ExcludePurchasables && IsForSale(**set)) continue;
        if (EquipmentSetExtensions::IsAvailable(**set, available)) passed.Set(trn, *set);
    }
    return passed;
}

std::vector<std::shared_ptr<const FloatParametersPaint>> ElementFilters::ElementPaintsFor(
    const EquipmentSlot& slot) const {
    if (slot.Painter != PainterIds::FLOAT_PARAMETERS) return {};
    const TagFilter filter(IncludeTags, ExcludeTags);
    std::vector<std::shared_ptr<const FloatParametersPaint>> passed;
    for (const auto& trn : slot.SlotPaintsTRN) {
        const auto paint = FindRecord<FloatParametersPaint>(trn);
        if (paint && filter.Passes(*paint) && !(ExcludePurchasables && IsForSale(*paint))) passed.push_back(paint);
    }
    return passed;
}

OrderedMap<std::string, std::shared_ptr<Category>> ElementFilters::Categories(bool isInAvatarEditorMode,
                                                                              const BodyType& body,
                                                                              const EquipmentMap& available) const {
    const auto catalogue = Locator::Get<IDataManager>();
    const auto& bodies = catalogue->GetByType<BodyType>();
    const TagFilter filter(IncludeTags, ExcludeTags);
    const bool hasBodies = !isInAvatarEditorMode && std::any_of(bodies.begin(), bodies.end(), [&](const auto& entry) {
        return filter.Passes(*entry.second);
    });
    OrderedMap<std::string, std::shared_ptr<Category>> offered;
    for (const auto& [trn, category] : catalogue->GetByType<Category>()) {
        if (isInAvatarEditorMode && category->OrderInAvatarEditorMode < 0) continue;
        if ((hasBodies && category->CategoryType == CategoryType::Body) ||
            !Subcategories(*category, isInAvatarEditorMode, body, available).IsEmpty()) {
            offered.Set(trn, category);
        }
    }
    return offered;
}

OrderedMap<std::string, std::shared_ptr<SubCategory>> ElementFilters::Subcategories(
    const Category& category, bool isInAvatarEditorMode, const BodyType& body, const EquipmentMap& available) const {
    // Pieces that are for sale are offered, too.
    const ElementFilters all{IncludeTags, ExcludeTags, false};
    const auto& records = Locator::Get<IDataManager>()->GetByType<SubCategory>();
    OrderedMap<std::string, std::shared_ptr<SubCategory>> offered;
    for (const auto& trn : category.SubcategoriesTRN) {
        const auto* const subcategory = records.Find(trn);
        const auto slot = subcategory ? FindRecord<EquipmentSlot>((*subcategory)->ContentTRN) : nullptr;
        if (!slot || (*subcategory)->Hide || (isInAvatarEditorMode && !slot->IsOutfitPiece)) continue;
        const bool isOnBody = Contains(body.EquipmentSlotsTRN, slot->TRN);
        const bool hasSome = [&] {
            switch ((*subcategory)->SubcategoryType) {
                case CategoryType::Equipment:
                    return isOnBody && !all.EquipmentsFor(*slot, available, body).IsEmpty();
                case CategoryType::EquipmentSet:
                    return isOnBody && !all.SetsFor(*slot, available).IsEmpty();
                case CategoryType::Painter:
                    return !isInAvatarEditorMode && !all.ElementPaintsFor(*slot).empty();
                default:
                    return false;
            }
        }();
        if (hasSome) offered.Set(trn, *subcategory);
    }
    return offered;
}

}  // namespace game
