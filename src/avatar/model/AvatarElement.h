#pragma once

#include <variant>

#include "avatar/model/Catalogue.h"

namespace game {

/** Anything that the player can choose for an avatar. */
using AvatarElement = std::variant<std::shared_ptr<const BodyType>, std::shared_ptr<const Equipment>,
                                   std::shared_ptr<const EquipmentSet>, std::shared_ptr<const FloatParametersPaint>>;

template <class Record>
concept IsAvatarElement = requires(const Record& record) {
    { record.TRN } -> std::convertible_to<std::string>;
    { record.Tags } -> std::convertible_to<Texts>;
};

}  // namespace game
