#include "engine/scene/World.h"

#include <algorithm>

#include "engine/core/Log.h"

namespace engine {
namespace {

World* current = nullptr;

template <class Hook>
void Guard(Component& component, const char* name, Hook&& hook) {
    const auto place = [&] {
        return std::string(component.Type().Name) + "." + name + " of " + component.Object().Path();
    };
    try {
        hook();
    } catch (const DestroyedError&) {
        std::string missing;
        for (const auto field : component.Type().Missing(component, false)) {
            missing += (missing.empty() ? ", where these are not set: " : ", ") + std::string(field);
        }
        LogException(std::current_exception(), place() + missing);
    } catch (...) {
        LogException(std::current_exception(), place());
    }
}

/** Children before parents. */
void Collect(SceneObject& object, std::vector<Ref<Component>>& into) {
    if (!object.IsActive()) return;
    for (const auto& child : object.Children()) Collect(*child, into);
    for (const auto& component : object.Components()) into.push_back(component.get());
}

void SortByOrder(std::vector<Ref<Component>>& components) {
    std::stable_sort(components.begin(), components.end(),
                     [](const auto& a, const auto& b) { return a->Type().Order < b->Type().Order; });
}

}  // namespace

World& World::Get() {
    if (!current) throw std::logic_error("There are no scene objects: the engine is not running");
    return *current;
}

World::World() { current = this; }

World::~World() {
    RunDestruction();
    DestroyAll(Roots);
    // What hooks of the scene have destroyed may still need the kept objects, so it goes before them.
    RunDestruction();
    DestroyAll(Kept);
    RunDestruction();
    current = nullptr;
}

std::vector<std::shared_ptr<SceneObject>>& World::SiblingsOf(SceneObject& object) {
    if (object.parent_) return object.parent_->children_;
    const auto isObject = [&](const auto& root) { return root.get() == &object; };
    return std::any_of(Kept.begin(), Kept.end(), isObject) ? Kept : Roots;
}

void World::Activate(std::span<SceneObject* const> roots) {
    std::vector<Ref<Component>> components;
    for (SceneObject* root : roots) Collect(*root, components);
    std::erase_if(components, [](const auto& component) { return component->running_ || component->doomed_; });
    SortByOrder(components);
    // A hook may switch off or destroy what comes later.
    for (const auto& component : components) {
        if (!component || component->created_ || !component->Object().IsActive()) continue;
        component->created_ = true;
        Guard(*component, "OnCreate", [&] { component->OnCreate(); });
    }
    for (const auto& component : components) {
        if (component) Run(*component);
    }
}

void World::Run(Component& component) {
    if (component.running_ || !component.enabled_ || !component.created_ || !component.Object().IsActive()) return;
    component.running_ = true;
    component.started_ ? Enlist(component) : starting_.push_back(&component);
    Guard(component, "OnEnable", [&] { component.OnEnable(); });
}

void World::Enlist(Component& component) {
    if (component.listed_) return;
    component.listed_ = true;
    const ComponentType& type = component.Type();
    for (int hook = 0; hook < ComponentType::HookCount; ++hook) {
        if (!type.Has[hook]) continue;
        auto& list = hooks_[hook];
        if (type.Order != 0) list.IsSorted = false;
        list.Components.push_back(&component);
    }
}

void World::Stop(Component& component) {
    if (!component.running_) return;
    component.running_ = false;
    Guard(component, "OnDisable", [&] { component.OnDisable(); });
}

void World::Deactivate(SceneObject& object) {
    for (size_t i = 0; i < object.children_.size(); ++i) Deactivate(*object.children_[i]);
    for (size_t i = 0; i < object.components_.size(); ++i) Stop(*object.components_[i]);
}

void World::RunStartHooks() {
    for (size_t i = 0; i < starting_.size(); ++i) {
        const Ref<Component> component = starting_[i];
        if (!component || !component->running_ || component->started_) continue;
        component->started_ = true;
        Guard(*component, "OnStart", [&] { component->OnStart(); });
        if (component->running_) Enlist(*component);
    }
    starting_.clear();
}

void World::RunHooks(ComponentType::Hook hook) {
    static constexpr struct {
        void (Component::*Call)();
        const char* Name;
    } hooks[] = {{&Component::OnUpdate, "OnUpdate"},
                 {&Component::OnFixedUpdate, "OnFixedUpdate"},
                 {&Component::OnLateUpdate, "OnLateUpdate"}};
    const auto [call, name] = hooks[hook];
    auto& [components, isSorted] = hooks_[hook];
    if (!isSorted) SortByOrder(components);
    isSorted = true;

    // Who stopped stays listed until it is met here, and keeps its place if it runs again by then.
    const auto keep = [](const Ref<Component>& component) {
        if (component && !component->running_) component->listed_ = false;
        return component && component->running_;
    };
    std::erase_if(components, [&](const auto& component) { return !keep(component); });
    const size_t count = components.size();
    for (size_t i = 0; i < count; ++i) {
        Component* const component = components[i].Get();
        if (!component || !component->running_) continue;
        Guard(*component, name, [component, call] { (component->*call)(); });
    }
}

void World::ForAll(const char* hook, const std::function<void(Component&)>& call) {
    std::vector<Ref<Component>> components;
    for (const auto* roots : {&Roots, &Kept}) {
        for (const auto& root : *roots) Collect(*root, components);
    }
    for (const auto& component : components) {
        if (component && component->running_) Guard(*component, hook, [&] { call(*component); });
    }
}

void World::Doom(std::shared_ptr<SceneObject> object) { doomedObjects_.push_back(std::move(object)); }
void World::Doom(Component& component) { doomedComponents_.push_back(&component); }

void World::RunDestruction() {
    // A hook may ask for more.
    while (!doomedObjects_.empty() || !doomedComponents_.empty()) {
        for (const auto& component : std::exchange(doomedComponents_, {})) {
            if (!component) continue;
            SceneObject& object = component->Object();
            DestroyNow(*component);
            std::erase_if(object.components_, [&](const auto& other) { return !other->IsAlive(); });
            object.Tell(HierarchyWatcher::Change::Components);
        }
        for (const auto& object : std::exchange(doomedObjects_, {})) DestroyNow(*object);
    }
}

void World::DestroyAll(std::vector<std::shared_ptr<SceneObject>>& roots) {
    // A hook may still look for its neighbours.
    const auto snapshot = roots;
    for (const auto& root : snapshot) DestroyNow(*root);
    roots.clear();
}

void World::DestroyNow(SceneObject& object) {
    if (!object.IsAlive()) return;
    object.doomed_ = true;
    for (size_t i = 0; i < object.children_.size(); ++i) DestroyNow(*object.children_[i]);
    for (size_t i = 0; i < object.components_.size(); ++i) DestroyNow(*object.components_[i]);
    object.Die();
    object.active_ = false;
    object.parent_ = nullptr;
    object.watcher_ = nullptr;
    object.children_.clear();
    object.components_.clear();
}

void World::DestroyNow(Component& component) {
    if (!component.IsAlive()) return;
    component.doomed_ = true;
    Stop(component);
    if (component.created_) Guard(component, "OnDestroy", [&] { component.OnDestroy(); });
    if (component.lifetime_) component.lifetime_->Cancel();
    component.Die();
}

}  // namespace engine
