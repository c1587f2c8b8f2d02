/*
 * Works out which shapes and pictures an avatar shows on one skeleton. The equipment is resolved
 * to records, and a Dresser then adds parts to the look: first the default skin, then pieces that
 * bring their own skin, then those drawn on skins that are worn already. Each part is known by
 * slot and key, and a later one takes the place of an earlier one. Pieces that lack a skin, shape
 * or picture are passed over part by part, so the rest still shows.
 */
#include "avatar/look/SkeletonLook.h"

#include <algorithm>

#include "avatar/model/FindRecord.h"
#include "engine/core/Format.h"

namespace game {

namespace {

using Skin = std::shared_ptr<const skeleton::Skin>;

// Both pointers are set in whatever PiecesOf returns, so users read them without a check.
struct WornPiece {
    std::shared_ptr<const Equipment> Piece;
    std::shared_ptr<const EquipmentType> Type;
};

std::vector<WornPiece> PiecesOf(const Equipments& equipments) {
    std::vector<WornPiece> pieces;
    for (const auto& [slot, worn] : equipments) {
        const auto piece = worn.EquipmentTRN.empty() ? nullptr : FindRecord<Equipment>(worn.EquipmentTRN);
        // A piece whose own record or type record is not found is left out without a message.
        const auto type = piece ? FindRecord<EquipmentType>(piece->TypeTRN) : nullptr;
        if (type) pieces.push_back({piece, type});
    }
    return pieces;
}

/**
 * What the form of somebody's pieces depends on. Clothes that were stripped off still count, and so does what stayed
 * on.
 */
Equipments WornAround(const Avatar& avatar) {
    if (!avatar.IsStripped) return avatar.Equipments;
    Equipments all = avatar.EquipmentsBeforeStripping;
    for (const auto& [trn, worn] : avatar.Equipments) {
        const auto slot = FindRecord<EquipmentSlot>(trn);
        // Slots that can be stripped keep what they held before; the others take what is worn now,
        // which may have changed since.
        if (slot && !slot->IsStrippable) all.Set(trn, worn);
    }
    return all;
}

/** Programs for the pictures in a slot, by the name of the skeleton's slot. */
using PreProcesses = OrderedMap<std::string, std::shared_ptr<const TexturePreProcessParameters>>;

PreProcesses PreProcessesOf(const Avatar& avatar) {
    PreProcesses all;
    for (const auto& [type, painter] : avatar.ActivePainters) {
        const auto paint = FindRecord<FloatParametersPaint>(painter.PaintTRN);
        if (!paint || !paint->RequiresPreProcessForEquipment) continue;
        for (const auto& parameters : paint->PreProcessParameters) {
            // The pointer leads to the parameters inside the paint but shares ownership of the
            // whole paint, so they live as long as somebody holds them.
            all.Set(parameters.EquipmentSlotName, {paint, &parameters});
        }
    }
    return all;
}

/** Puts pieces on one skeleton. */
class Dresser {
  public:
    Dresser(SkeletonLook& look, const Avatar& avatar, AvatarPart part)
        : look_(look), part_(part), preProcesses_(PreProcessesOf(avatar)), around_(PiecesOf(WornAround(avatar))) {}

    void PutOn(const WornPiece& worn);
    /** Puts on what every skeleton shows without being asked. */
    void PutOnDefaults();

  private:
    const std::vector<EquipmentSkin>& SkinsOf(const EquipmentType& type) const;
    /** The skin whose shapes the piece takes; none, with an error in the log, when there is none. */
    Skin TemplateOf(const WornPiece& worn, const EquipmentSkin& group);
    // Adds the part, or puts it where one with the same slot and key was. The replacement keeps
    // the old position in Parts, and this is how clothes take over from defaults.
    void Add(WornPart part);
    /** Logs the problem, but not for what is worn on both skeletons: there, half of the slots are missing on each. */
    void Complain(const WornPiece& worn, const std::string& problem) const {
        if (worn.Type->AvatarPart != AvatarPart::All) {
            Debug::LogError("Could not equip " + worn.Piece->TRN + ". " + problem, "AvatarEquipment");
        }
    }

    SkeletonLook& look_;
    const AvatarPart part_;
    const PreProcesses preProcesses_;
    const std::vector<WornPiece> around_;
};

/** The skins for a type, which may have another form beside certain pieces. The piece that was put on last decides. */
const std::vector<EquipmentSkin>& Dresser::SkinsOf(const EquipmentType& type) const {
    // Begins with the usual form. Each piece around may replace it, so the last match wins, unless
    // one says Below, which ends the search. An empty form counts as no match.
    const std::vector<EquipmentSkin>* skins = &type.EquipmentSkins;
    for (const auto& other : around_) {
        const auto* const behavior = other.Type->DynamicLayerEffects.Find(type.EquipmentSlotTRN);
        const auto* const form = behavior ? type.DynamicLayerEquipmentSkins.Find(*behavior) : nullptr;
        if (!form || form->empty()) continue;
        skins = form;
        // What is tucked into trousers stays so below a jacket.
        if (*behavior == DynamicLayerBehavior::Below) break;
    }
    return *skins;
}

Skin Dresser::TemplateOf(const WornPiece& worn, const EquipmentSkin& group) {
    if (worn.Type->EquipperType == EquipperType::ActiveSkinSpriteEquipper) {
        // These pieces bring no skin: the first name in the group that is among the look's skins
        // is taken, and the list is not extended. So the result depends on what was put on before.
        for (const auto& name : group.Skins) {
            const auto active = std::find_if(look_.Skins.begin(), look_.Skins.end(),
                                             [&](const Skin& skin) { return skin->Name == name; });
            if (active != look_.Skins.end()) return *active;
        }
        Complain(worn, "None of the skins that it is drawn on is worn");
        return nullptr;
    }
    const Skin skin = group.Skins.empty() ? nullptr : look_.Data->FindSkin(group.Skins.front());
    if (!skin) {
        Complain(worn, Format("{0} has no skin {1}", look_.Data->Name, group.Skins.empty() ? "" : group.Skins.front()));
    } else if (std::find(look_.Skins.begin(), look_.Skins.end(), skin) == look_.Skins.end()) {
        // Each skin is listed once, even if several groups or pieces use it. This list is also
        // what the branch above searches.
        look_.Skins.push_back(skin);
    }
    return skin;
}

void Dresser::Add(WornPart part) {
    const auto same = std::find_if(look_.Parts.begin(), look_.Parts.end(), [&](const WornPart& other) {
        return other.Slot == part.Slot && other.Key == part.Key;
    });
    if (same == look_.Parts.end()) {
        look_.Parts.push_back(std::move(part));
    } else {
        *same = std::move(part);
    }
}

void Dresser::PutOn(const WornPiece& worn) {
    const EquipmentType& type = *worn.Type;
    if (type.AvatarPart != AvatarPart::All && type.AvatarPart != part_) return;
    const auto slotRecord = FindRecord<EquipmentSlot>(type.EquipmentSlotTRN);
    const Texts& pictures = worn.Piece->SpritesTRN;
    size_t picture = 0;
    for (const EquipmentSkin& group : SkinsOf(type)) {
        // The pictures of all groups form one list, and first is where this group's begin. With
        // groups of 2 and 3 parts, the second one begins at picture 2. The count moves on before
        // the skin is looked up, so that a group without a skin still uses up its pictures and
        // later groups keep theirs.
        const size_t first = std::exchange(picture, picture + group.EquipmentParts.size());
        const Skin skin = TemplateOf(worn, group);
        if (!skin) continue;
        if (type.EquipperType == EquipperType::SkinEquipper) {
            for (int slot = 0; slot < skin->SlotCount(); ++slot) {
                // The whole skin is worn as it is: its parts get no picture of the piece and no
                // program.
                for (const auto& entry : skin->Entries(slot)) Add({slot, entry.Key, entry.Attachment, {}, {}});
            }
            continue;
        }
        for (size_t i = 0; i < group.EquipmentParts.size(); ++i) {
            const auto& [slotName, key] = group.EquipmentParts[i];
            const int slot = look_.Data->FindSlot(slotName);
            // A slot that the skeleton does not have comes back negative and must not reach Find.
            const auto shape = slot < 0 ? nullptr : skin->Find(slot, key);
            if (!shape) {
                Complain(worn, Format("{0} has no {1} in slot {2}", skin->Name, key, slotName));
            } else if (first + i >= pictures.size()) {
                // With 3 pictures, the part at index 3 is the fourth, and the message says 3
                // pictures for 4 parts. Parts before it are still put on.
                Complain(worn, Format("It has {0} pictures for {1} parts", pictures.size(), first + i + 1));
            } else {
                // A program is used just where the equipment slot asks for one and the piece is a
                // SpriteEquipper; a null program in the part means that there is none.
                const bool isOpen = slotRecord && slotRecord->RequiresPreProcessing &&
                                    type.EquipperType == EquipperType::SpriteEquipper;
                const auto* const preProcess = isOpen ? preProcesses_.Find(slotName) : nullptr;
                Add({slot, key, shape, pictures[first + i], preProcess ? *preProcess : nullptr});
            }
        }
    }
}

// Must run before any PutOn: Add lets the later part win, so defaults put on afterwards would
// cover clothes with the same slot and key.
void Dresser::PutOnDefaults() {
    const auto& skin = look_.Data->DefaultSkin;
    for (int slot = 0; slot < skin->SlotCount(); ++slot) {
        for (const auto& entry : skin->Entries(slot)) Add({slot, entry.Key, entry.Attachment, {}, {}});
    }
}

}  // namespace

SkeletonLook SkeletonLook::Of(const Avatar& avatar, AvatarPart part,
                              std::shared_ptr<const skeleton::SkeletonData> data) {
    SkeletonLook look{std::move(data), {}, {}};
    // The dresser writes into look by reference, and TemplateOf reads back from it the skins that
    // earlier calls have added.
    Dresser dresser(look, avatar, part);
    dresser.PutOnDefaults();
    const auto pieces = PiecesOf(avatar.Equipments);
    // Pieces that are drawn on the skins of others come last.
    for (const bool drawsOnOthers : {false, true}) {
        for (const auto& worn : pieces) {
            if ((worn.Type->EquipperType == EquipperType::ActiveSkinSpriteEquipper) == drawsOnOthers) {
                dresser.PutOn(worn);
            }
        }
    }
    return look;
}

}  // namespace game
