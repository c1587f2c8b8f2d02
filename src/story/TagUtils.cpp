#include "story/TagUtils.h"

#include <boost/algorithm/string/trim.hpp>

#include "framework/Debug.h"
#include "story/playing/InkUtils.h"
#include "story/playing/RuntimeSceneService.h"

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

void TagUtils::TellUnknown(const std::string& tag, const std::string& value) {
    const auto& scene = Locator::Get<RuntimeSceneService>()->CurrentRuntimeScene();
    Debug::LogError("Nobody knows " + tag + "=" + value + (scene ? InkUtils::Where(*scene->Story()) : ""),
                    "SceneSystems");
}

}  // namespace game
