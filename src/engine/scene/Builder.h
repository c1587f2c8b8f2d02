#pragma once

#include "engine/scene/Template.h"

namespace engine {

/** Stands on an object that was made of a template, and remembers which. */
class Origin : public Component {
  public:
    Ref<Template> Source;
};

/** Inside the engine: turns nodes of templates and scenes into objects whose hooks have not run yet. */
class Builder {
  public:
    /** JsonError when something is wrong; then nothing remains. */
    static std::vector<std::shared_ptr<SceneObject>> Build(std::span<const json::value> nodes);
    static SceneObject* Instantiate(const json::value& node, SceneObject* parent, const Ref<Template>& source = {});
    /** Sets a field of a component that lives already. */
    static void SetField(Component& component, std::string_view name, const json::value& value);
    /** Adds a component by its name in a template. */
    static void AddComponent(SceneObject& object, std::string_view name, const json::object& fields);

  private:
    struct Fields {
        Component* Target;
        const json::object* Values;
    };
    static void Fill(SceneObject& object, const json::value& node, std::vector<Fields>& fields);
};

/** A node as it is written in a file, with all that it takes from the style and from other templates filled in. */
json::value PrepareNode(json::value node);

}  // namespace engine
