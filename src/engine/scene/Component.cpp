/*
 * Keeps the component classes by name, and hands a component's switching and destruction to the
 * World.
 */
#include "engine/scene/Component.h"

#include <map>

#include "engine/scene/World.h"

namespace engine {
namespace {

// Registration runs in static initialisers of several .cpp files, in no fixed order. A static
// inside a function exists from its first use.
auto& Types() {
    static std::map<std::string_view, const ComponentType*> types;
    return types;
}

}  // namespace

const ComponentType* ComponentType::Find(std::string_view name) {
    const auto found = Types().find(name);
    return found == Types().end() ? nullptr : found->second;
}

void ComponentType::Register(ComponentType& type, std::string_view name, int order) {
    type.Name = name;
    type.Order = order;
    if (!Types().emplace(name, &type).second) {
        throw std::logic_error("There are two components named " + std::string(name));
    }
}

Component::~Component() = default;

void Component::SetEnabled(bool enabled) {
    if (enabled_ == enabled || doomed_) return;
    enabled_ = enabled;
    enabled ? World::Get().Run(*this) : World::Get().Stop(*this);
}

void Component::Destroy() {
    if (std::exchange(doomed_, true)) return;
    World::Get().Doom(*this);
}

CancellationToken Component::Lifetime() {
    if (!lifetime_) {
        lifetime_ = std::make_unique<CancellationSource>();
        // A token that is first asked for after the end has to be cancelled already, or its waits
        // would go on.
        if (!IsAlive()) lifetime_->Cancel();
    }
    return lifetime_->Token();
}

}  // namespace engine
