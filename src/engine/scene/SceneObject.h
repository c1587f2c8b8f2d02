#pragma once

#include <span>
#include <typeinfo>

#include "engine/core/Geometry.h"
#include "engine/scene/Component.h"

namespace engine {

enum class KeepPlace { Local, World };

/** Hears of changes in the subtree under the object that it watches, as they happen. */
class HierarchyWatcher {
  public:
    enum class Change { Children, Activity, Place, Components };
    virtual ~HierarchyWatcher() = default;
    virtual void OnChange(SceneObject& object, Change change) = 0;
};

/**
 * A thing in a scene: a name, a place, components and children. The scene owns it. Keep a Ref to it; pointers from the
 * calls below are for immediate use.
 *
 * World units: y up, 100 pixels to a unit; rotation about z in degrees, counter-clockwise.
 */
class SceneObject final : public Mortal, public std::enable_shared_from_this<SceneObject> {
  public:
    /** Under `parent`, or as a root of the active scene. */
    static SceneObject* Create(std::string name, SceneObject* parent = nullptr);
    SceneObject() = default;

    /** At the end of this frame, with all below. It leaves its parent at once. */
    void Destroy();

    std::string Name;
    /** From its root down, for messages. */
    std::string Path() const;

    /** 0 to 31; cameras choose by it. */
    int Layer() const { return layer_; }
    void SetLayer(int layer, bool withDescendants = false);
    /** -1 when there is none of that name. */
    static int LayerNamed(std::string_view name);

    bool IsActiveSelf() const { return activeSelf_; }
    /** Itself and all above. */
    bool IsActive() const { return active_; }
    /** Switching on runs the hooks of what comes to life before this returns. */
    void SetActive(bool active);

    SceneObject* Parent() const { return parent_; }
    void SetParent(SceneObject* parent, KeepPlace keep = KeepPlace::World);
    std::span<const std::shared_ptr<SceneObject>> Children() const { return children_; }
    int SiblingIndex() const;
    /** Past the end means last. */
    void SetSiblingIndex(int index);
    /** "Panel/Title", "../Other", "." for itself, "/Root/Child" from the scene's roots; null when there is none. */
    SceneObject* Find(std::string_view path);

    Vec3 LocalPosition() const { return position_; }
    float LocalRotation() const { return rotation_; }
    Vec2 LocalScale() const { return scale_; }
    void SetLocalPosition(Vec3 position);
    void SetLocalRotation(float degrees);
    void SetLocalScale(Vec2 scale);

    Vec3 Position() const;
    float Rotation() const;
    void SetPosition(Vec3 position);
    void SetRotation(float degrees);
    const Affine& ToWorld() const;

    /** The first component that is a T, a class or an interface; null when there is none. */
    template <class T>
    T* Get() const;
    /** The first component that is a T; without one, an error that names this object and the component. */
    template <class T>
    T& Need() const;
    template <class T>
    std::vector<T*> GetAll() const;
    /** On itself and all below, in hierarchy order. */
    template <class T>
    T* GetInChildren(bool inactiveToo = false) const;
    template <class T>
    std::vector<T*> GetAllInChildren(bool inactiveToo = false) const;
    /** The nearest one on itself or above. */
    template <class T>
    T* GetInParents() const;
    std::span<const std::shared_ptr<Component>> Components() const { return components_; }

    /** Its creation hooks run before this returns, if the object is active. */
    template <class T>
    T* Add() {
        return static_cast<T*>(AddComponent(ComponentType::Of<T>()));
    }

    /** Watches this and all that is or comes under it, down to objects with a watcher of their own. Null to stop. */
    void SetWatcher(HierarchyWatcher* watcher);
    HierarchyWatcher* Watcher() const { return watcher_; }

  private:
    friend class World;
    friend class Component;
    friend class Builder;
    friend class Scenes;
    /** Adding also runs the hooks of an active object. */
    Component* AddComponent(const ComponentType& type);
    Component* AttachComponent(const ComponentType& type);
    void Attach(SceneObject* parent, size_t index = SIZE_MAX);
    void Detach();
    void UpdateActivity();
    void SpreadActivity(bool active);
    void InheritWatcher(HierarchyWatcher* watcher);
    void SpreadParentChange();
    void ChildrenChanged();
    void MarkPlaceStale();
    void PlaceChanged();
    void Tell(HierarchyWatcher::Change change) {
        if (watcher_) watcher_->OnChange(*this, change);
    }
    template <class Call>
    void ForComponents(Call&& call) {
        for (size_t i = 0; i < components_.size(); ++i) call(*components_[i]);
    }
    template <class Visit>
    bool VisitChildren(bool inactiveToo, Visit&& visit) const;
    [[noreturn]] void FailMissing(const std::type_info& type) const;

    SceneObject* parent_ = nullptr;
    std::vector<std::shared_ptr<SceneObject>> children_;
    std::vector<std::shared_ptr<Component>> components_;
    HierarchyWatcher* watcher_ = nullptr;
    Vec3 position_;
    float rotation_ = 0;
    Vec2 scale_{1, 1};
    mutable Affine toWorld_;
    mutable float worldZ_ = 0;
    mutable bool placeIsStale_ = true;
    int layer_ = 0;
    bool activeSelf_ = true;
    bool active_ = false;
    bool isRoot_ = false;
    bool doomed_ = false;
    bool ownsWatcher_ = false;
};

// ---------------------------------------------------------------------------------------------------------------------

template <class T>
T* SceneObject::Get() const {
    for (const auto& component : components_) {
        if (T* found = dynamic_cast<T*>(component.get())) return found;
    }
    return nullptr;
}

template <class T>
T& SceneObject::Need() const {
    if (T* const found = Get<T>()) return *found;
    FailMissing(typeid(T));
}

template <class T>
std::vector<T*> SceneObject::GetAll() const {
    std::vector<T*> all;
    for (const auto& component : components_) {
        if (T* found = dynamic_cast<T*>(component.get())) all.push_back(found);
    }
    return all;
}

template <class Visit>
bool SceneObject::VisitChildren(bool inactiveToo, Visit&& visit) const {
    if (!inactiveToo && !active_) return false;
    if (visit(*this)) return true;
    for (const auto& child : children_) {
        if (child->VisitChildren(inactiveToo, visit)) return true;
    }
    return false;
}

template <class T>
T* SceneObject::GetInChildren(bool inactiveToo) const {
    T* found = nullptr;
    VisitChildren(inactiveToo, [&](const SceneObject& object) { return (found = object.Get<T>()) != nullptr; });
    return found;
}

template <class T>
std::vector<T*> SceneObject::GetAllInChildren(bool inactiveToo) const {
    std::vector<T*> all;
    VisitChildren(inactiveToo, [&](const SceneObject& object) {
        for (T* found : object.GetAll<T>()) all.push_back(found);
        return false;
    });
    return all;
}

template <class T>
T* SceneObject::GetInParents() const {
    for (const SceneObject* object = this; object; object = object->parent_) {
        if (T* found = object->Get<T>()) return found;
    }
    return nullptr;
}

}  // namespace engine
