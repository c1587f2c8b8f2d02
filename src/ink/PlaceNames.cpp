#include "ink/PlaceNames.h"

namespace ink {

void PlaceNames::AddShortcut(const std::string& name, uint32_t place) {
    const auto [entry, isNew] = shortcuts_.emplace(name, place);
    if (!isNew) entry->second.reset();
}

std::optional<uint32_t> PlaceNames::Find(std::string_view name, std::string_view section) const {
    for (;;) {
        const auto place = places_.find(std::string(section) + "." + std::string(name));
        if (place != places_.end()) return place->second;
        if (section.empty()) break;
        const size_t point = section.rfind('.');
        section = section.substr(0, point == section.npos ? 0 : point);
    }
    const std::string fullName(name);
    if (const auto place = places_.find(fullName); place != places_.end()) return place->second;
    if (const auto place = shortcuts_.find(fullName); place != shortcuts_.end()) return place->second;
    return {};
}

}  // namespace ink
