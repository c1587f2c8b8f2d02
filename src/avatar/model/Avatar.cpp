#include "avatar/model/Avatar.h"

#include <algorithm>

#include "avatar/model/AvatarExtensions.h"
#include "avatar/model/AvatarsModel.h"
#include "avatar/model/FindRecord.h"
#include "framework/models/SavedModels.h"
#include "state/Character.h"
#include "state/models/GameStateModel.h"

namespace game {

SAVED_MODEL(AvatarsModel, "avatars", {.IsInSnapshots = true})

namespace {

/** Whether both maps hold the same, in any order. */
template <class Value, class Same = std::equal_to<Value>>
bool HoldTheSame(const OrderedMap<std::string, Value>& a, const OrderedMap<std::string, Value>& b, Same same = {}) {
    return a.Count() == b.Count() && std::all_of(a.begin(), a.end(), [&](const auto& entry) {
               const Value* const other = b.Find(entry.first);
               return other && same(entry.second, *other);
           });
}

/** Also of slots that the catalogue lacks: what each outfit had there stays. */
bool IsOutfitPiece(const std::string& slotTRN) {
    const auto slot = FindRecord<EquipmentSlot>(slotTRN);
    return !slot || slot->IsOutfitPiece;
}

bool HasBody(const Avatar& avatar) { return !avatar.BodyTypeTRN.Value().empty(); }

/** The outfit that the story has put on somebody; none for those whom it has not changed, or dressed by tags. */
const Equipments* OutfitOf(const Avatar& avatar) {
    const auto& outfits = Model<GameStateModel>().CharacterOutfits;
    for (const auto& [trn, character] : Locator::Get<IDataManager>()->GetByType<Character>()) {
        const std::string* const name = character->AvatarTRN == avatar.TRN ? outfits.Find(trn) : nullptr;
        if (name) return avatar.Outfits.Find(*name);
    }
    return nullptr;
}

}  // namespace

bool Avatar::Equals(const Avatar& other) const {
    const auto sameClothes = [](const game::Equipments& a, const game::Equipments& b) { return HoldTheSame(a, b); };
    return TRN == other.TRN && BodyTypeTRN.Value() == other.BodyTypeTRN.Value() &&
           SkinColorTRN.Value() == other.SkinColorTRN.Value() && sameClothes(Equipments, other.Equipments) &&
           HoldTheSame(Outfits, other.Outfits, sameClothes) && HoldTheSame(MorphTargetValues, other.MorphTargetValues);
}

void Avatar::AddOrUpdateOutfit(const std::string& outfitName, const game::Equipments& equipment) {
    Outfits.Set(outfitName, equipment);
}

void Avatar::DeleteOutfit(const std::string& outfitName) {
    if (Outfits.Remove(outfitName)) return;
    Debug::LogWarning("Could not remove the outfit " + outfitName + " because doesn't exist in the dictionary",
                      "Screenshots");
}

void Avatar::UpdateOutfitsWithNonOutfitsEquipments() {
    for (auto& [name, outfit] : Outfits) {
        game::Equipments updated;
        for (const auto& [slot, worn] : outfit) {
            if (IsOutfitPiece(slot)) updated.Set(slot, worn);
        }
        for (const auto& [slot, worn] : Equipments) {
            if (!IsOutfitPiece(slot)) updated.Set(slot, worn);
        }
        outfit = std::move(updated);
    }
}

void Avatar::WearWithEveryOutfit(const Texts& slots, const game::Equipments& everydayBefore) {
    const auto wornIn = [](const std::string& slot, const game::Equipments& clothes) {
        const EquipmentData* const worn = clothes.Find(slot);
        return worn ? std::optional(*worn) : std::nullopt;
    };
    for (auto& [name, outfit] : Outfits) {
        for (const std::string& slot : slots) {
            if (wornIn(slot, outfit) != wornIn(slot, everydayBefore)) continue;
            const auto worn = wornIn(slot, Equipments);
            worn ? outfit.Set(slot, *worn) : void(outfit.Remove(slot));
        }
    }
}

void Avatar::Reset() {
    BodyTypeTRN = std::string();
    SkinColorTRN = std::string();
    Equipments.Clear();
    MorphTargetValues.Clear();
    UnequippedEquipments.clear();
    EquipmentsBeforeStripping.Clear();
    CurrentEquipmentSet.reset();
}

void Avatar::Validate() {
    ActivePainters.Remove("SkinSaturation");
    AvatarExtensions::RemoveInvalidSlots(BodyTypeTRN, Equipments);
    for (auto& [name, outfit] : Outfits) AvatarExtensions::RemoveInvalidSlots(BodyTypeTRN, outfit);
}

void AvatarsModel::AddAvatarData(const Avatar& avatar) {
    const auto known = std::ranges::find(AvatarsData, avatar.TRN, &Avatar::TRN);
    if (known == AvatarsData.end()) {
        AvatarsData.push_back(avatar);
    } else {
        *known = avatar;
    }
}

void AvatarsModel::AddClothes(const Avatar& avatar) {
    const auto known = std::ranges::find(AvatarsData, avatar.TRN, &Avatar::TRN);
    if (known != AvatarsData.end() && HasBody(*known)) return AddAvatarData(avatar);
    AddAvatarData({.TRN = avatar.TRN, .Equipments = AvatarExtensions::GetGarments(avatar.Equipments)});
}

void AvatarsModel::PutIntoCatalogue() const {
    const auto catalogue = Locator::Get<IDataManager>();
    for (const Avatar& saved : AvatarsData) {
        const auto content = FindRecord<Avatar>(saved.TRN);
        if (!content && !HasBody(saved)) continue;
        const auto avatar = std::make_shared<Avatar>(HasBody(saved) ? saved : *content);
        if (!HasBody(saved)) {
            // An update may have changed what they wear in an outfit.
            const auto* const outfit = OutfitOf(*content);
            avatar->Equipments = AvatarExtensions::GetEquipmentsWith(*content, outfit ? *outfit : saved.Equipments);
        } else if (content) {
            const auto body = catalogue->GetByTRN<BodyType>(saved.BodyTypeTRN);
            for (const auto& [name, outfit] : content->Outfits) {
                if (avatar->Outfits.Contains(name)) continue;
                avatar->Outfits.Set(name, AvatarExtensions::Fits(outfit, *body) ? outfit : avatar->Equipments);
            }
            // The content's outfits were made for the content's face.
            avatar->UpdateOutfitsWithNonOutfitsEquipments();
        }
        catalogue->AddOrUpdateData(avatar);
    }
}

}  // namespace game
