#include "content/data/DataFilePaths.h"

#include "framework/services/Locator.h"

namespace game {

static std::set<std::string>& KnownNames() {
    static std::set<std::string> names;
    return names;
}

const std::set<std::string>& DataFilePaths::Known() { return KnownNames(); }

bool DataFilePaths::Know(const char* name) {
    KnownNames().insert(name);
    return true;
}

std::string DataFilePaths::PathOf(std::string_view name) {
    const std::string* const path = Locator::Get<DataFilePaths>()->Find(name);
    return path ? *path : "";
}

}  // namespace game
