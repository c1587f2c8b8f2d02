#pragma once

#include "avatar/model/Catalogue.h"

namespace game {

/** The body of the player's character. */
struct BodyTypeUtils {
    static std::shared_ptr<const BodyType> GetPlayerBodyType();
};

struct EquipmentSetUtils {
    /** Out of an item's sets, the one that fits the player's body. None, with an error in the log, when none does. */
    static std::shared_ptr<const EquipmentSet> GetEquipmentRewardForCurrentGender(const Texts& equipmentTrns,
                                                                                  const std::string& runtimeItemTrn);
};

}  // namespace game
