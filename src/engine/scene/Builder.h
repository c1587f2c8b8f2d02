#pragma once

#include "engine/scene/Template.h"

namespace engine {

/** Inside the engine: turns nodes of templates and scenes into objects whose hooks have not run yet. */
class Builder {
  public:
    /** JsonError when something is wrong; then nothing remains. */
    static std::vector<std::shared_ptr<SceneObject>> Build(std::span<const json::value> nodes);
    static SceneObject* Instantiate(const json::value& node, SceneObject* parent);

  private:
    struct Fields {
        Component* Target;
        const json::object* Values;
    };
    static std::shared_ptr<SceneObject> MakeObject(const json::value& node, std::vector<Fields>& fields);
};

/** The node with "template" replaced by what it stands for, in all of the tree. */
json::value ResolveTemplates(json::value node);

}  // namespace engine
