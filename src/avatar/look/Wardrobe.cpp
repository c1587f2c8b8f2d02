#include "avatar/look/Wardrobe.h"

#include <algorithm>

#include "avatar/model/AvatarCreatorConfig.h"
#include "avatar/model/AvatarExtensions.h"
#include "avatar/model/Tags.h"

namespace game {

namespace {

void Append(Texts& to, const Texts& more) { to.insert(to.end(), more.begin(), more.end()); }

bool IsUnderwear(const std::string& pieceTRN) {
    const auto piece = FindRecord<Equipment>(pieceTRN);
    return piece && Contains(piece->Tags, AvatarCreatorConfig::UnderwearTag());
}

/** Whether the piece is drawn on the skins of others. Such pieces are put on last. */
bool DrawsOnOthers(const Equipment& piece) {
    const auto type = FindRecord<EquipmentType>(piece.TypeTRN);
    return type && type->EquipperType == EquipperType::ActiveSkinSpriteEquipper;
}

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
        if (!IsUnderwear(WornIn(other)))
            displaced.push_back({other, WornIn(other), avatar_.Equipments.At(other).PaintTRN});
        TakeOff(other);
        if (const auto otherSlot = FindRecord<EquipmentSlot>(other)) {
            Append(freedSlots, otherSlot->EquipmentSlotsTRNToUnequip);
        }
    }
    Set(*slot, piece);
    BringBack(freedSlots, slot->EquipmentSlotsTRNToUnequip);
    auto& waiting = avatar_.UnequippedEquipments;
    waiting.insert(waiting.end(), displaced.begin(), displaced.end());
    FillRequired(*slot);
}

void Wardrobe::PutOn(Equipments equipments) {
    const auto bodyType = FindRecord<BodyType>(avatar_.BodyTypeTRN);
    TidyUp(avatar_.Equipments);
    TidyUp(equipments);
    // Looks and outfits may have been made for another body.
    if (const auto skin = bodyType ? FindRecord<Equipment>(bodyType->BodyTypeEquipmentTRN) : nullptr) {
        equipments.Set(SlotOf(*skin), {skin->TRN, {}});
    }
    for (const bool drawsOnOthers : {false, true}) {
        for (const auto& [slot, wanted] : equipments) {
            const auto piece = FindRecord<Equipment>(wanted.EquipmentTRN);
            if (piece && DrawsOnOthers(*piece) == drawsOnOthers) PutOn(*piece);
        }
    }
    TidyUp(avatar_.Equipments);
    for (const auto& [slot, wanted] : equipments) {
        EquipmentData* const worn = avatar_.Equipments.Find(slot);
        if (worn && !AvatarExtensions::PaintOf(wanted).empty()) worn->PaintTRN = wanted.PaintTRN;
    }
    if (!bodyType) return;
    if (const auto set = AvatarExtensions::GetEquipmentSet(bodyType->BodyTypeTag, avatar_.Equipments)) {
        avatar_.CurrentEquipmentSet = *set;
    }
}

void Wardrobe::TidyUp(Equipments& equipments) {
    for (const auto& [slot, worn] : equipments) {
        if (worn.EquipmentTRN.empty() && !worn.PaintTRN.empty()) lastWorn_[slot].PaintTRN = worn.PaintTRN;
    }
    AvatarExtensions::RemoveInvalidSlots(avatar_.BodyTypeTRN, equipments);
}

void Wardrobe::TakeOffGarments(const Texts& slotExceptions) {
    for (const auto& [trn, worn] : Equipments(avatar_.Equipments)) {
        const auto slot = FindRecord<EquipmentSlot>(trn);
        if (slot && slot->IsGarmentSlot && !Contains(slotExceptions, trn)) TakeOff(trn);
    }
}

void Wardrobe::ChangeInto(const Equipments& outfit) {
    Texts slots;
    for (const auto& [slot, worn] : outfit) slots.push_back(slot);
    TakeOffGarments(slots);
    PutOn(outfit);
}

void Wardrobe::TakeOff(const std::string& slotTRN) {
    EquipmentData* const worn = avatar_.Equipments.Find(slotTRN);
    if (!worn || worn->EquipmentTRN.empty()) return;
    EquipmentData& last = lastWorn_[slotTRN];
    if (!IsUnderwear(worn->EquipmentTRN)) last.EquipmentTRN = worn->EquipmentTRN;
    last.PaintTRN = worn->PaintTRN;
    worn->EquipmentTRN.clear();
}

const std::string& Wardrobe::WornIn(const std::string& slotTRN) const {
    static const std::string nothing;
    const EquipmentData* const worn = avatar_.Equipments.Find(slotTRN);
    return worn ? worn->EquipmentTRN : nothing;
}

void Wardrobe::Set(const EquipmentSlot& slot, const Equipment& piece) {
    EquipmentData& worn = avatar_.Equipments[slot.TRN];
    worn.EquipmentTRN = piece.TRN;
    // A piece without pictures, "None", has nothing to paint.
    if (!worn.PaintTRN.empty() || piece.SpritesTRN.empty()) return;
    worn.PaintTRN = lastWorn_[slot.TRN].PaintTRN;
    if (worn.PaintTRN.empty()) worn.PaintTRN = AvatarExtensions::FirstPaintOf(slot, piece);
}

/** Puts pieces back into freed slots, the one that went last first. A piece that finds its place taken is forgotten. */
void Wardrobe::BringBack(const Texts& freedSlots, Texts blockedSlots) {
    auto& waiting = avatar_.UnequippedEquipments;
    for (size_t i = waiting.size(); i-- > 0;) {
        const auto [slotTRN, pieceTRN, paintTRN] = waiting[i];
        if (!Contains(freedSlots, slotTRN)) continue;
        waiting.erase(waiting.begin() + i);
        if (Contains(blockedSlots, slotTRN) || !WornIn(slotTRN).empty()) continue;
        const auto slot = FindRecord<EquipmentSlot>(slotTRN);
        const auto piece = FindRecord<Equipment>(pieceTRN);
        if (!slot || !piece) continue;  // they went with an update of the content
        if (!paintTRN.empty()) avatar_.Equipments[slotTRN].PaintTRN = paintTRN;
        Set(*slot, *piece);
        Append(blockedSlots, slot->EquipmentSlotsTRNToUnequip);
    }
}

void Wardrobe::FillRequired(const EquipmentSlot& slot) {
    const Texts& required = slot.RequiredEquipmentSlotTRN;
    if (required.empty() ||
        std::any_of(required.begin(), required.end(), [&](const auto& trn) { return !WornIn(trn).empty(); })) {
        return;
    }
    for (const auto& slotTRN : required) {
        const auto last = lastWorn_.find(slotTRN);
        const auto piece = last == lastWorn_.end() ? nullptr : FindRecord<Equipment>(last->second.EquipmentTRN);
        if (piece) return PutOn(*piece);
    }
    const auto catalogue = Locator::Get<IDataManager>();
    for (const auto& [typeTRN, type] : catalogue->GetByType<EquipmentType>()) {
        if (type->EquipmentSlotTRN != required.front()) continue;
        for (const auto& [trn, piece] : catalogue->GetByType<Equipment>()) {
            if (piece->TypeTRN == typeTRN && !IsUnderwear(trn)) return PutOn(*piece);
        }
    }
}

}  // namespace game
