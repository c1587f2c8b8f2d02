#pragma once

#include <algorithm>
#include <map>

#include "engine/core/OrderedMap.h"
#include "framework/Game.h"
#include "framework/files/File.h"

namespace game {

/** Where each of the content's data files lies: data/data-filepaths.json. Registered in the locator. */
struct DataFilePaths : OrderedMap<std::string, std::string> {
    static constexpr auto PATH = "data/data-filepaths.json";

    /** Under these names the game looks for files; the season's check asks for them, and reads them as these types. */
    static const std::map<std::string, std::optional<DataType>>& Known();
    /** Adds the name to Known(), with what the file holds, if it is no collection of records. Answers true. */
    static bool Know(const char* name, std::optional<DataType> type = {});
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
template <FixedText Name, class T>
inline const bool hasType = DataFilePaths::Know(Name.Text, DataType::Of<T>());
}  // namespace detail

/**
 * The path of the data file that the catalogue names so, empty when it names none:
 *
 *     DataFilePath<"ChapterFilePath">()
 */
template <FixedText Name>
std::string DataFilePath() {
    // This makes the name known from the start of the program, even if the function is never called.
    static_cast<void>(&detail::isKnown<Name>);
    return DataFilePaths::PathOf(Name.Text);
}

}  // namespace game
