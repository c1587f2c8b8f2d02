#pragma once

#include "avatar/model/Catalogue.h"
#include "framework/Subscribable.h"

namespace game {

/** A worn piece and its paint; either may be empty. */
struct EquipmentData {
    std::string EquipmentTRN, PaintTRN;
    bool operator==(const EquipmentData&) const = default;
};
BOOST_DESCRIBE_STRUCT(EquipmentData, (), (EquipmentTRN, PaintTRN))

/** The painter that applied a parameter paint, and the paint. */
struct ParameterPainterData {
    std::string PainterTRN, PaintTRN;
    bool operator==(const ParameterPainterData&) const = default;
};
BOOST_DESCRIBE_STRUCT(ParameterPainterData, (), (PainterTRN, PaintTRN))

/** A piece by the slot that it was in. */
struct UnequippedEquipment {
    std::string Key, Value;
    bool operator==(const UnequippedEquipment&) const = default;
};
BOOST_DESCRIBE_STRUCT(UnequippedEquipment, (), (Key, Value))

/** What is worn, by slot. */
using Equipments = OrderedMap<std::string, EquipmentData>;

/** A person's looks, as files and saved games hold them. */
struct Avatar {
    std::string TRN, Name;
    bool IsDefault = false;
    SubscribableValue<std::string> BodyTypeTRN;
    game::Equipments Equipments;
    SubscribableValue<std::string> SkinColorTRN;
    /** By the paint's type. */
    OrderedMap<std::string, ParameterPainterData> ActivePainters;
    OrderedMap<std::string, game::Equipments> Outfits;
    OrderedMap<std::string, float> MorphTargetValues;
    /** Taken off because another slot was filled. */
    std::vector<UnequippedEquipment> UnequippedEquipments;
    /** The set that was last put on as a whole. */
    std::optional<EquipmentSet> CurrentEquipmentSet;

    // Never in a file.
    bool IsStripped = false;
    game::Equipments EquipmentsBeforeStripping;
};
BOOST_DESCRIBE_STRUCT(Avatar, (),
                      (TRN, Name, IsDefault, BodyTypeTRN, Equipments, SkinColorTRN, ActivePainters, Outfits,
                       MorphTargetValues, UnequippedEquipments, CurrentEquipmentSet))

}  // namespace game
