#include "engine/scene/Scenes.h"

#include <algorithm>

#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/Project.h"
#include "engine/scene/Builder.h"
#include "engine/scene/World.h"

namespace engine {

void Scenes::Load(const std::string& name) { World::Get().NextScene = name; }

void Scenes::Load(int index) { Load(Project::Get().Scenes.at(index)); }

const std::string& Scenes::Active() { return World::Get().ActiveScene; }

Event<const std::string&>& Scenes::Loaded() { return World::Get().SceneLoaded; }

Event<const std::string&>& Scenes::Creating() { return World::Get().SceneCreating; }

std::vector<SceneObject*> Scenes::Roots() {
    std::vector<SceneObject*> roots;
    for (const auto& root : World::Get().Roots) roots.push_back(root.get());
    return roots;
}

void Scenes::Keep(SceneObject& root) {
    auto& world = World::Get();
    const auto found =
        std::find_if(world.Roots.begin(), world.Roots.end(), [&](const auto& other) { return other.get() == &root; });
    if (found == world.Roots.end()) return;
    world.Kept.push_back(*found);
    world.Roots.erase(found);
}

std::string Scenes::Of(const SceneObject& object) {
    const SceneObject* root = &object;
    while (root->Parent()) root = root->Parent();
    const auto& kept = World::Get().Kept;
    const bool isKept = std::any_of(kept.begin(), kept.end(), [&](const auto& other) { return other.get() == root; });
    return isKept ? "" : Active();
}

bool World::LoadNextScene() {
    if (NextScene.empty()) return false;
    const std::string name = std::exchange(NextScene, {});
    std::vector<std::shared_ptr<SceneObject>> roots;
    try {
        const auto path = name.ends_with(".json") ? std::filesystem::path(name)
                                                  : GetDirectories().Assets / "scenes" / (name + ".json");
        const auto text = ReadFile(path);
        if (!text) throw FileError("There is no scene " + path.string());
        const auto document = ParseJson(*text, path.string());
        try {
            auto nodes = FromJson<OrderedMap<std::string, std::vector<json::value>>>(document)["objects"];
            for (auto& node : nodes) node = PrepareNode(std::move(node));
            roots = Builder::Build(nodes);
        } catch (const JsonError& error) {
            throw JsonError(path.string() + ": " + error.what());
        }
    } catch (...) {
        LogException(std::current_exception(), "Cannot load scene " + name);
        return false;
    }
    DestroyAll(Roots);
    RunDestruction();
    ActiveScene = name;
    Roots = roots;
    SceneCreating.Notify(name);
    std::vector<SceneObject*> active;
    for (const auto& root : roots) {
        root->isRoot_ = true;
        root->SpreadParentChange();
        if (root->activeSelf_) {
            root->SpreadActivity(true);
            active.push_back(root.get());
        }
    }
    Activate(active);
    SceneLoaded.Notify(name);
    return true;
}

}  // namespace engine
