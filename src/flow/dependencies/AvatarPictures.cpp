/*
 * Walks through avatars and their equipment and gathers the textures and sprites that the records
 * name. The public methods all end in Add, which drops empty and repeated TRNs, so one collector
 * can be fed several avatars and still list each picture once.
 */
#include "flow/dependencies/AvatarPictures.h"

#include "avatar/model/FindRecord.h"

namespace game {

void AvatarPictures::Add(const std::string& trn) {
    if (!trn.empty() && known_.insert(trn).second) trns_.push_back(trn);
}

void AvatarPictures::AddEquipment(const Equipment& equipment) {
    for (const auto& sprite : equipment.SpritesTRN) Add(sprite);
}

void AvatarPictures::AddPaint(const std::string& paintTRN) {
    if (paintTRN.empty()) return;
    // The TRN may belong to either kind of paint, so both are tried; one that is neither adds
    // nothing.
    if (const auto paint = FindRecord<TexturePaint>(paintTRN)) Add(paint->TextureTRN);
    if (const auto paint = FindRecord<TexturesFloatParametersPaint>(paintTRN)) {
        for (const auto& parameter : paint->TextureParameters) Add(parameter.TextureTRN);
    }
}

void AvatarPictures::AddEquipments(const Equipments& equipments) {
    for (const auto& [slot, worn] : equipments) {
        // An empty slot is normal and passed over silently, whereas an unknown equipment is logged
        // and its paint skipped too.
        if (worn.EquipmentTRN.empty()) continue;
        if (const auto equipment = FindRecord<Equipment>(worn.EquipmentTRN)) {
            AddEquipment(*equipment);
            AddPaint(worn.PaintTRN);
        } else {
            Debug::LogError("Failed to load equipment '" + worn.EquipmentTRN + "'", "RuntimeAvatar");
        }
    }
}

void AvatarPictures::AddAvatar(const Avatar& avatar) {
    for (const auto& [type, painter] : avatar.ActivePainters) {
        const auto paint = FindRecord<FloatParametersPaint>(painter.PaintTRN);
        if (!paint) continue;
        for (const auto& process : paint->PreProcessParameters) {
            for (const auto& texture : process.Textures) Add(texture.TextureTRN);
        }
    }
    AddPaint(avatar.SkinColorTRN);
    AddEquipments(avatar.Equipments);
}

}  // namespace game
