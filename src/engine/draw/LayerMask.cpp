/*
 * Reads a list of layer names into a mask, beginning with no bits, so an empty list gives an empty
 * mask.
 */
#include "engine/draw/LayerMask.h"

#include "engine/scene/SceneObject.h"

namespace engine {

void JsonForm<LayerMask>::Read(const json::value& from, LayerMask& into) {
    into.Bits = 0;
    for (const std::string& name : FromJson<std::vector<std::string>>(from)) {
        const int layer = SceneObject::LayerNamed(name);
        if (layer < 0) throw JsonError("there is no layer \"" + name + "\"");
        into.Add(layer);
    }
}

}  // namespace engine
