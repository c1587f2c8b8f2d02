#pragma once

#include "engine/core/Json.h"
#include "framework/Game.h"

namespace game {

/** A place that a path leads to, and its own path. */
struct JsonPlace {
    std::string Path;
    const json::value* Value;
};

/**
 * What a path selects, in the order of the document: names with points between them, "[2]" for elements, "['a name']",
 * and "*" for everything at that level. Throws JsonError when it is no path.
 */
std::vector<JsonPlace> SelectJson(const json::value& root, std::string_view path);

}  // namespace game
