/*
 * Gathers the TRNs of pictures that an avatar, an outfit or a whole creator needs, without loading
 * any of them. The methods go from large to small, from creator to avatar to equipment and paint,
 * look up records by TRN, and end in Add. Since Add drops repeats, callers may name the same
 * picture as often as they like.
 */
#include "avatar/look/AvatarPictures.h"

#include <algorithm>

#include "avatar/model/AvatarCreatorConfig.h"
#include "avatar/model/AvatarElementExtensions.h"
#include "avatar/model/AvatarExtensions.h"
#include "avatar/model/AvatarSettings.h"
#include "avatar/model/Tags.h"

namespace game {

void AvatarPictures::Add(const std::string& trn) {
    // The set tells whether a TRN is new and the list keeps the order of first mention: a, b, a
    // gives a, b. Empty TRNs are skipped.
    if (!trn.empty() && known_.insert(trn).second) trns_.push_back(trn);
}

void AvatarPictures::AddEquipment(const Equipment& equipment) {
    for (const auto& sprite : equipment.SpritesTRN) Add(sprite);
}

void AvatarPictures::AddPaint(const std::string& paintTRN) {
    if (paintTRN.empty()) return;
    // The TRN does not tell the kind of paint, so both kinds are tried; one that fits neither adds
    // nothing.
    if (const auto paint = FindRecord<TexturePaint>(paintTRN)) Add(paint->TextureTRN);
    if (const auto paint = FindRecord<TexturesFloatParametersPaint>(paintTRN)) {
        for (const auto& parameter : paint->TextureParameters) Add(parameter.TextureTRN);
    }
}

void AvatarPictures::AddEquipments(const Equipments& equipments) {
    for (const auto& [slot, worn] : equipments) {
        // An empty slot is normal and passed over silently. A TRN without a record is logged, and
        // the other slots are still gathered.
        if (worn.EquipmentTRN.empty()) continue;
        if (const auto equipment = FindRecord<Equipment>(worn.EquipmentTRN)) {
            AddEquipment(*equipment);
            AddPaint(AvatarExtensions::PaintOf(worn));
        } else {
            Debug::LogError("Failed to load equipment '" + worn.EquipmentTRN + "'", "RuntimeAvatar");
        }
    }
}

void AvatarPictures::AddPainter(const FloatParametersPaint& paint) {
    for (const auto& process : paint.PreProcessParameters) {
        // Only the textures used in preprocessing are taken from such a paint.
        for (const auto& texture : process.Textures) Add(texture.TextureTRN);
    }
}

void AvatarPictures::AddPainters(const ActivePainters& painters) {
    for (const auto& [type, painter] : painters) {
        if (const auto paint = FindRecord<FloatParametersPaint>(painter.PaintTRN)) AddPainter(*paint);
    }
}

void AvatarPictures::AddAvatar(const Avatar& avatar) {
    AddPainters(avatar.ActivePainters);
    AddPaint(avatar.SkinColorTRN);
    // AvatarLook draws the result of AsSeen as well, so the equipment gathered here is what will
    // be drawn rather than what the record lists.
    AddEquipments(AvatarExtensions::AsSeen(avatar).Equipments);
}

void AvatarPictures::AddOutfit(Avatar avatar, const Equipments& outfit) {
    // The avatar is a copy, so its own equipment can be replaced while skin colour and painters
    // stay.
    avatar.Equipments = outfit;
    AddAvatar(avatar);
}

// Without everything, equipment on offer gives sprites only if it is a body and gives no icons,
// while sets and seeds are left out. Tabs, paints and underwear are gathered either way.
void AvatarPictures::AddCreator(const Creator& creator, bool everything) {
    const auto catalogue = Locator::Get<IDataManager>();
    const auto& avatar = creator.InitialAvatar;
    if (avatar) {
        AddAvatar(*avatar);
        if (const auto* const outfit = avatar->Outfits.Find(creator.OutfitName)) AddOutfit(*avatar, *outfit);
    }

    // Offered or not, it is worn while somebody chooses stockings.
    const std::string underwear = AvatarCreatorConfig::UnderwearTag();
    for (const auto& [trn, piece] : catalogue->GetByType<Equipment>()) {
        if (Contains(piece->Tags, underwear)) AddEquipment(*piece);
    }

    const TagFilter filter(creator.IncludeTags, creator.ExcludeTags);
    std::vector<std::shared_ptr<const BodyType>> bodies;
    // Holds bodies by reference: the list is still empty here and must be filled before the first
    // call. With two bodies, an element gets an icon for each.
    const auto addIcons = [&](const AvatarElement& element) {
        for (const auto& body : bodies) Add(AvatarElementExtensions::GetIconTRN(element, body->BodyTypeTag));
    };
    // The editor keeps to the body the avatar has, so icons for other bodies are not needed.
    // Otherwise all bodies that pass the filter count, with their own icons.
    if (avatar && creator.IsInAvatarEditorMode) {
        if (const auto body = FindRecord<BodyType>(avatar->BodyTypeTRN)) bodies.push_back(body);
    } else {
        for (const auto& [trn, body] : catalogue->GetByType<BodyType>()) {
            if (!filter.Passes(*body)) continue;
            bodies.push_back(body);
            Add(AvatarElementExtensions::GetIconTRN(body, body->BodyTypeTag));
        }
    }

    OrderedMap<std::string, AvatarElement> elements;
    const auto offer = [&]<class Element>(std::type_identity<Element>) {
        for (const auto& [trn, element] : catalogue->GetByType<Element>()) {
            // All kinds share one map, so if a TRN occurs twice the kind offered first keeps it.
            if (filter.Passes(*element) && !elements.Contains(trn)) elements.Set(trn, element);
        }
    };
    offer(std::type_identity<Equipment>());
    offer(std::type_identity<FloatParametersPaint>());
    offer(std::type_identity<EquipmentSet>());
    const auto& categories = catalogue->GetByType<Category>();
    // Subcategories come first, because the valid categories are worked out from them.
    const auto subcategories = CategoryExtensions::GetValidSubcategoriesForAvatarElements(
        catalogue->GetByType<SubCategory>(), elements, categories, creator.IsInAvatarEditorMode);
    const auto addTabs = [&](const auto& tabs) {
        for (const auto& [trn, tab] : tabs) {
            Add(tab->SelectedIconTRN);
            Add(tab->UnselectedIconTRN);
        }
    };
    addTabs(CategoryExtensions::GetValidCategoriesForSubcategories(categories, subcategories,
                                                                   creator.IsInAvatarEditorMode));
    addTabs(subcategories);

    for (const auto& [trn, element] : elements) {
        if (const auto* const piece = std::get_if<std::shared_ptr<const Equipment>>(&element)) {
            // A body's shape is itself a piece of equipment, and its sprites are needed even when
            // those of clothes are not.
            const bool isBody = std::any_of(bodies.begin(), bodies.end(), [&](const auto& body) {
                return body->BodyTypeEquipmentTRN == (*piece)->TRN;
            });
            if (everything) addIcons(element);
            if (everything || isBody) AddEquipment(**piece);
        } else if (const auto* const paint = std::get_if<std::shared_ptr<const FloatParametersPaint>>(&element)) {
            addIcons(element);
            AddPainter(**paint);
        } else if (const auto* const set = std::get_if<std::shared_ptr<const EquipmentSet>>(&element);
                   set && everything) {
            addIcons(element);
            for (const auto& member : (*set)->EquipmentTRNs) {
                // Members are looked up directly and not filtered: a set on offer brings all its
                // pieces that have a record.
                if (const auto worn = FindRecord<Equipment>(member)) AddEquipment(*worn);
            }
        }
    }
    // These two kinds of paint were not among the elements offered above, so they are filtered and
    // added here.
    for (const auto& [trn, paint] : catalogue->GetByType<TexturesFloatParametersPaint>()) {
        if (filter.Passes(*paint)) AddPaint(trn);
    }
    for (const auto& [trn, paint] : catalogue->GetByType<TexturePaint>()) {
        if (filter.Passes(*paint)) AddPaint(trn);
    }
    if (!everything) return;
    for (const auto& id : creator.IncludeSeeds) {
        // An id without seeds is logged and skipped, and the remaining ids still count.
        const auto* const lists = Locator::Get<RandomizerConfig>()->DynamicSeeds.Find(id);
        if (!lists) {
            Debug::LogWarning("Failed to get seeds for id " + id, "RuntimeAvatar");
            continue;
        }
        for (const auto& list : *lists) {
            for (const AvatarSeed& seed : list.Seeds) {
                AddPainters(seed.ActivePainters);
                AddPaint(seed.SkinColorTRN);
                // A seed is no Avatar, so its equipment is taken as listed, without AsSeen.
                AddEquipments(seed.Equipments);
            }
        }
    }
}

}  // namespace game
