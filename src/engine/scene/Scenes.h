#pragma once

#include "engine/core/Event.h"
#include "engine/scene/SceneObject.h"

namespace engine {

/** Scenes are assets/scenes/NAME.json: {"objects": [...]}, written like templates. */
class Scenes {
  public:
    /**
     * After this frame: all of the old scene is destroyed, then the new one is created, then Loaded is raised. When the
     * new one has a mistake, the error is logged and the old one stays. A name that ends in ".json" is a file anywhere.
     */
    static void Load(const std::string& name);
    /** By place in the list "scenes" of assets/game.json; 0 is the first. */
    static void Load(int index);

    static const std::string& Active();
    static std::vector<SceneObject*> Roots();
    static Event<const std::string&>& Loaded();
    /** The old scene is gone, Active is the new one, and its objects' hooks are about to run. */
    static Event<const std::string&>& Creating();

    /** From now on this root survives scene loads. */
    static void Keep(SceneObject& root);
    /** The scene that holds the object; empty when it survives loads. */
    static std::string Of(const SceneObject& object);
};

}  // namespace engine
