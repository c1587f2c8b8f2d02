/*
 * Keeps the tree of scene objects: who is whose child, what is active, where things are and which
 * components they carry. A parent's child list, or the World's roots, owns an object, so taking it
 * out needs another shared pointer to keep it alive. Activity and watchers are passed down at
 * once, whereas world places are only marked stale and worked out when somebody reads them.
 * Changes are told to the watcher and to components, whose hooks run inside the call that made the
 * change.
 */
#include "engine/scene/SceneObject.h"

#include <algorithm>
#include <array>
#include <boost/core/demangle.hpp>

#include "engine/core/Project.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/World.h"

namespace engine {

// The plain pointer returned owns nothing: Attach has put the object into the list that keeps it.
SceneObject* SceneObject::Create(std::string name, SceneObject* parent) {
    const auto object = std::make_shared<SceneObject>();
    object->Name = std::move(name);
    object->Attach(parent);
    return object.get();
}

void SceneObject::Destroy() {
    if (std::exchange(doomed_, true)) return;
    // Detach removes the list's shared pointer, perhaps the last one. This one keeps the object
    // alive until the World has it.
    auto self = shared_from_this();
    Detach();
    World::Get().Doom(std::move(self));
}

std::string SceneObject::Path() const { return parent_ ? parent_->Path() + "/" + Name : Name; }

// ---- layers

void SceneObject::SetLayer(int layer, bool withDescendants) {
    layer_ = std::clamp(layer, 0, 31);
    Tell(HierarchyWatcher::Change::Place);
    if (!withDescendants) return;
    for (const auto& child : children_) child->SetLayer(layer, true);
}

int SceneObject::LayerNamed(std::string_view name) {
    const auto& layers = Project::Get().Layers;
    const auto found = std::find(layers.begin(), layers.end(), name);
    // A layer's number is its place in the project's list.
    return found == layers.end() ? -1 : static_cast<int>(found - layers.begin());
}

// ---- activity

void SceneObject::SetActive(bool active) {
    if (activeSelf_ == active) return;
    activeSelf_ = active;
    UpdateActivity();
}

void SceneObject::UpdateActivity() {
    if (doomed_) return;
    // Without a parent, only a root can be active; an object that is in no list is not.
    const bool active = activeSelf_ && (parent_ ? parent_->active_ : isRoot_);
    if (active_ == active) return;
    // The flags of the whole branch are set before the World hears of it, so that hooks find them
    // settled.
    SpreadActivity(active);
    Tell(HierarchyWatcher::Change::Activity);
    if (parent_) parent_->ForComponents([](Component& component) { component.OnChildrenChange(); });
    if (active) {
        World::Get().Activate(std::array{this});
    } else {
        World::Get().Deactivate(*this);
    }
}

void SceneObject::SpreadActivity(bool active) {
    active_ = active;
    for (const auto& child : children_) {
        if (child->activeSelf_) child->SpreadActivity(active);
    }
}

// ---- hierarchy

void SceneObject::Attach(SceneObject* parent, size_t index) {
    parent_ = parent;
    isRoot_ = parent == nullptr;
    auto& siblings = parent ? parent->children_ : World::Get().Roots;
    // An index past the end appends: 9 among three siblings becomes 3.
    siblings.insert(siblings.begin() + std::min(index, siblings.size()), shared_from_this());
    InheritWatcher(parent ? parent->watcher_ : nullptr);
    MarkPlaceStale();
    SpreadParentChange();
    if (parent) parent->ChildrenChanged();
    // Last, because it may run OnCreate, which comes after OnParentChange and needs the new place
    // and watcher.
    UpdateActivity();
}

void SceneObject::SpreadParentChange() {
    ForComponents([](Component& component) { component.OnParentChange(); });
    // By index, since a hook may change the children, which would invalidate an iterator.
    for (size_t i = 0; i < children_.size(); ++i) children_[i]->SpreadParentChange();
}

void SceneObject::ChildrenChanged() {
    Tell(HierarchyWatcher::Change::Children);
    ForComponents([](Component& component) { component.OnChildrenChange(); });
}

void SceneObject::Detach() {
    // The caller must hold a shared pointer. Activity is left as it was, so that Attach, in a move
    // between two active parents, finds no change and switches nothing off and on.
    auto& siblings = World::Get().SiblingsOf(*this);
    std::erase_if(siblings, [this](const auto& sibling) { return sibling.get() == this; });
    if (SceneObject* const parent = std::exchange(parent_, nullptr)) {
        parent->ChildrenChanged();
    }
    isRoot_ = false;
}

void SceneObject::SetParent(SceneObject* parent, KeepPlace keep) {
    if (parent_ == parent && (parent || isRoot_)) return;
    if (doomed_) return;
    // Starts at the new parent itself, so an object cannot become its own child either.
    for (const SceneObject* above = parent; above; above = above->parent_) {
        if (above == this) throw std::invalid_argument("An object cannot be moved below itself: " + Path());
    }
    const auto self = shared_from_this();
    // Read before Detach, after which the old parent no longer counts.
    const Vec3 position = Position();
    const float rotation = Rotation();
    const Vec2 scale = scale_;
    const float before = parent_ ? parent_->ToWorld().Scale() : 1;
    Detach();
    Attach(parent);
    if (keep == KeepPlace::Local) return;
    const float after = parent ? parent->ToWorld().Scale() : 1;
    // Keeps the size in the world: with a local scale of 3, moving from a parent's scale of 2 to
    // one of 4 gives 1.5, and both make 6. A parent scale of zero leaves the local scale alone.
    if (before > 0 && after > 0) SetLocalScale(scale * (before / after));
    SetRotation(rotation);
    SetPosition(position);
}

int SceneObject::SiblingIndex() const {
    auto& siblings = World::Get().SiblingsOf(const_cast<SceneObject&>(*this));
    const auto found =
        std::find_if(siblings.begin(), siblings.end(), [this](auto& other) { return other.get() == this; });
    return static_cast<int>(found - siblings.begin());
}

void SceneObject::SetSiblingIndex(int index) {
    if (doomed_) return;
    auto& siblings = World::Get().SiblingsOf(*this);
    const auto from = siblings.begin() + SiblingIndex();
    const auto to = siblings.begin() + std::clamp<int>(index, 0, static_cast<int>(siblings.size()) - 1);
    // Those in between move up by one and keep their order: in a b c d, moving a to 2 gives b c a
    // d, and moving c to 0 gives c a b d.
    if (from < to) {
        std::rotate(from, from + 1, to + 1);
    } else {
        std::rotate(to, from, from + 1);
    }
    if (parent_) parent_->ChildrenChanged();
}

SceneObject* SceneObject::Find(std::string_view path) {
    SceneObject* object = this;
    // A leading slash starts at the roots, otherwise the search starts here. "/Menu/Play" takes
    // the root "Menu", leaves "Play" and looks for it among the children. Of several with one name
    // the first is found; an empty path is this object, and ".." from a root gives null.
    if (path.starts_with('/')) {
        path.remove_prefix(1);
        const auto name = path.substr(0, path.find('/'));
        object = nullptr;
        for (SceneObject* root : Scenes::Roots()) {
            if (!object && root->Name == name) object = root;
        }
        path.remove_prefix(std::min(path.size(), name.size() + 1));
    }
    while (object && !path.empty()) {
        const auto name = path.substr(0, path.find('/'));
        path.remove_prefix(std::min(path.size(), name.size() + 1));
        if (name == ".") continue;
        if (name == "..") {
            object = object->parent_;
            continue;
        }
        const auto child = std::find_if(object->children_.begin(), object->children_.end(),
                                        [&](const auto& child) { return child->Name == name; });
        object = child == object->children_.end() ? nullptr : child->get();
    }
    return object;
}

// ---- place

void SceneObject::MarkPlaceStale() {
    // Below a stale place, all places are stale.
    if (std::exchange(placeIsStale_, true)) return;
    for (const auto& child : children_) child->MarkPlaceStale();
}

void SceneObject::SetLocalPosition(Vec3 position) {
    if (position_ == position) return;
    position_ = position;
    PlaceChanged();
}

void SceneObject::SetLocalRotation(float degrees) {
    if (rotation_ == degrees) return;
    rotation_ = degrees;
    PlaceChanged();
}

void SceneObject::SetLocalScale(Vec2 scale) {
    if (scale_ == scale) return;
    scale_ = scale;
    PlaceChanged();
}

void SceneObject::PlaceChanged() {
    MarkPlaceStale();
    Tell(HierarchyWatcher::Change::Place);
    ForComponents([](Component& component) { component.OnPlaceChange(); });
}

const Affine& SceneObject::ToWorld() const {
    // Asking the parent first refreshes everything above, so its worldZ_ is current in the line
    // after. Heights are only added, neither turned nor scaled.
    if (std::exchange(placeIsStale_, false)) {
        const Affine local = Affine::Of(position_.XY(), rotation_, scale_);
        toWorld_ = parent_ ? parent_->ToWorld() * local : local;
        worldZ_ = position_.Z + (parent_ ? parent_->worldZ_ : 0);
    }
    return toWorld_;
}

Vec3 SceneObject::Position() const {
    const Affine& toWorld = ToWorld();
    return {toWorld.X, toWorld.Y, worldZ_};
}

float SceneObject::Rotation() const { return rotation_ + (parent_ ? parent_->Rotation() : 0); }

void SceneObject::SetPosition(Vec3 position) {
    if (!parent_) return SetLocalPosition(position);
    // Undoes the parent's transform for X and Y. For Z the difference is enough: 7 in the world
    // under a parent at 5 becomes 2.
    SetLocalPosition({parent_->ToWorld().Inverse() * position.XY(), position.Z - parent_->Position().Z});
}

void SceneObject::SetRotation(float degrees) { SetLocalRotation(degrees - (parent_ ? parent_->Rotation() : 0)); }

// ---- components

Component* SceneObject::AddComponent(const ComponentType& type) {
    // AttachComponent does not activate anything, so a caller that uses it alone can still set
    // fields before OnCreate.
    Component* const component = AttachComponent(type);
    if (active_) World::Get().Activate(std::array{this});
    return component;
}

Component* SceneObject::AttachComponent(const ComponentType& type) {
    const auto component = type.Make();
    component->type_ = &type;
    // Object and component now hold each other by shared pointers, and neither is freed until one
    // of them lets go.
    component->object_ = shared_from_this();
    // On a doomed object a component is doomed from the start: its SetEnabled and Destroy do
    // nothing.
    component->doomed_ = doomed_;
    components_.push_back(component);
    Tell(HierarchyWatcher::Change::Components);
    return component.get();
}

void SceneObject::FailMissing(const std::type_info& type) const {
    const std::string name = boost::core::demangle(type.name());
    // Cuts off the namespaces: "engine::Label" becomes "Label". Without a colon, npos + 1 is 0 and
    // the whole name stays.
    throw std::logic_error("There is no " + name.substr(name.rfind(':') + 1) + " on " + Path());
}

void SceneObject::SetWatcher(HierarchyWatcher* watcher) {
    // Must be cleared first, or InheritWatcher would return at once. Null gives up the object's
    // own watcher for its parent's.
    ownsWatcher_ = false;
    InheritWatcher(watcher ? watcher : parent_ ? parent_->watcher_ : nullptr);
    ownsWatcher_ = watcher != nullptr;
}

void SceneObject::InheritWatcher(HierarchyWatcher* watcher) {
    // A branch with a watcher of its own keeps it.
    if (ownsWatcher_ || watcher_ == watcher) return;
    watcher_ = watcher;
    for (const auto& child : children_) child->InheritWatcher(watcher);
}

}  // namespace engine
