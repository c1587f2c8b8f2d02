#pragma once

#include <optional>
#include <string>

#include "engine/core/Json.h"
#include "framework/Game.h"

namespace game {

enum class AvatarPronoun { HeHim = 0, SheHer = 1, TheyThem = 2 };
BOOST_DESCRIBE_ENUM(AvatarPronoun, HeHim, SheHer, TheyThem)

constexpr AvatarPronoun DEFAULT_PRONOUN = AvatarPronoun::TheyThem;

/** None when it is no word of these. */
std::optional<AvatarPronoun> FindPronoun(const std::string& text);
/** The pronoun for one of its words, in any case. The default one, with an error in the log, when it is no pronoun. */
AvatarPronoun GetPronounFromString(const std::string& text);
/** "him"; empty for a value that is none. */
std::string GetObjectPronoun(AvatarPronoun pronoun);
/** "he" */
std::string GetSubjectPronoun(AvatarPronoun pronoun);
std::string GetObjectPronounCapital(AvatarPronoun pronoun);
std::string GetSubjectPronounCapital(AvatarPronoun pronoun);
/** What players choose from, in their language. */
std::string GetLocalizedPronoun(AvatarPronoun pronoun);

}  // namespace game
