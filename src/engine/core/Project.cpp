#include "engine/core/Project.h"

#include "engine/core/Files.h"

namespace engine {

static std::optional<Project> project;

const Project& Project::Get() {
    if (!project) {
        const auto path = GetDirectories().Assets / "game.json";
        const auto text = ReadFile(path);
        project = text ? FromJsonText<Project>(*text, path.string()) : Project();
    }
    return *project;
}

void Project::Forget() { project.reset(); }

}  // namespace engine
