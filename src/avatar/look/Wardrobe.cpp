#include "avatar/look/Wardrobe.h"

#include <algorithm>

#include "avatar/model/AvatarExtensions.h"
#include "avatar/model/Tags.h"

namespace game {

namespace {

void Append(Texts& to, const Texts& more) { to.insert(to.end(), more.begin(), more.end()); }

}  // namespace

void Wardrobe::PutOn(const Equipment& piece) {
    const auto slot = FindRecord<EquipmentSlot>(SlotOf(piece));
    if (!slot) {
        Debug::LogError("Failed to equip item of TRN " + piece.TRN + ". The catalogue has no slot for it",
                        "AvatarEquipment");
        return;
    }
    if (WornIn(slot->TRN) == piece.TRN) return;

    std::vector<UnequippedEquipment> displaced;
    Texts freedSlots;
    for (const auto& other : slot->EquipmentSlotsTRNToUnequip) {
        if (WornIn(other).empty()) continue;
        displaced.push_back({other, WornIn(other)});
        TakeOff(other);
        if (const auto otherSlot = FindRecord<EquipmentSlot>(other)) {
            Append(freedSlots, otherSlot->EquipmentSlotsTRNToUnequip);
        }
    }
    Set(slot->TRN, piece.TRN);
    BringBack(freedSlots, slot->EquipmentSlotsTRNToUnequip);
    auto& waiting = avatar_.UnequippedEquipments;
    waiting.insert(waiting.end(), displaced.begin(), displaced.end());
    FillRequired(*slot);
}

void Wardrobe::TakeOff(const std::string& slotTRN) {
    if (EquipmentData* const worn = avatar_.Equipments.Find(slotTRN)) worn->EquipmentTRN.clear();
}

const std::string& Wardrobe::WornIn(const std::string& slotTRN) const {
    static const std::string nothing;
    const EquipmentData* const worn = avatar_.Equipments.Find(slotTRN);
    return worn ? worn->EquipmentTRN : nothing;
}

void Wardrobe::Set(const std::string& slotTRN, const std::string& pieceTRN) {
    avatar_.Equipments[slotTRN].EquipmentTRN = pieceTRN;
    lastWorn_[slotTRN] = pieceTRN;
}

/** The piece that went last comes first. What finds its place taken is forgotten. */
void Wardrobe::BringBack(const Texts& freedSlots, Texts blockedSlots) {
    auto& waiting = avatar_.UnequippedEquipments;
    for (size_t i = waiting.size(); i-- > 0;) {
        const auto [slotTRN, pieceTRN] = waiting[i];
        if (!Contains(freedSlots, slotTRN)) continue;
        waiting.erase(waiting.begin() + i);
        if (Contains(blockedSlots, slotTRN) || !WornIn(slotTRN).empty()) continue;
        Set(slotTRN, pieceTRN);
        if (const auto slot = FindRecord<EquipmentSlot>(slotTRN)) {
            Append(blockedSlots, slot->EquipmentSlotsTRNToUnequip);
        }
    }
}

/** Only slots that were never used count as empty. */
void Wardrobe::FillRequired(const EquipmentSlot& slot) {
    const Texts& required = slot.RequiredEquipmentSlotTRN;
    if (required.empty() || std::any_of(required.begin(), required.end(),
                                        [&](const auto& trn) { return avatar_.Equipments.Contains(trn); })) {
        return;
    }
    for (const auto& slotTRN : required) {
        const auto last = lastWorn_.find(slotTRN);
        const auto piece = last == lastWorn_.end() ? nullptr : FindRecord<Equipment>(last->second);
        if (piece) return PutOn(*piece);
    }
    const auto catalogue = Locator::Get<IDataManager>();
    for (const auto& [typeTRN, type] : catalogue->GetByType<EquipmentType>()) {
        if (type->EquipmentSlotTRN != required.front()) continue;
        for (const auto& [trn, piece] : catalogue->GetByType<Equipment>()) {
            if (piece->TypeTRN == typeTRN) return PutOn(*piece);
        }
    }
}

}  // namespace game
