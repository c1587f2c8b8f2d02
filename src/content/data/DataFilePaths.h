#pragma once

#include <algorithm>
#include <set>

#include "engine/core/OrderedMap.h"
#include "framework/Game.h"

namespace game {

/** Where each of the content's data files lies: data/data-filepaths.json. Registered in the locator. */
struct DataFilePaths : OrderedMap<std::string, std::string> {
    static constexpr auto PATH = "data/data-filepaths.json";

    /** Under these names the game looks for files; the season's check asks for them. */
    static const std::set<std::string>& Known();
    /** Adds the name to Known(). Answers true. */
    static bool Know(const char* name);
    /** Empty when the content has no such file. */
    static std::string PathOf(std::string_view name);
};

/** A text that can be a template's argument. */
template <size_t Size>
struct FixedText {
    constexpr FixedText(const char (&text)[Size]) { std::copy_n(text, Size, Text); }
    char Text[Size];
};

namespace detail {
template <FixedText Name>
inline const bool isKnown = DataFilePaths::Know(Name.Text);
}

/**
 * The path of the data file that the catalogue names so, empty when it names none:
 *
 *     LoadDataFile<ErrorHandlerConfig>(DataFilePath<"ErrorHandlerConfigFilePath">(), token)
 */
template <FixedText Name>
std::string DataFilePath() {
    // This makes the name known from the start of the program, even if the function is never called.
    static_cast<void>(&detail::isKnown<Name>);
    return DataFilePaths::PathOf(Name.Text);
}

}  // namespace game
