#include "content/records/Scene.h"

#include "content/data/RecordType.h"
#include "engine/core/Format.h"
#include "framework/Debug.h"

namespace game {

REGISTER_RECORDS(Scene, "SceneFilePath")

std::string SceneExtensions::GetInkFileTRN(const Scene& scene, Languages language) {
    if (const auto* const file = scene.InkFiles.Find(language)) return *file;
    const std::string defaultLanguage = EnumName(DEFAULT_SCENE_LANGUAGE);
    if (const auto* const file = scene.InkFiles.Find(DEFAULT_SCENE_LANGUAGE)) {
        Debug::LogWarning(
            Format("Failed to get ink file TRN for scene {0} and language {1}. Returning default language {2}",
                   scene.TRN, EnumName(language), defaultLanguage),
            "Ink");
        return *file;
    }
    Debug::LogError(
        Format("Failed to get default ink file TRN for scene {0}. Default language {1}", scene.TRN, defaultLanguage),
        "Ink");
    return "";
}

}  // namespace game
