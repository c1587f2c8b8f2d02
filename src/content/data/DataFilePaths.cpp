/*
 * Gathers the names of data files, with their types where these are known, and finds a name's path
 * in the catalogue that the locator holds.
 */
#include "content/data/DataFilePaths.h"

#include "framework/services/Locator.h"

namespace game {

using Names = std::map<std::string, std::optional<DataType>>;

// Built at first use, so globals of other source files can add names in whatever order they are
// initialised.
static Names& KnownNames() {
    static Names names;
    return names;
}

const Names& DataFilePaths::Known() { return KnownNames(); }

bool DataFilePaths::Know(const char* name, std::optional<DataType> type) {
    auto& known = KnownNames()[name];
    // A later call without a type keeps the type already known.
    if (type) known = type;
    return true;
}

std::string DataFilePaths::PathOf(std::string_view name) {
    const std::string* const path = Locator::Get<DataFilePaths>()->Find(name);
    return path ? *path : "";
}

}  // namespace game
