#pragma once

#include "engine/core/OrderedMap.h"
#include "framework/Game.h"

namespace game {

struct TagUtils {
    /**
     * Reads tags of the form key=value. Of two with one key, the later counts; tags of another form are logged and left
     * out.
     */
    static OrderedMap<std::string, std::string> ParseTags(const std::vector<std::string>& tags);
    /** Logs a value that nobody knows, with the line that the story shows. It counts as not written. */
    static void TellUnknown(const std::string& tag, const std::string& value);
};

}  // namespace game
