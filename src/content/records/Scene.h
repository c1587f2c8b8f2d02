#pragma once

#include "framework/files/SafeJson.h"
#include "framework/localization/Languages.h"

namespace game {

struct Scene {
    std::string TRN;
    /** The ink source for each language. */
    KnownKeys<Languages, std::string> InkFiles;
};
BOOST_DESCRIBE_STRUCT(Scene, (), (TRN, InkFiles))

struct SceneExtensions {
    static constexpr Languages DEFAULT_SCENE_LANGUAGE = Languages::en_US;
    /** The default language's when there is none for this one; empty when there is neither. */
    static std::string GetInkFileTRN(const Scene& scene, Languages language);
};

}  // namespace game
