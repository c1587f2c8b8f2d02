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
bool DrawsOnOthers(const std::string& pieceTRN) {
    const auto piece = FindRecord<Equipment>(pieceTRN);
    const auto type = piece ? FindRecord<EquipmentType>(piece->TypeTRN) : nullptr;
    return type && type->EquipperType == EquipperType::ActiveSkinSpriteEquipper;
}

}  // namespace

void Wardrobe::PutOn(const Equipment& piece) {
    const std::string slotTRN = SlotOf(piece);
    if (FindRecord<EquipmentSlot>(slotTRN)) return PutOn(slotTRN, piece.TRN);
    Debug::LogError("Failed to equip item of TRN " + piece.TRN + ". The catalogue has no slot for it",
                    "AvatarEquipment");
}

void Wardrobe::PutOn(const std::string& slotTRN, const std::string& pieceTRN) {
    if (WornIn(slotTRN) == pieceTRN) return;
    std::vector<UnequippedEquipment> displaced;
    Texts freedSlots;
    for (const auto& other : ExcludedBy(slotTRN)) {
        if (WornIn(other).empty()) continue;
        if (!IsUnderwear(WornIn(other)))
            displaced.push_back({other, WornIn(other), avatar_.Equipments.At(other).PaintTRN, {}});
        TakeOff(other);
        Append(freedSlots, ExcludedBy(other));
    }
    Set(slotTRN, pieceTRN);
    BringBack(freedSlots, ExcludedBy(slotTRN));
    auto& waiting = avatar_.UnequippedEquipments;
    waiting.insert(waiting.end(), displaced.begin(), displaced.end());
    FillRequired(slotTRN);
}

void Wardrobe::PutOn(Equipments equipments) {
    const auto bodyType = FindRecord<BodyType>(avatar_.BodyTypeTRN);
    TidyUp(avatar_.Equipments);
    TidyUp(equipments);
    // Looks and outfits may have been made for another body.
    if (bodyType) AvatarExtensions::SetBody(equipments, *bodyType);
    for (const bool drawsOnOthers : {false, true}) {
        for (const auto& [slot, wanted] : equipments) {
            if (DrawsOnOthers(wanted.EquipmentTRN) == drawsOnOthers) PutOn(slot, wanted.EquipmentTRN);
        }
    }
    TidyUp(avatar_.Equipments);
    for (const auto& [slot, wanted] : equipments) {
        EquipmentData* const worn = avatar_.Equipments.Find(slot);
        const bool isLacking = !FindRecord<Equipment>(wanted.EquipmentTRN);
        if (worn && (isLacking || !AvatarExtensions::PaintOf(wanted).empty())) worn->PaintTRN = wanted.PaintTRN;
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

void Wardrobe::Set(const std::string& slotTRN, const std::string& pieceTRN) {
    EquipmentData& worn = avatar_.Equipments[slotTRN];
    worn.EquipmentTRN = pieceTRN;
    const auto slot = FindRecord<EquipmentSlot>(slotTRN);
    const auto piece = FindRecord<Equipment>(pieceTRN);
    // A piece without pictures, "None", has nothing to paint.
    if (!worn.PaintTRN.empty() || !slot || !piece || piece->SpritesTRN.empty()) return;
    worn.PaintTRN = lastWorn_[slotTRN].PaintTRN;
    if (worn.PaintTRN.empty()) worn.PaintTRN = AvatarExtensions::FirstPaintOf(*slot, *piece);
}

/** Puts pieces back into freed slots, the one that went last first. A piece that finds its place taken is forgotten. */
void Wardrobe::BringBack(const Texts& freedSlots, Texts blockedSlots) {
    auto& waiting = avatar_.UnequippedEquipments;
    for (size_t i = waiting.size(); i-- > 0;) {
        const auto [slotTRN, pieceTRN, paintTRN, substitute] = waiting[i];
        if (substitute || !Contains(freedSlots, slotTRN)) continue;
        waiting.erase(waiting.begin() + i);
        if (Contains(blockedSlots, slotTRN) || !WornIn(slotTRN).empty()) continue;
        if (!paintTRN.empty()) avatar_.Equipments[slotTRN].PaintTRN = paintTRN;
        Set(slotTRN, pieceTRN);
        Append(blockedSlots, ExcludedBy(slotTRN));
    }
}

void Wardrobe::FillRequired(const std::string& slotTRN) {
    const auto slot = FindRecord<EquipmentSlot>(slotTRN);
    const Texts required = slot ? slot->RequiredEquipmentSlotTRN : Texts();
    if (required.empty() ||
        std::any_of(required.begin(), required.end(), [&](const auto& trn) { return !WornIn(trn).empty(); })) {
        return;
    }
    for (const auto& other : required) {
        const std::string last = lastWorn_[other].EquipmentTRN;
        if (!last.empty()) return PutOn(other, last);
    }
    const auto first = FindRecord<EquipmentSlot>(required.front());
    const auto body = Locator::Get<IDataManager>()->GetByTRN<BodyType>(avatar_.BodyTypeTRN);
    const auto piece = first && body ? AvatarExtensions::GetStandIn(*first, *body) : nullptr;
    if (piece) PutOn(*piece);
}

}  // namespace game
