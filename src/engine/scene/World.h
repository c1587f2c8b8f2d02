#pragma once

#include <array>
#include <functional>
#include <memory>
#include <span>
#include <vector>

#include "engine/core/Event.h"
#include "engine/scene/SceneObject.h"

namespace engine {

/** Inside the engine: which objects there are, and whose hooks run when. */
class World {
  public:
    static World& Get();
    World();
    ~World();

    /** Runs the creation and enable hooks of all below `roots` that is active and not yet running. */
    void Activate(std::span<SceneObject* const> roots);
    void Deactivate(SceneObject& object);
    void Run(Component& component);
    void Stop(Component& component);
    void Doom(std::shared_ptr<SceneObject> object);
    void Doom(Component& component);

    void RunStartHooks();
    void RunHooks(ComponentType::Hook hook);
    void RunDestruction();
    void DestroyAll(std::vector<std::shared_ptr<SceneObject>>& roots);
    void ForAll(const char* hook, const std::function<void(Component&)>& call);

    /** Answers whether there was one to load. */
    bool LoadNextScene();

    std::string ActiveScene, NextScene;
    Event<const std::string&> SceneLoaded, SceneCreating;
    /** The active scene's, and those that survive scene loads. */
    std::vector<std::shared_ptr<SceneObject>> Roots, Kept;

    std::vector<std::shared_ptr<SceneObject>>& SiblingsOf(SceneObject& object);

  private:
    /** From now on its frame hooks run. */
    void Enlist(Component& component);
    void DestroyNow(SceneObject& object);
    void DestroyNow(Component& component);

    struct HookList {
        std::vector<Ref<Component>> Components;
        bool IsSorted = true;
    };
    std::array<HookList, ComponentType::HookCount> hooks_;
    std::vector<Ref<Component>> starting_;
    std::vector<std::shared_ptr<SceneObject>> doomedObjects_;
    std::vector<Ref<Component>> doomedComponents_;
};

}  // namespace engine
