#include "story/TagUtils.h"

#include <boost/algorithm/string/trim.hpp>

#include "framework/Debug.h"

namespace game {

OrderedMap<std::string, std::string> TagUtils::ParseTags(const std::vector<std::string>& tags) {
    OrderedMap<std::string, std::string> parsed;
    for (const std::string& tag : tags) {
        const size_t equals = tag.find('=');
        if (equals == tag.npos || tag.find('=', equals + 1) != tag.npos) {
            Debug::LogError("The tag " + tag + " is not valid.", "AppLifeCycle");
            continue;
        }
        parsed.Set(boost::trim_copy(tag.substr(0, equals)), boost::trim_copy(tag.substr(equals + 1)));
    }
    return parsed;
}

}  // namespace game
