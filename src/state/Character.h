#pragma once

#include "engine/core/Json.h"
#include "framework/Game.h"

namespace game {

/** Somebody in the story. */
struct Character {
    std::string TRN, NameLocKey, DescriptionLocKey, CountryLocKey, OccupationLocKey, UltimatumLocKey,
        CurrentResidenceLocKey, SexualityLocKey, Age, ObjectPronoun, SubjectPronoun, IconTRN, Partner;
    /** Empty for who is never seen. */
    std::string AvatarTRN;
    std::string EntityTRN;
    /** Shown as it is, in place of the localized name. */
    std::string UnlocalizableName;

    bool HasAvatar() const { return !AvatarTRN.empty(); }
    std::string ToText() const { return "Name: '" + NameLocKey + "' | TRN: '" + TRN + "'"; }
};
BOOST_DESCRIBE_STRUCT(Character, (),
                      (TRN, NameLocKey, DescriptionLocKey, CountryLocKey, OccupationLocKey, UltimatumLocKey,
                       CurrentResidenceLocKey, SexualityLocKey, Age, ObjectPronoun, SubjectPronoun, IconTRN, Partner,
                       AvatarTRN, EntityTRN, UnlocalizableName))

}  // namespace game
