#pragma once

#include "engine/core/Format.h"
#include "framework/Game.h"

namespace game {

/**
 * The text of this key in the player's language. A missing one reads "MISSING:KEY", or just as the key in a build that
 * hides such things, and is logged once.
 */
std::string ToLocalized(const std::string& key);

/** Fills in "{0}", "{1}" ...; throws std::invalid_argument when the text asks for more than there is. */
template <class... Replacements>
requires(sizeof...(Replacements) > 0) std::string
    ToLocalized(const std::string& key, const Replacements&... replacements) {
    return Format(ToLocalized(key), replacements...);
}

/**
 * Texts in the order of their keys stand as readers look for them: "Über" beside "Uber", not behind "Z".
 */
std::string SortKey(const std::string& text);

}  // namespace game
